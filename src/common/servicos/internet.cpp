/*
 * Checks made before work that needs the network or an e-mail address. Both functions talk to the
 * user themselves, so a caller has just the bool to act on.
 */
#include "common/servicos/internet.h"

#include "common/chaves/interruptores.h"
#include "common/servicos/servicos.h"
#include "core/checagens.h"
#include "core/conversao/textos.h"
#include "core/mensagem.h"
#include "platform/system/rede/rede.h"

namespace torvic {

bool InternetAtiva(bool exigir) {
    const QString endereco = Servico("internet/endereco");
    // True here means that nothing was tested, not that there is a connection.
    if (endereco.isEmpty() || !(exigir || ConfigAtiva("testeinternetligada"))) return true;
    // No number of attempts ends this loop: it takes an answer from the server or a refusal from
    // the user.
    while (!ServidorResponde(endereco)) {
        const bool sim =
            Pergunta({.Texto = ", não estou conseguindo conectar com a Internet deseja que continue tentando ? "
                               "Se responder sim eu vou continuar tentando conexão !!!",
                      .Cor = Cores::Amarelo,
                      .Tempo = 5,
                      .Topo = 10});
        if (!sim) return false;
    }
    return true;
}

bool ValidaEmail(const QString& email, bool obrigatorio) {
    // Its result is false in each case, so that `condition || recusa(...)` both explains and
    // returns.
    const auto recusa = [](const QString& motivo) {
        Adverte(motivo);
        return false;
    };
    if (Apara(email).isEmpty()) return !obrigatorio || recusa(" email não pode ficar em branco !!!");
    // The semicolon is not in this list, which lets "a@b;c@d" through as two addresses.
    if (ChecaProibidos(MinusculaSemAspas(email), "ãá àâäõôóòöëéèêïíìúùü/$#!$%^&*()+=|{}[]~?<>,'")) {
        return recusa(
            " se você quer informar 2 ou mais  emails coloque [ ; ponto e virgula para separar ] nenhum "
            "caracter especial ou acentuado são permitidos!!!");
    }
    if (email.contains('\'')) return recusa(" não é permitido usar [ apostrofo ] por favor verifique !!!");
    return email.contains('@') || recusa(" formato do email incorreto !!!");
}

}  // namespace torvic
