/*
 * Keeps its own step count within the bar's range and limits how often a busy caller repaints.
 */
#include "platform/widgets/progresso/gauge.h"

#include "platform/widgets/guarda.h"

namespace torvic {

TGauge::TGauge(QWidget* pai) : QProgressBar(pai) {
    setAlignment(Qt::AlignCenter);
    setValue(0);
}

void TGauge::Inicia(int maximo) {
    setRange(0, std::max(1, maximo));  // an empty range would make Qt draw a busy indicator
    // Or this zero might go unpainted, within 40 ms of the last paint.
    ultimaPintura_.invalidate();
    DefinePosicao(0);
}

void TGauge::Avanca(int passos) {
    DefinePosicao(posicao_ + passos);
}

void TGauge::DefinePosicao(int posicao) {
    posicao_ = std::clamp(posicao, 0, maximum());
    setValue(posicao_);
    // The value is already set, so the next paint catches up.
    if (!isVisible() || (ultimaPintura_.isValid() && ultimaPintura_.elapsed() < 40)) return;
    AtualizaTela();
    ultimaPintura_.start();
}

}  // namespace torvic
