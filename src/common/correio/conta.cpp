/*
 * Reads and writes the mail account in `configgeral` and turns it into the settings of an SMTP
 * connection. The account of a logged-in user starts as the firm's and may take a personal login
 * and password, while server, port and protocol stay the firm's. The port is handled as text
 * throughout.
 */
#include "common/correio/conta.h"

#include "common/servicos/servicos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/segredos.h"

namespace torvic {

bool TContaEmail::Completa() const {
    // A null QString equals an empty one, so a blank part of either kind makes the account
    // incomplete.
    return !QStringList{Conta, Senha, Servidor, Porta, ProtocoloSsl}.contains(QString());
}

TContaSmtp TContaEmail::Smtp() const {
    // A protocol that is not in the list has index -1, which is raised to 0, the first entry.
    return {.Servidor = Servidor,
            .Porta = Porta,
            .Usuario = Conta,
            .Senha = Senha,
            .Seguranca = static_cast<TSegurancaSmtp>(std::max<qsizetype>(ProtocolosSsl.indexOf(ProtocoloSsl), 0)),
            .Certificado = Servico("email/certificado")};
}

TContaEmail LeContaEmail() {
    const TLinha linha =
        LeSql("select conta,senha,servidor,emailporta,emailprotocolossl from configgeral limit 1").Primeira();
    return {linha[0].Texto().trimmed(), linha[1].Texto(), linha[2].Texto(), linha[3].Texto(), linha[4].Texto()};
}

void GravaContaEmail(const TContaEmail& conta) {
    TSql colunas{"conta=?,servidor=?,emailporta=?,emailprotocolossl=?", conta.Conta, conta.Servidor, conta.Porta,
                 conta.ProtocoloSsl};
    // Read before the update, since the stored password and server decide whether the new password
    // is written.
    const TContaEmail anterior = LeContaEmail();
    if (!conta.Senha.isEmpty() || !anterior.Senha.isEmpty() || conta.Servidor != anterior.Servidor)
        colunas += {",senha=?", Selado(conta.Senha)};
    GravaSql({"update configgeral set ?", colunas});
}

TContaEmail AssimilaConfigEmail() {
    TContaEmail conta = LeContaEmail();
    if (conta.Porta.trimmed().isEmpty()) {
        conta.Porta = "25";
        GravaSql({"update configgeral set emailporta=?", conta.Porta});
    }
    const TLinha pessoal =
        LeSql({"select emailusuario,emailsenha from vendedor where id_vendedor=?", Variaveis.IdUsuario}).Primeira();
    // Login and password are replaced together or not at all, so a personal login is not paired
    // with the firm's password.
    if (!pessoal[0].Texto().trimmed().isEmpty() && !pessoal[1].Vazio()) {
        conta.Conta = pessoal[0].Texto().trimmed();
        conta.Senha = pessoal[1].Texto();
    }
    return conta;
}

}  // namespace torvic
