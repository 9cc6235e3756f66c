/*
 * Sends, reads and files the messages between users. A message is one row of `conversa` for each
 * addressee, unread while `datahorarecebido` is null, and ArquivaRecados() stamps it and moves it
 * to `conversahst`. Reading changes nothing, so a message comes back from RecadosNaoLidos() until
 * it is filed.
 */
#include "activities/mensageiro/conversas.h"

#include "activities/dados/equipe.h"
#include "common/atividades/transacao.h"
#include "common/sessao/sessao.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/traslado.h"
#include "db/relogio.h"
#include "platform/sql/blob.h"
#include "platform/texto.h"

namespace torvic {
namespace {

// A condition to be set into a larger query in place of a `?`. It takes the active user anew at
// each call.
TSql NaoLidos() {
    return {"usuariodestino=? and datahorarecebido is null", Variaveis.UsuarioAtivo};
}

}  // namespace

TRecado EnviaRecado(const QString& texto, const QStringList& destinatarios) {
    if (Apara(texto).isEmpty()) throw Erro(", escreva antes a mensagem !!!");
    if (destinatarios.isEmpty()) throw Erro(", marque quem deve receber a mensagem !!!");
    TTransacaoDeAtividades transacao;
    const TRecado recado{.Remetente = Variaveis.UsuarioAtivo, .Enviado = DataHoraServidor(), .Texto = texto};
    // All the names are checked before the first insert. One name that fails stops the message for
    // everybody.
    for (const QString& destinatario : destinatarios) {
        // The list of an open window may be old.
        if (!Existe("usuario", {"usuario=? and not (?)", destinatario, DeQuemSaiu()}) && !TemAcesso(destinatario))
            throw Erro(", [" + destinatario +
                       "] saiu do mensageiro, ou mudou de apelido. Escolha de novo na lista !!!");
    }
    // The copies share one sending time. They are stored with CR LF, while the record returned to
    // the caller keeps the text as typed.
    for (const QString& destinatario : destinatarios) {
        GravaSql({"insert into conversa (usuarioorigem,usuariodestino,datahoraenviado,assunto) values (?,?,?,?)",
                  recado.Remetente, destinatario, recado.Enviado, ParaBlob(ComCrLf(texto))});
    }
    transacao.Confirma();
    return recado;
}

std::vector<TRecado> RecadosNaoLidos(const QString& remetente) {
    const TSql consulta{
        "select recno,usuarioorigem,datahoraenviado,assunto from conversa where ? and usuarioorigem=? "
        "order by datahoraenviado,recno",
        NaoLidos(), remetente};
    std::vector<TRecado> recados;
    for (const TLinha& linha : LeSql(consulta)) {
        recados.push_back({linha["recno"].Inteiro(), linha["usuarioorigem"].Texto(),
                           linha["datahoraenviado"].DataHora(), linha["assunto"].Texto().replace("\r\n", "\n")});
    }
    return recados;
}

// `coalesce` keeps a stamp that is already there and gives the current time only to rows without
// one.
void ArquivaRecados(const std::vector<qint64>& recnos) {
    // Rows that were stamped and left behind go along.
    MoveRegistros({.Origem = "conversa",
                   .Destino = "conversahst",
                   .Condicao = {"usuariodestino=? and (recno in (?) or datahorarecebido is not null)",
                                Variaveis.UsuarioAtivo, recnos},
                   .Trocas = {{"datahorarecebido", "coalesce(datahorarecebido,now())"}}});
}

QString RemetenteEmEspera(const std::vector<qint64>& exibidos) {
    SegueUsuario();
    // In SQL `recno in (NULL)` is NULL, and so is its negation, which would drop the row.
    // `coalesce` turns that into 0, so the row still counts as waiting.
    return LeSql({"select usuarioorigem from conversa where ? and usuarioorigem<>'' and not coalesce(recno in (?),0) "
                  "order by recno limit 1",
                  NaoLidos(), exibidos})
        .Valor()
        .Texto();
}

}  // namespace torvic
