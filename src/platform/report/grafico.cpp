/*
 * Turns a title, labels and series of numbers into a drawing of a pie, bars or lines. Space is
 * given away from the outside in: the title takes the top, the legend the bottom (for a pie, the
 * right side), the axes the left and bottom edges, and the shapes get what remains. The axes
 * therefore have to be built after the legend has taken its room. Bars and lines place their
 * values through those axes, so that shapes and grid share one scale.
 */
#include "platform/report/grafico.h"

#include <QLocale>
#include <QtMath>
#include <cmath>

#include "platform/report/metrica.h"
#include "platform/widgets/aparencia/estilo.h"

namespace torvic {
namespace {

constexpr double Folga = 1.5;
/// Below this a chart has its title only.
constexpr QSizeF MenorArea{15, 8};

bool Inteiro(double valor) {
    return valor == std::floor(valor);
}

// Brazilian separators whatever the system's language: 1234.5 gives 1.234,50, and 1234 with
// `inteiro` gives 1.234.
QString Numero(double valor, bool inteiro) {
    static const QLocale brasil(QLocale::Portuguese, QLocale::Brazil);
    return brasil.toString(valor, 'f', inteiro ? 0 : 2);
}

// Goes through the palette once as it is, then at 125% and at 150% lightness; number 3 * Total
// starts over. With 8 colours, number 9 would be colour 1 at 125%.
QRgb CorNumero(qsizetype numero) {
    constexpr qsizetype Total = std::size(Cores::Series);
    return Cores::Series[numero % Total].lighter(100 + 25 * static_cast<int>(numero / Total % 3)).rgb();
}

TFonte Letra(const QColor& cor = Cores::Texto) {
    return {.Pontos = 8, .Cor = cor.rgb()};
}

// Measures in the size that `Letra` draws with. The title has a larger font, so its height has to
// come from drawing it instead.
const TMetrica& Medidas() {
    return TMetrica::De(Letra());
}

double LarguraDoMaior(const QStringList& textos) {
    double maior = 0;
    for (const QString& texto : textos) maior = std::max(maior, Medidas().Largura(texto));
    return maior + 0.5;
}

// Angles are in degrees, clockwise from twelve o'clock, which is what the -90 is for. Both ends
// are included and a step is at most 3 degrees: a quarter circle has 30 steps and 31 points.
QPolygonF Arco(QPointF centro, double raio, double de, double ate) {
    const int passos = std::max(1, qCeil((ate - de) / 3));
    QPolygonF arco;
    for (int i = 0; i <= passos; ++i) {
        const double angulo = qDegreesToRadians(de + (ate - de) * i / passos - 90);
        arco << centro + raio * QPointF(std::cos(angulo), std::sin(angulo));
    }
    return arco;
}

/// A column of coloured squares with their texts. What has no room is counted in the last line.
void Legenda(TQuadro& quadro, const QRectF& area, const QStringList& textos, const QList<qsizetype>& cores) {
    const double linha = Medidas().AlturaLinha() + 0.4;
    const qsizetype cabem = std::max<qsizetype>(1, qFloor(area.height() / linha));
    // When not all fit, one line is given up for the count: 10 texts in room for 6 show 5 and "e
    // mais 5".
    const qsizetype total = textos.size() <= cabem ? textos.size() : cabem - 1;
    // Centres the list in its area. A list taller than the area starts at the top.
    double y = area.top() + std::max(0.0, area.height() - linha * static_cast<double>(textos.size())) / 2;
    for (qsizetype i = 0; i < total; ++i, y += linha) {
        quadro.Preenche({area.left(), y + 0.5, 2.4, 2.4}, CorNumero(cores[i]));
        quadro.Texto({area.left() + 3.6, y, area.width() - 3.6, linha}, textos[i], {.Fonte = Letra()});
    }
    if (total == textos.size()) return;
    quadro.Texto({area.left() + 3.6, y, area.width() - 3.6, linha}, QString("e mais %1").arg(textos.size() - total),
                 {.Fonte = Letra(Cores::TextoSuave)});
}

// Slices keep their index in the data, so a skipped value does not shift the labels or colours of
// those after it.
void Pizza(TQuadro& quadro, QRectF area, const TDadosGrafico& dados) {
    const std::vector<double>& valores = dados.Series.front().Valores;
    double total = 0;
    QStringList textos;
    QList<qsizetype> fatias;
    for (qsizetype i = 0; i < std::ssize(valores); ++i) {
        // Written as a negation so that NaN is left out too.
        if (!(valores[i] > 0)) continue;
        total += valores[i];
        fatias << i;
        textos << Numero(valores[i], Inteiro(valores[i])) + "  " + dados.Rotulos.value(i);
    }
    // At the least chart width of 15 the legend takes no more than 8.25, which with the gap of 3
    // leaves 3.75 for the pie.
    const double legenda = std::min(LarguraDoMaior(textos) + 3.6, area.width() * 0.55);
    Legenda(quadro, {area.right() - legenda, area.top(), legenda, area.height()}, textos, fatias);
    area.setRight(area.right() - legenda - 2 * Folga);

    const double raio = std::min(area.width(), area.height()) / 2;
    double angulo = 0;
    for (const qsizetype i : fatias) {
        // `total` holds only the values in `fatias`, so the slices close the circle: 1 and 3 give
        // 0 to 90 and 90 to 360 degrees. Without a positive value the loop never runs, and nothing
        // is divided by zero.
        const double fim = angulo + 360 * valores[i] / total;
        QPolygonF fatia = Arco(area.center(), raio, angulo, fim);
        // A single slice is the whole circle; going through the centre would draw a radius across
        // it.
        if (fatias.size() > 1) fatia << area.center();
        quadro.Poligono(fatia, {.Espessura = 0.3F, .Cor = Cores::Branco.rgb()}, CorNumero(i));
        angulo = fim;
    }
}

/// From the lowest value to the highest, zero included, in round steps and with room for the figure over a bar.
struct TEscala {
    double Passo;
    double Menor = 0;
    double Maior = 0;

