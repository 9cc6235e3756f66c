/*
 * Gives the commands on activities their common ground: what a whole number looks like, how typed
 * text and stamps are shaped, how text is appended on the server, and how follow-up rows are
 * written. Each function issues at most one statement and opens no transaction, so atomicity rests
 * with the caller. TravaAtividade comes first in a command, because its lock lasts just as long as
 * the caller's transaction.
 */
#include "activities/dados/atividade.h"

#include <QRegularExpression>

#include "core/conversao/datas.h"
#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "platform/sql/blob.h"
#include "platform/texto.h"

namespace torvic {

// `\A` and `\z` tie the pattern to the whole text; `$` would also accept a number followed by a
// line break.
bool EhNumeroDeAtividade(const QString& texto) {
    static const QRegularExpression forma(R"(\A(AT|ZL)-\d{8}/[0-9A-Za-z]{2}\z)");
    return forma.match(texto).hasMatch();
}

QString SetorDe(const QString& apelido) {
    return LeSql({"select setor from vendedor where apelido=?", apelido}).Valor().Texto().trimmed();
}

QString TextoLivre(const QString& texto) {
    return ComCrLf(Apara(texto).replace("\r\n", "\n"));
}

QString Carimbo(const QString& rotulo, TDataHora agora) {
    return rotulo + Variaveis.UsuarioAtivo + " - " + DataHoraTexto(agora) + ")";
}

// The `coalesce` sends a null column down the blank branch, since `concat` with null would give
// null and lose the entry. "abc" plus "x" becomes "abc", CR LF, "x"; a blank column becomes just
// "x".
TSql Acrescimo(const QString& coluna, const QString& entrada) {
    const TSql texto = Identificador(coluna);
    return {"?=if(trim(coalesce(?,''))='',?,concat(?,?))",
            texto,
            texto,
            ParaBlob(entrada),
            texto,
            ParaBlob("\r\n" + entrada)};
}

// An end before the start counts as zero, not as a negative duration.
QString DuracaoEntre(TDataHora inicio, TDataHora fim) {
    return inicio.Vazia() || fim.Vazia() ? QString() : DuracaoTexto(std::max(fim - inicio, 0LL));
}

void InsereAndamento(const TNovoAndamento& andamento, const TVisaoAtividades& visao) {
    GravaSql({"insert into ? (numero,atendente,andamento,inicio,lido,ciente,fim,prazo) values (?,?,?,?,?,?,?,?)",
              visao.Andamentos(), andamento.Numero, andamento.Atendente, ParaBlob(andamento.Texto), andamento.Inicio,
              andamento.Lido, andamento.Ciente, andamento.Fim, andamento.Prazo});
}

TLinha TravaAtividade(const QString& numero, const TVisaoAtividades& visao) {
    const TResultado linhas = LeSql({"select * from ? where numero=? for update", visao.Atividades(), numero});
    if (linhas.Vazio()) throw Erro(", a atividade [" + numero + "] foi arquivada ou excluída em outra máquina !!!");
    return linhas.Primeira();
}

}  // namespace torvic
