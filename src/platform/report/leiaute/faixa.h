#pragma once

#include <QHash>

#include "platform/report/leiaute/contexto.h"

namespace torvic {

struct TFaixaDesenhada {
    TQuadro Quadro;
    double Altura = 0;
};

/// Draws bands with the values of the current rows.
class TDesenhista {
public:
    TDesenhista(TContexto& contexto, double largura) : contexto_(contexto), largura_(largura) {}

    /// `faixa` is one of `faixas`. Nothing when it is hidden.
    std::optional<TFaixaDesenhada> Desenha(const TFaixas& faixas, const TFaixa& faixa);

private:
    void Desenha(TQuadro& quadro, const TElemento& elemento, const QRectF& caixa);
    double Escreve(TQuadro& quadro, const TElemento& elemento, QRectF caixa);
    QImage Figura(const TDado& dado);

    TContexto& contexto_;
    double largura_;
    /// A logo is decoded once and shared by every page.
    QHash<QByteArray, QImage> imagens_;
};

}  // namespace torvic
