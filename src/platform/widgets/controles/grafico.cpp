/*
 * Paints a chart over the whole widget, drawn anew from dados_ at each paint, so resizing needs no
 * extra step.
 */
#include "platform/widgets/controles/grafico.h"

#include <QPainter>

#include "platform/report/pintura.h"
#include "platform/widgets/aparencia/estilo.h"

namespace torvic {

TGrafico::TGrafico(TDadosGrafico dados) : dados_(std::move(dados)) {
    setMinimumSize(120, 100);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

void TGrafico::Mostra(TDadosGrafico dados) {
    dados_ = std::move(dados);
    update();
}

void TGrafico::paintEvent(QPaintEvent*) {
    QPainter pintor(this);
    pintor.fillRect(rect(), Cores::Branco);
    constexpr double Dpi = 96;
    // The widget's pixels become millimetres at 96 to the inch: 96 pixels are 25.4 mm, and the
    // painter uses the same Dpi to go back.
    PintaPagina(pintor, {DesenhaGrafico(dados_, QSizeF(size()) * MmPorPolegada / Dpi).Operacoes}, Dpi);
}

}  // namespace torvic
