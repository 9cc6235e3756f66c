/*
 * Checks what a user is told when a named lock can't be had: one connection holds it within a
 * transaction, a second asks for it with no wait, and the error's text must name the holder and
 * the work. The holder is anonymous until its session is identified, and a later identification
 * replaces the former.
 */
#include "db/ocupacao.h"

#include <gmock/gmock.h>

#include "core/estado/variaveis.h"
#include "platform/sql/transacao.h"
#include "support/esquema.h"

namespace torvic {
namespace {

class Ocupacao : public TTesteComEsquema {};

TEST_F(Ocupacao, WhoeverWaitedInVainIsToldForWhomAndForWhat) {
    TConexao& rede = TcDb->Rede;
    rede.Executa("insert into vendedor set id_vendedor=77,apelido='MARIA'");
    TConexao outra(rede.Parametros);
    const auto motivo = [&](const char* trava) {
        TTransacao transacao(rede);
        transacao.TravaAteOFim(trava);
        try {
            const TTrava emVao(outra, trava, 0);
        } catch (const TErroSql& erro) {
            return erro.Retorno();
        }
        return QString();
    };
    EXPECT_EQ(motivo("titulos"), "Outra estação está gravando títulos. Tente novamente em alguns instantes.");
    for (const char* id : {"1", "77"}) {
        Variaveis.IdUsuario = id;
        IdentificaSessao();
    }
    EXPECT_EQ(motivo("id_cliente"), "MARIA está gravando um cadastro. Tente novamente em alguns instantes.");
    // The identity must outlast the connection, since nobody identifies the session again before
    // the next lock.
    rede.Desconecta();
    EXPECT_EQ(motivo("ponto"), "MARIA está gravando o ponto. Tente novamente em alguns instantes.");
}

}  // namespace
}  // namespace torvic
