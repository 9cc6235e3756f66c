#pragma once

#include "common/titulos/transacao.h"
#include "core/janelas/em_dia.h"

namespace torvic {

/// Keeps the titles that a form shows up to date, also on a new day, which makes more of them late, and those out that
/// the user may see no more.
class TTitulosEmDia : public TEmDia {
public:
    TTitulosEmDia(TForm& form, TAcao le, std::function<bool()> ocupado = {});

    /// Around a write of the form's own that it then shows by itself.
    void AntesDeGravar() { mudaramAntes_ = mudou_; }
    void DepoisDeGravar();

private:
    void MudaramTodos();

    bool mudaramAntes_ = false;
    const TInscricao inscricao_;
    const TInscricao doAlcance_;
    const TInscricao doDia_;
};

}  // namespace torvic
