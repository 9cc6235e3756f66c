#pragma once

#include "reports/visor/visor.h"

namespace torvic {

/// The viewer of listings and slips, with every export.
class TPreImprimeNovo : public TVisorRelatorio {
public:
    explicit TPreImprimeNovo(TDocumento documento, TSaidaRelatorio saida = {}, bool comCopias = false);

    /// Per cent, on a screen that many pixels wide.
    static int ZoomInicial(int larguraDaTela);
};

/// The viewer of templates. Its zoom is a factor, which can be typed.
class TPreImprimeFast : public TVisorRelatorio {
public:
    TPreImprimeFast(TDocumento documento, TSaidaRelatorio saida);

protected:
    bool Teclou(const TTecla& tecla) override;
    QString TextoDoZoom(int zoom) const override;

private:
    void AplicaZoomDigitado();
};

/// The plain preview of card listings, labels and forms.
class TPreImprime : public TVisorRelatorio {
public:
    explicit TPreImprime(TDocumento documento, TSaidaRelatorio saida = {});
};

}  // namespace torvic
