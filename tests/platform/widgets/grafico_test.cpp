#include "platform/widgets/controles/grafico.h"

#include <gmock/gmock.h>

#include <QChartView>
#include <QGraphicsTextItem>

#include "platform/widgets/form.h"
#include "support/gestos.h"

namespace torvic {
namespace {

using enum TTipoGrafico;

TDadosGrafico Exemplo(TTipoGrafico tipo) {
    return {.Tipo = tipo,
            .Titulo = "Pendente\n<b>= 4</b>",
            .Rotulos = {"ANA", "ANA", "", "A<B"},
            .Series = {{"Total", {1234.5, 800, 0, -300}, Qt::red}}};
}

TEST(Grafico, ShowsItsTextsAsTheyAreAndItsNumbersInBrazilianForm) {
    TForm form("Gráfico");
    auto* grafico = new TGrafico;
    form.Monta({grafico});
    form.DefineTamanho(640, 400);
    Ativa(form);
    const std::pair<TTipoGrafico, QStringList> casos[] = {{Linhas, {"ANA", "ANA", "A<B", "Total", "1.000"}},
                                                          {Barras, {"ANA", "ANA", "A<B", "1.234,5", "-300"}},
                                                          {Pizza, {"1.234,50 ANA", "800 ANA"}}};
    for (const auto& [tipo, esperados] : casos) {
        grafico->Mostra(Exemplo(tipo));
        QCoreApplication::processEvents();
        SalvaPng(form, QString("grafico_%1").arg(static_cast<int>(tipo)));
        QStringList textos;
        for (QGraphicsItem* item : ControleDe<QChartView>(form)->items())
            if (auto* texto = qgraphicsitem_cast<QGraphicsTextItem*>(item); texto && texto->isVisible())
                textos << texto->toPlainText().simplified();
        EXPECT_THAT(textos, testing::IsSupersetOf(esperados + QStringList("Pendente <b>= 4</b>")));
    }
}

}  // namespace
}  // namespace torvic
