/*
 * Loads the stored mail account into a floating panel, lets the user edit it, and writes it back
 * as a whole. Abre() keeps the account it read in lida_; the server field's change handler and
 * GravarClick() both compare against that copy. The panel therefore has to be opened through
 * Abre(), which renews lida_ and the fields together.
 */
#include "maintenance/correio/painel_conta.h"

#include "core/mensagem.h"
#include "db/log.h"

namespace torvic {

TPainelContaEmail::TPainelContaEmail(TForm* form) : TPainelFlutuante(form, "Configuração do E-mail") {
    Exclusivo = true;
    setMinimumWidth(500);
    QWidget* semUso =
        Linha({{"Local para armazenamento no servidor", new TEdit}, {"Local para armazenamento na web", new TEdit}});
    semUso->setEnabled(false);
    Monta({{"Servidor smtp", Servidor},
           Nota("Exemplo: smtp.suaempresa.com.br"),
           Linha({{"Nome da Conta", Conta, 3}, {"Senha", Senha, 2}}),
           Linha({{"Protocolo SSL", ProtocoloSsl}, {"Porta", Porta}}),
           Nota("O gmail usa a porta 465 como padrão"),
           semUso});
    Rodape()->Adiciona(
        "&Gravar", "gravar", [this] { GravarClick(); }, "Salvar configuração");
    Rodape()->AdicionaSaida();
    // The stored password goes to no server but its own.
    Servidor->AoAlterar += [this] {
        // With "smtp.a.com" stored, typing one more letter clears the untouched password, and
        // restoring the name brings it back. A password that differs from the stored one stays in
        // either case.
        const bool dela = Servidor->Texto().trimmed() == lida_.Servidor;
        if (dela && Senha->Vazio()) Senha->DefineTexto(lida_.Senha);
        if (!dela && Senha->Texto() == lida_.Senha) Senha->Limpa();
    };
}

void TPainelContaEmail::Abre() {
    const TContaEmail conta = lida_ = LeContaEmail();
    Servidor->DefineTexto(conta.Servidor);
    Conta->DefineTexto(conta.Conta);
    Senha->DefineTexto(conta.Senha);
    ProtocoloSsl->DefineTexto(conta.ProtocoloSsl.isEmpty() ? ProtocolosSsl.first() : conta.ProtocoloSsl);
    Porta->DefineTexto(conta.Porta);
    Mostra(Servidor);
}

void TPainelContaEmail::GravarClick() {
    // Its fields belong together: a new server does not go with an old port.
    if (LeContaEmail() != lida_) {
        // Renews lida_ as well as the fields, so the next click compares with the account now
        // shown.
        Abre();
        Recusa(", a conta foi alterada em outra estação. Nada foi gravado: confira como ela está agora !!!", Servidor);
    }
    const TContaEmail conta{Conta->Texto().trimmed(), Senha->Texto(), Servidor->Texto().trimmed(),
                            Porta->Texto().trimmed(), ProtocoloSsl->Texto()};
    // An empty password passes if none was stored or the server is unchanged, which still allows a
    // stored one to be removed.
    Exige(!conta.Senha.isEmpty() || lida_.Senha.isEmpty() || conta.Servidor == lida_.Servidor,
          ", digite de novo a senha: o servidor mudou !!!", Senha);
    GravaContaEmail(conta);
    GravaLog("Config", "Conta de e-mail: " + conta.Conta + " em " + conta.Servidor);
    Esconde();
}

}  // namespace torvic
