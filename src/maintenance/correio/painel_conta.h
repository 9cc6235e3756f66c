#pragma once

#include "common/correio/conta.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/painel.h"

namespace torvic {

/// Edits the firm's mail account from the composer.
class TPainelContaEmail : public TPainelFlutuante {
public:
    explicit TPainelContaEmail(TForm* form);

    /// Shows the account as it is stored.
    void Abre();

    TEdit* const Servidor = new TEdit({.Tamanho = 60});

private:
    void GravarClick();

    TContaEmail lida_;
    TEdit* Conta = new TEdit({.Tamanho = 60});
    TEdit* Senha = new TEdit({.Tamanho = 60, .Senha = true});
    TCombo* ProtocoloSsl = new TCombo({.Itens = ProtocolosSsl});
    TEdit* Porta = new TEdit({.Largura = 7, .Tamanho = 10});
};

}  // namespace torvic