    explicit TEscala(const std::vector<TSerieGrafico>& series) {
        bool inteiros = true;
        for (const TSerieGrafico& serie : series) {
            for (const double valor : serie.Valores) {
                Menor = std::min(Menor, valor);
                Maior = std::max(Maior, valor);
                inteiros = inteiros && Inteiro(valor);
            }
        }
        // Aims at about five steps. The lower limit keeps whole numbers from getting fractional
        // steps, and keeps log10 away from zero when every value is 0.
        const double bruto = std::max((Maior - Menor) / 5, inteiros ? 1 : 0.01);
        const double potencia = std::pow(10, std::floor(std::log10(bruto)));
        // Rounds up to 1, 2, 5 or 10 times the power of ten. A highest value of 37 gives 7.4, so
        // the step is 10.
        Passo = potencia * (bruto <= potencia ? 1 : bruto <= 2 * potencia ? 2 : bruto <= 5 * potencia ? 5 : 10);
        if (Menor < 0) Menor = Passo * std::floor(Menor / Passo - 0.4);
        // The 0.4 leaves at least that part of a step free: 37 with step 10 is ceil(4.1), so the
        // scale ends at 50. All zeros end at 1, so the range is never empty.
        Maior = Passo * std::ceil(Maior / Passo + 0.4);
    }

