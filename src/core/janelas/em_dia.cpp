#include "core/janelas/em_dia.h"

#include <QPointer>

namespace torvic {

TEmDia::TEmDia(const QWidget& janela, TAcao le, std::function<bool()> ocupado)
    : janela_(janela), le_(std::move(le)), ocupado_(std::move(ocupado)) {}

void TEmDia::Mudou() {
    mudou_ = true;
    Agenda();
}

void TEmDia::Atualiza() {
    if (!mudou_ || !janela_.isVisible() || (ocupado_ && ocupado_())) return;
    mudou_ = false;
    le_();
}

void TEmDia::Agenda() {
    if (mudou_ && !EsperaTratador()) Depois(this, [this] { Agenda(); });
}

/// A handler may run in the loop of a dialog that another one opened, and then waits for that one too.
bool TEmDia::EsperaTratador() {
    return detalhe::AdiaSeTratando(nascimento_, [vivo = QPointer(this)] {
        if (vivo && !vivo->EsperaTratador()) Protege([&] { vivo->Atualiza(); });
    });
}

}  // namespace torvic
