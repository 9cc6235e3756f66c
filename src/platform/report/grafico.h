#pragma once

#include "platform/report/quadro.h"

namespace torvic {

enum class TTipoGrafico { Linhas, Barras, Pizza };

struct TSerieGrafico {
    /// Shown in the legend, when not empty.
    QString Nome{};
    /// One for each label.
    std::vector<double> Valores{};
    /// Of a chart of lines: dashed from edge to edge and without points, as an average is.
    bool Tracejada = false;
};

struct TDadosGrafico {
    TTipoGrafico Tipo = TTipoGrafico::Barras;
    /// Of one or more lines.
    QString Titulo{};
    QStringList Rotulos{};
    /// A pie shows the positive values of the first.
    std::vector<TSerieGrafico> Series{};
};

/// Draws it in the program's style, to fill `tamanho`: a window paints the drawing, and any report can take it in.
TQuadro DesenhaGrafico(const TDadosGrafico& dados, QSizeF tamanho);

}  // namespace torvic
