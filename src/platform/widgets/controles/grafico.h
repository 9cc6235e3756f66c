#pragma once

#include <QColor>
#include <QWidget>
#include <vector>

class QChartView;

namespace torvic {

enum class TTipoGrafico { Linhas, Barras, Pizza };

struct TSerieGrafico {
    /// Shown in the legend, when not empty.
    QString Nome{};
    /// One for each label.
    std::vector<double> Valores{};
    /// By default the next of the program's own.
    QColor Cor{};
};

struct TDadosGrafico {
    TTipoGrafico Tipo = TTipoGrafico::Barras;
    /// Plain text, of one or more lines.
    QString Titulo{};
    QStringList Rotulos{};
    /// A pie shows the positive values of the first.
    std::vector<TSerieGrafico> Series{};
    /// When valid, the background fades from this colour at the bottom to white.
    QColor Degrade{};
};

/// A chart in the program's style.
class TGrafico : public QWidget {
public:
    explicit TGrafico(TDadosGrafico dados = {});

    void Mostra(TDadosGrafico dados);
    const TDadosGrafico& Dados() const { return dados_; }

    QSize sizeHint() const override { return {420, 280}; }

private:
    QChartView* vista_;
    TDadosGrafico dados_;
};

}  // namespace torvic