    // Y grows downwards, so `Menor` lies on the bottom edge and `Maior` on the top one.
    double Altura(double valor, const QRectF& area) const {
        return area.bottom() - (valor - Menor) / (Maior - Menor) * area.height();
    }
};

// The constructor narrows `Area` in a fixed order: the width of the figures on the left decides
// `Casa`, `Casa` decides whether the labels are turned, and their height decides the bottom edge.
// Only then can heights be computed for the grid. It needs at least one label, since the width is
// divided by their number.
class TEixos {
public:
    /// Draws the axes, and leaves the room between them to `Area`.
    TEixos(TQuadro& quadro, const QRectF& area, const TDadosGrafico& dados) : Area(area), Escala(dados.Series) {
        QStringList valores;
        // Rounded because the division of doubles may land just beside the whole number.
        const int passos = qRound((Escala.Maior - Escala.Menor) / Escala.Passo);
        for (int i = 0; i <= passos; ++i) valores << Numero(Escala.Menor + i * Escala.Passo, Escala.Passo >= 1);
        const double larguraDosValores = LarguraDoMaior(valores);
        Area.setLeft(Area.left() + larguraDosValores + Folga);
        if (dados.Tipo == TTipoGrafico::Barras) Area.setTop(Area.top() + Medidas().AlturaLinha());
        Casa = Area.width() / static_cast<double>(dados.Rotulos.size());
        Rotulos(quadro, dados.Rotulos);

        const double linha = Medidas().AlturaLinha();
        const int cada = std::max(1, qCeil(linha * passos / std::max(linha, Area.height())));
        for (int i = 0; i <= passos; i += cada) {
            const double y = Escala.Altura(Escala.Menor + i * Escala.Passo, Area);
            quadro.Linha({Area.left(), y}, {Area.right(), y}, {.Espessura = 0.15F, .Cor = Cores::Borda.rgb()});
            // The parameter `area` still has the original left edge, where the figures go; the
            // member `Area` begins to the right of them.
            quadro.Texto({area.left(), y - linha / 2, larguraDosValores, linha}, valores[i],
                         {.Fonte = Letra(Cores::TextoSuave), .Alinhamento = TAlinhamento::Direita});
        }
    }

    // The middle of a label's place: with `Casa` 10, place 2 is 25 from the left edge.
    QPointF Ponto(qsizetype casa, double valor) const {
        return {Area.left() + Casa * (static_cast<double>(casa) + 0.5), Escala.Altura(valor, Area)};
    }

