/*
 * Checks charts by the list of drawing operations that DesenhaGrafico returns, without comparing
 * pixels. Todas picks the operations of one kind, and the tests then look at their texts, sizes
 * and positions. Only the first test also shows the charts in a form, to save pictures of them.
 */
#include "platform/report/grafico.h"

#include <gmock/gmock.h>

#include "platform/widgets/controles/grafico.h"
#include "platform/widgets/form.h"
#include "support/gestos.h"

namespace torvic {
namespace {

using enum TTipoGrafico;

constexpr QSizeF Tamanho{180, 100};

// Gathers awkward input: a repeated name, an empty one, markup characters that must stay plain
// text, a zero and a negative value.
TDadosGrafico Exemplo(TTipoGrafico tipo) {
    return {.Tipo = tipo,
            .Titulo = "Pendente\n<b>= 4</b>",
            .Rotulos = {"ANA", "ANA", "", "A<B"},
            .Series = {{"Total", {1200.5, 600, 0, -300}}}};
}

template <class T>
std::vector<T> Todas(const TQuadro& quadro) {
    // Keeps the drawing order, which the tests on bars and slices rely on to tell which shape
    // belongs to which value.
    std::vector<T> achadas;
    for (const TOperacao& op : quadro.Operacoes)
        if (const auto* uma = std::get_if<T>(&op)) achadas.push_back(*uma);
    return achadas;
}

/// Twice the area.
double Area(const QPolygonF& pontos) {
    double area = 0;
    for (qsizetype i = 0; i < pontos.size(); ++i) {
        const QPointF a = pontos[i], b = pontos[(i + 1) % pontos.size()];
        // For a square of side 1 the four terms are 0, 1, 1 and 0, which gives 2. The sign depends
        // on the direction of the outline, hence the absolute value at the end.
        area += a.x() * b.y() - b.x() * a.y();
    }
    return std::abs(area);
}

TEST(Grafico, ShowsItsTextsAsTheyAreAndItsNumbersInBrazilianForm) {
    TForm form("Gráfico");
    auto* grafico = new TGrafico;
    form.Monta({grafico});
    form.DefineTamanho(640, 400);
    // The pie expects only two labels, as zero and -300 have no slice.
    const std::pair<TTipoGrafico, QStringList> casos[] = {{Linhas, {"ANA", "ANA", "A<B", "Total", "1.000"}},
                                                          {Barras, {"ANA", "ANA", "A<B", "1.200,50", "-300"}},
                                                          {Pizza, {"1.200,50  ANA", "600  ANA"}}};
    for (const auto& [tipo, esperados] : casos) {
        grafico->Mostra(Exemplo(tipo));
        SalvaPng(form, QString("grafico_%1").arg(static_cast<int>(tipo)));
        QStringList textos;
        for (const TOpTexto& op : Todas<TOpTexto>(DesenhaGrafico(Exemplo(tipo), Tamanho))) textos << op.Texto;
        // Other texts may be present, but ANA must really occur twice where it is listed twice.
        EXPECT_THAT(textos, testing::IsSupersetOf(esperados + QStringList("Pendente\n<b>= 4</b>")));
    }
}

TEST(Grafico, BarsAndSlicesAreAsLargeAsTheirValues) {
    const auto barras = Todas<TOpRetangulo>(DesenhaGrafico(Exemplo(Barras), Tamanho));
    // The bars are the last four rectangles, in the order of the values: the fourth from the end
    // is 1200.5 and the last is -300.
    const QRectF maior = barras.at(barras.size() - 4).Caixa, negativa = barras.back().Caixa;
    EXPECT_NEAR(maior.height() / negativa.height(), 1200.5 / 300, 0.01);
    // Both bars start from the same zero line, one going up and the other down.
    EXPECT_NEAR(maior.bottom(), negativa.top(), 0.01);

    const auto fatias = Todas<TOpPoligono>(DesenhaGrafico(Exemplo(Pizza), Tamanho));
    ASSERT_EQ(fatias.size(), 2);
    EXPECT_NEAR(Area(fatias[0].Pontos) / Area(fatias[1].Pontos), 1200.5 / 600, 0.01);
}

TEST(Grafico, TenPeopleKeepTheirWholeNames) {
    TDadosGrafico dez{.Tipo = Barras, .Titulo = "Pendente", .Series = {{"Total"}}};
    for (int i = 0; i < 10; ++i) dez.Rotulos << "FERNANDA CRISTINA", dez.Series[0].Valores.push_back(i);
    // A negative Corte marks a text that is not cut.
    for (const TOpTexto& op : Todas<TOpTexto>(DesenhaGrafico(dez, {175, 75}))) EXPECT_LT(op.Corte, 0);
}

TEST(Grafico, EveryDrawingStaysInItsRoom) {
    TDadosGrafico muitos{.Titulo = "Muitos"};
    muitos.Series = {{"Valor"}, {"Média", {}, true}};
    for (int i = 0; i < 80; ++i) {
        muitos.Rotulos << QString("PESSOA DE NOME LONGO %1").arg(i);
        for (TSerieGrafico& serie : muitos.Series) serie.Valores.push_back(i * 1000.25);
    }
    for (const TTipoGrafico tipo : {Linhas, Barras, Pizza}) {
        muitos.Tipo = tipo;
        for (const QSizeF tamanho : {QSizeF(31, 26), QSizeF(90, 60), Tamanho}) {
            for (const TOpTexto& op : Todas<TOpTexto>(DesenhaGrafico(muitos, tamanho))) {
                // A turned text keeps the size it has when level and runs upwards from its corner.
                // One of 20 by 4 at (10, 50) covers from (10, 30) to (14, 50).
                const QSizeF lados = op.Girado ? op.Caixa.size().transposed() : op.Caixa.size();
                const QRectF caixa(op.Girado ? op.Caixa.topLeft() - QPointF(0, lados.height()) : op.Caixa.topLeft(),
                                   lados);
                EXPECT_TRUE(QRectF({}, tamanho).adjusted(-1, -1, 1, 1).contains(caixa))
                    << static_cast<int>(tipo) << ' ' << tamanho.width() << ' ' << qPrintable(op.Texto);
            }
        }
    }
}

}  // namespace
}  // namespace torvic
