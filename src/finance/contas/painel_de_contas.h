#pragma once

#include "finance/contas/mesa.h"
#include "platform/widgets/painel.h"

namespace torvic {

/// A floating panel that works on titles of the accounts form, which stays locked while it is open.
class TPainelDeContas : public TOperacaoDeContas {
protected:
    /// `nome` is the panel's object name.
    TPainelDeContas(TMesaDeContas& mesa, const QString& titulo, const QString& nome);

    void Mostra(QWidget* foco);
    /// Hides the panel and goes back to the titles.
    virtual void Fecha();
    /// Esc and the close button.
    virtual void Abandona() { Fecha(); }

    /// Ends a command that consumed the marks: clears them, closes and announces `sucesso`.
    void Conclui(const QString& sucesso);

    TMesaDeContas& mesa_;
    TPainelFlutuante* const painel_;
};

}  // namespace torvic
