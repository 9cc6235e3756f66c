#include "common/titulos/em_dia.h"

#include "common/sessao/alcance.h"
#include "db/relogio.h"

namespace torvic {

TTitulosEmDia::TTitulosEmDia(TForm& form, TAcao le, std::function<bool()> ocupado)
    : form_(form),
      le_(std::move(le)),
      ocupado_(std::move(ocupado)),
      inscricao_(TitulosMudaram.Inscreve([this] {
          if (!std::exchange(mudaram_, true)) Agenda();
      })),
      doAlcance_(AlcanceMudou.Inscreve([this] { MudaramTodos(); })),
      doDia_(MudouODia.Inscreve([this] { MudaramTodos(); })) {}

/// The form's own write, during which the limits and the clock are read again, does not show this by itself.
void TTitulosEmDia::MudaramTodos() {
    mudaram_ = mudaramAntes_ = true;
    Agenda();
}

void TTitulosEmDia::Atualiza() {
    if (!mudaram_ || !form_.isVisible() || (ocupado_ && ocupado_())) return;
    mudaram_ = false;
    le_();
}

void TTitulosEmDia::Agenda() {
    if (mudaram_ && !EsperaTratador()) Depois(this, [this] { Agenda(); });
}

void TTitulosEmDia::DepoisDeGravar() {
    mudaram_ = mudaramAntes_;
    Agenda();
}

/// A handler may run in the loop of a dialog that another one opened, and then waits for that one too.
bool TTitulosEmDia::EsperaTratador() {
    return detalhe::AdiaSeTratando(nascimento_, [vivo = QPointer(this)] {
        if (vivo && !vivo->EsperaTratador()) Protege([&] { vivo->Atualiza(); });
    });
}

}  // namespace torvic
