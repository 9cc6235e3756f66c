#pragma once

#include <QFont>
#include <QFontMetricsF>
#include <array>

#include "platform/report/documento.h"

namespace torvic {

/// Pages are painted in tenths of a point, so that whole font sizes in these units are fine enough.
inline constexpr double UnidadesPorMm = 720 / MmPorPolegada;

/// The measures of a font in millimetres, the same on screen, paper and PDF.
class TMetrica {
public:
    /// Made once per font and kept for the run.
    static const TMetrica& De(const TFonte& fonte);

    /// Sized in painting units.
    const QFont& Fonte() const { return fonte_; }
    double AlturaLinha() const { return alturaLinha_; }
    double Ascendente() const { return ascendente_; }

    double Largura(QChar letra) const;
    double Largura(QStringView texto) const;

    /// How many characters of `texto` fit in `largura`.
    qsizetype Cabem(QStringView texto, double largura) const;

    /// `texto` with `TOpTexto::QuebraSuave` wherever a line would pass `largura`: after a blank when there is one.
    QString Quebra(const QString& texto, double largura) const;

private:
    explicit TMetrica(const TFonte& fonte);

    QFont fonte_;
    double alturaLinha_;
    double ascendente_;
    std::array<float, 256> larguras_{};
};

}  // namespace torvic
