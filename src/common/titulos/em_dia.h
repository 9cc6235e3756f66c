#pragma once

#include "common/titulos/transacao.h"
#include "platform/widgets/form.h"

namespace torvic {

/// Keeps the titles that a form shows up to date, also on a new day, which makes more of them late, and those out that
/// the user may see no more. However many commits a command makes, they are read once, when the form's handlers are
/// over: no dialog is then left over it, and nobody counts on the title where the cursor stood.
class TTitulosEmDia : public QObject {
public:
    /// `ocupado` tells when they must not be read, as during an edit. The form calls `Agenda` when that ends.
    TTitulosEmDia(TForm& form, TAcao le, std::function<bool()> ocupado = {});

    /// Reads the titles now, if they have changed.
    void Atualiza();
    /// The same when the present command is over.
    void Agenda();
    /// To be called whenever the form has read them, for whatever reason.
    void Leu() { mudaram_ = false; }

    /// Around a write of the form's own that it then shows by itself.
    void AntesDeGravar() { mudaramAntes_ = mudaram_; }
    void DepoisDeGravar();

private:
    void MudaramTodos();
    bool EsperaTratador();

    TForm& form_;
    const TAcao le_;
    const std::function<bool()> ocupado_;
    const quint64 nascimento_ = detalhe::TratadoresIniciados();
    bool mudaram_ = false;
    bool mudaramAntes_ = false;
    const TInscricao inscricao_;
    const TInscricao doAlcance_;
    const TInscricao doDia_;
};

}  // namespace torvic