    QRectF Area;
    TEscala Escala;
    double Casa;  ///< The width that each label has.

private:
    /// Upright when one is wider than its place; then some are left out if even their height is too much.
    void Rotulos(TQuadro& quadro, const QStringList& rotulos) {
        const double linha = Medidas().AlturaLinha(), maior = LarguraDoMaior(rotulos);
        const bool girado = maior > Casa - 0.5;
        // In a small chart the names matter more than tall bars: with less they shrink until nobody can read them.
        const double altura = girado ? std::min(maior, Area.height() * 0.6) : linha;
        Area.setBottom(Area.bottom() - altura - Folga);
        const TEstilo estilo{.Fonte = Letra(Cores::TextoSuave),
                             .Alinhamento = girado ? TAlinhamento::Direita : TAlinhamento::Centro,
                             .Ajuste = TAjuste::Encolher,
                             .Girado = girado};
        for (qsizetype i = 0; i < rotulos.size(); i += girado ? std::max(1, qCeil(linha / Casa)) : 1) {
            const double largura = girado ? linha : Casa;
            quadro.Texto({Ponto(i, 0).x() - largura / 2, Area.bottom() + Folga, largura, altura}, rotulos[i], estilo);
        }
    }
};

void Barras(TQuadro& quadro, const TEixos& eixos, const std::vector<TSerieGrafico>& series) {
    const double parte = eixos.Casa / static_cast<double>(series.size()), linha = Medidas().AlturaLinha();
    for (qsizetype s = 0; s < std::ssize(series); ++s) {
        for (qsizetype i = 0; i < std::ssize(series[s].Valores); ++i) {
            const double valor = series[s].Valores[i];
            const QPointF ponta = eixos.Ponto(i, valor);
            // `Ponto` gives the middle of the place, so half of it is taken back first. With a
            // place of 12 and three series, the second starts at 4 and its bar runs from 4.6 to
            // 7.4.
            const double x = ponta.x() - eixos.Casa / 2 + parte * static_cast<double>(s), zero = eixos.Ponto(i, 0).y();
            // The tip of a negative value is below zero, which would give the rectangle a negative
            // height without `normalized`.
            quadro.Preenche(QRectF(QPointF(x + parte * 0.15, ponta.y()), QPointF(x + parte * 0.85, zero)).normalized(),
                            CorNumero(s));
            quadro.Texto({x, valor < 0 ? ponta.y() + 0.3 : ponta.y() - linha - 0.3, parte, linha},
                         Numero(valor, Inteiro(valor)),
                         {.Fonte = Letra(), .Alinhamento = TAlinhamento::Centro, .Ajuste = TAjuste::Encolher});
        }
    }
}

void Linhas(TQuadro& quadro, const TEixos& eixos, const std::vector<TSerieGrafico>& series) {
    for (qsizetype s = 0; s < std::ssize(series); ++s) {
        const bool tracejada = series[s].Tracejada;
        QPolygonF pontos;
        for (qsizetype i = 0; i < std::ssize(series[s].Valores); ++i) pontos << eixos.Ponto(i, series[s].Valores[i]);
        if (pontos.isEmpty()) continue;
        if (!tracejada) {
            for (const QPointF ponto : pontos) quadro.Poligono(Arco(ponto, 0.8, 0, 360), SemTraco, CorNumero(s));
        } else {
            // Values sit in the middle of their places, half a place short of the edges; the first
            // and last heights are carried on flat to reach them.
            pontos.prepend({eixos.Area.left(), pontos.front().y()});
            pontos.append({eixos.Area.right(), pontos.back().y()});
        }
        quadro.Poligono(pontos,
                        {.Espessura = 0.5F, .Estilo = tracejada ? Qt::DashLine : Qt::SolidLine, .Cor = CorNumero(s)});
    }
}

}  // namespace

TQuadro DesenhaGrafico(const TDadosGrafico& dados, QSizeF tamanho) {
    TQuadro quadro;
    QRectF area = QRectF({}, tamanho).adjusted(Folga, Folga, -Folga, -Folga);
    const TEstilo titulo{.Fonte = {.Pontos = 10, .Negrito = true, .Cor = Cores::Solida.rgb()},
                         .Alinhamento = TAlinhamento::Centro,
                         .Ajuste = TAjuste::Crescer};
    area.setTop(area.top() + quadro.Texto(area, dados.Titulo, titulo) + Folga);
    // Reads `area` by reference, so it can be asked again after the legend has taken its share.
    const auto cabe = [&] { return area.width() >= MenorArea.width() && area.height() >= MenorArea.height(); };
    // Also guards what follows, which takes the first series and divides by the number of labels.
    if (dados.Series.empty() || dados.Rotulos.isEmpty() || !cabe()) return quadro;
    if (dados.Tipo == TTipoGrafico::Pizza) {
        Pizza(quadro, area, dados);
        return quadro;
    }

    QStringList nomes;
    QList<qsizetype> cores;
    for (const TSerieGrafico& serie : dados.Series) {
        if (!serie.Nome.isEmpty()) nomes << serie.Nome;
        cores << cores.size();
    }
    if (!nomes.isEmpty()) {
        // The extra 0.1 keeps rounding from making `Legenda` count one line too few and replace a
        // name with "e mais".
        const double altura = (Medidas().AlturaLinha() + 0.4) * static_cast<double>(nomes.size()) + 0.1;
        const double largura = std::min(area.width(), LarguraDoMaior(nomes) + 3.6);
        Legenda(quadro, {area.center().x() - largura / 2, area.bottom() - altura, largura, altura}, nomes, cores);
        area.setBottom(area.bottom() - altura - Folga);
        if (!cabe()) return quadro;
    }
    const TEixos eixos(quadro, area, dados);
    (dados.Tipo == TTipoGrafico::Barras ? Barras : Linhas)(quadro, eixos, dados.Series);
    return quadro;
}

}  // namespace torvic
