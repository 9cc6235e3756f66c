#include "common/titulos/em_dia.h"

#include "common/sessao/alcance.h"
#include "db/relogio.h"

namespace torvic {

TTitulosEmDia::TTitulosEmDia(TForm& form, TAcao le, std::function<bool()> ocupado)
    : TEmDia(form, std::move(le), std::move(ocupado)),
      inscricao_(TitulosMudaram.Inscreve([this] {
          if (!mudou_) Mudou();
      })),
      doAlcance_(AlcanceMudou.Inscreve([this] { MudaramTodos(); })),
      doDia_(MudouODia.Inscreve([this] { MudaramTodos(); })) {}

/// The form's own write, during which the limits and the clock are read again, does not show this by itself.
void TTitulosEmDia::MudaramTodos() {
    mudaramAntes_ = true;
    Mudou();
}

void TTitulosEmDia::DepoisDeGravar() {
    mudou_ = mudaramAntes_;
    Agenda();
}

}  // namespace torvic
