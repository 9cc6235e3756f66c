/*
 * Writes long texts into any table's column, either replacing them or putting a signed note in
 * front, always with CRLF line ends and in latin1.
 */
#include "common/tabelas/memos.h"

#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/relogio.h"
#include "platform/texto.h"

namespace torvic {
namespace {

/// In the stored encoding, also when the column is a blob.
TSql ParaColuna(const QString& texto) {
    return {"convert(? using latin1)", ComCrLf(texto)};
}

}  // namespace

bool GravaMemo(const QString& tabela, const QString& coluna, const TSql& condicao, const QString& texto) {
    return GravaSql({"update ? set ?=? where ?", Identificador(tabela), Identificador(coluna), ParaColuna(texto),
                     condicao}) > 0;
}

bool ComplementaMemo(const QString& tabela, const QString& coluna, qint64 recno, const QString& nota) {
    const QString entrada = "[ " + Texto(DataHoraServidor()) + " - " + Variaveis.UsuarioAtivo + " ] " + nota + '\n';
    // The server joins the texts within the update, so no earlier read can overwrite another's
    // note. Without coalesce, a null column would make the whole result null.
    return GravaSql({"update ? set ?=concat(?, coalesce(?,'')) where recno=?", Identificador(tabela),
                     Identificador(coluna), ParaColuna(entrada), Identificador(coluna), recno}) > 0;
}

}  // namespace torvic
