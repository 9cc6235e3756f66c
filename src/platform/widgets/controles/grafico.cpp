#include "platform/widgets/controles/grafico.h"

#include <QBarCategoryAxis>
#include <QBarSeries>
#include <QBarSet>
#include <QChartView>
#include <QGraphicsLayout>
#include <QLineSeries>
#include <QPieSeries>
#include <QVBoxLayout>
#include <QValueAxis>

#include "platform/widgets/aparencia/estilo.h"

namespace torvic {
namespace {

const QLocale Brasil(QLocale::Portuguese, QLocale::Brazil);

/// Every text of a chart is read as HTML.
QString Literal(const QString& texto) {
    return texto.toHtmlEscaped().replace('\n', "<br>");
}

QColor CorNumero(qsizetype numero) {
    static constexpr QColor Paleta[] = {Cores::Solida,   {224, 138, 30}, {30, 132, 73}, {192, 57, 43},
                                        {125, 84, 168},  {23, 162, 184}, {141, 98, 66}, {214, 96, 160},
                                        {120, 130, 140}, {160, 170, 40}};
    constexpr qsizetype Total = std::size(Paleta);
    return Paleta[numero % Total].lighter(100 + 25 * static_cast<int>(numero / Total % 3));
}

QColor CorDaSerie(const TDadosGrafico& dados, const TSerieGrafico& serie) {
    return serie.Cor.isValid() ? serie.Cor : CorNumero(&serie - dados.Series.data());
}

bool Inteiro(double valor) {
    return valor == std::floor(valor);
}

void MontaPizza(QChart& grafico, const TDadosGrafico& dados) {
    auto* pizza = new QPieSeries;
    pizza->setPieSize(0.9);
    const std::vector<double>& valores = dados.Series.front().Valores;
    for (qsizetype i = 0; i < std::ssize(valores); ++i) {
        if (!(valores[i] > 0)) continue;
        const QString valor = Brasil.toString(valores[i], 'f', Inteiro(valores[i]) ? 0 : 2);
        QPieSlice* fatia = pizza->append(Literal(valor + "  " + dados.Rotulos.value(i)), valores[i]);
        fatia->setColor(CorNumero(i));
        fatia->setBorderColor(Cores::Branco);
    }
    grafico.addSeries(pizza);
    grafico.legend()->setAlignment(Qt::AlignRight);
}

void MontaBarras(QChart& grafico, const TDadosGrafico& dados) {
    auto* barras = new QBarSeries;
    for (const TSerieGrafico& serie : dados.Series) {
        auto* conjunto = new QBarSet(Literal(serie.Nome));
        for (const double valor : serie.Valores) conjunto->append(std::round(valor * 100) / 100);
        conjunto->setColor(CorDaSerie(dados, serie));
        conjunto->setLabelColor(Cores::Texto);
        barras->append(conjunto);
    }
    barras->setLabelsVisible(true);
    barras->setLabelsPrecision(12);
    barras->setLabelsPosition(QAbstractBarSeries::LabelsOutsideEnd);
    grafico.addSeries(barras);
}

void MontaLinhas(QChart& grafico, const TDadosGrafico& dados) {
    for (const TSerieGrafico& serie : dados.Series) {
        auto* linha = new QLineSeries;
        linha->setName(Literal(serie.Nome));
        for (const double valor : serie.Valores) linha->append(linha->count(), valor);
        linha->setPen(QPen(CorDaSerie(dados, serie), 2));
        linha->setPointsVisible(true);
        linha->setMarkerSize(3.5);
        grafico.addSeries(linha);
    }
}

QAbstractAxis* EixoDosRotulos(const QStringList& rotulos) {
    auto* eixo = new QBarCategoryAxis;
    for (const QString& rotulo : rotulos) {
        // The axis drops a label that is empty or that it already has; blanks at the end do not show.
        QString unico = Literal(rotulo);
        while (unico.isEmpty() || eixo->categories().contains(unico)) unico += ' ';
        eixo->append(unico);
    }
    eixo->setGridLineVisible(false);
    if (rotulos.size() > 6 && rotulos.join("").size() > 48) {
        eixo->setLabelsAngle(-45);
        eixo->setTruncateLabels(false);
    }
    return eixo;
}

/// Takes in zero, with round steps and room for the figure over the highest bar.
QValueAxis* EixoDosValores(const TDadosGrafico& dados) {
    double menor = 0;
    double maior = 0;
    bool inteiros = true;
    for (const TSerieGrafico& serie : dados.Series) {
        for (const double valor : serie.Valores) {
            menor = std::min(menor, valor);
            maior = std::max(maior, valor);
            inteiros = inteiros && Inteiro(valor);
        }
    }
    const double bruto = std::max((maior - menor) / 5, inteiros ? 1 : 0.01);
    const double potencia = std::pow(10, std::floor(std::log10(bruto)));
    const double passo = potencia * (bruto <= potencia       ? 1
                                     : bruto <= 2 * potencia ? 2
                                     : bruto <= 5 * potencia ? 5
                                                             : 10);
    const double abaixo = menor < 0 ? std::floor(menor / passo - 0.4) : 0;
    const double acima = std::ceil(maior / passo + 0.4);
    auto* eixo = new QValueAxis;
    eixo->setRange(abaixo * passo, acima * passo);
    eixo->setTickCount(static_cast<int>(acima - abaixo) + 1);
    eixo->setLabelFormat(passo < 1 ? "%.2f" : "%.0f");
    eixo->setTruncateLabels(false);
    eixo->setGridLineColor(Cores::Borda);
    return eixo;
}

void PoeEixo(QChart& grafico, QAbstractAxis* eixo, Qt::Alignment lado) {
    eixo->setLabelsColor(Cores::TextoSuave);
    eixo->setLabelsFont(grafico.legend()->font());
    grafico.addAxis(eixo, lado);
    for (QAbstractSeries* serie : grafico.series()) serie->attachAxis(eixo);
}

QChart* NovoGrafico(const TDadosGrafico& dados) {
    auto* grafico = new QChart;
    grafico->setLocale(Brasil);
    grafico->setLocalizeNumbers(true);
    grafico->layout()->setContentsMargins(0, 0, 0, 0);
    grafico->setMargins({Espaco, Espaco, Espaco, Espaco});
    grafico->setBackgroundRoundness(0);
    QLinearGradient fundo(0, 0, 0, 1);
    fundo.setCoordinateMode(QGradient::ObjectBoundingMode);
    fundo.setStops({{0, Cores::Branco}, {1, dados.Degrade.isValid() ? dados.Degrade : Cores::Branco}});
    grafico->setBackgroundBrush(fundo);
    QFont fonte;
    fonte.setPointSize(8);
    grafico->legend()->setFont(fonte);
    grafico->legend()->setLabelColor(Cores::Texto);
    fonte.setPointSize(10);
    fonte.setBold(true);
    grafico->setTitleFont(fonte);
    grafico->setTitleBrush(Cores::Solida);
    if (!dados.Titulo.isEmpty()) grafico->setTitle("<center>" + Literal(dados.Titulo) + "</center>");
    if (dados.Series.empty() || dados.Rotulos.isEmpty()) return grafico;

    if (dados.Tipo == TTipoGrafico::Pizza) {
        MontaPizza(*grafico, dados);
        return grafico;
    }
    (dados.Tipo == TTipoGrafico::Barras ? MontaBarras : MontaLinhas)(*grafico, dados);
    QValueAxis* valores = EixoDosValores(dados);
    const std::pair faixa(valores->min(), valores->max());
    PoeEixo(*grafico, EixoDosRotulos(dados.Rotulos), Qt::AlignBottom);
    PoeEixo(*grafico, valores, Qt::AlignLeft);
    valores->setRange(faixa.first, faixa.second);
    grafico->legend()->setAlignment(Qt::AlignBottom);
    grafico->legend()->setVisible(!dados.Series.front().Nome.isEmpty());
    return grafico;
}

}  // namespace

TGrafico::TGrafico(TDadosGrafico dados) : vista_(new QChartView) {
    vista_->setRenderHint(QPainter::Antialiasing);
    vista_->setFocusPolicy(Qt::NoFocus);
    vista_->setMinimumSize(120, 100);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    auto* moldura = new QVBoxLayout(this);
    moldura->setContentsMargins({});
    moldura->addWidget(vista_);
    Mostra(std::move(dados));
}

void TGrafico::Mostra(TDadosGrafico dados) {
    dados_ = std::move(dados);
    const std::unique_ptr<QChart> anterior(vista_->chart());
    vista_->setChart(NovoGrafico(dados_));
}

}  // namespace torvic
