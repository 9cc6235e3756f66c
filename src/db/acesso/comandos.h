#pragma once

#include "db/conexoes.h"

/// Statements and queries with the program's reactions to failure: they reconnect, create a missing table, log and
/// tell the user. Inside a `TTransacao` they do none of that: every failure throws `TErroSql`.
/// Call `TConexao` itself only where a failure is an expected answer, or where nothing may wait or ask.
namespace torvic {

/// The pair for every guard and all new code. Outside a transaction they reconnect, create a missing table and repair a
/// crashed one. What they cannot mend is logged and thrown as `TErroSql`: they show no error and never end the program.
/// A write is sent again only when it is certain that it had no effect. Secret columns are read opened.
[[nodiscard]] TResultado LeSql(const TSql& sql, TConexao& conexao = TcDb->Rede);
/// Returns the rows affected; for an update, the rows that its condition matched, changed or not.
qint64 GravaSql(const TSql& sql, TConexao& conexao = TcDb->Rede);

// From here to `UltimoRecnoMySql`: for modules written before that pair, which go by a statement's answer.

struct TOpcoesSql {
    /// A failure is shown as well as logged.
    bool Mostra = true;
    /// The statement is logged even when it succeeds.
    bool Rastro = false;
};

/// True when the statement ran. It is sent again only when it is certain that it had no effect.
/// An update, delete, alter or drop of a table that does not exist is logged and counts as done.
[[nodiscard]] bool ExecutaSql(const TSql& sql, TConexao& conexao = TcDb->Rede, TOpcoesSql opcoes = {});
[[nodiscard]] bool ExecutaSqlTmp(const TSql& sql, TOpcoesSql opcoes = {});
/// On `Local`. A failure is neither shown nor logged.
[[nodiscard]] bool ExecutaSqlLocal(const TSql& sql);
/// On `ArqCaptura`. A failure is logged; that of a drop is ignored.
[[nodiscard]] bool ExecutaSqlCaptura(const TSql& sql);

/// The rows of a query, with the secret columns opened. One that did not open is false and has no row and no column.
struct TConsulta : TResultado {
    bool Aberta = false;

    explicit operator bool() const { return Aberta; }
};

/// Repairs a crashed table and creates a missing one. **Ends the program** when it cannot, or when a column is missing.
///
///     for (const TLinha& conta : AbrirArquivo({"select * from conta where tipo=?", tipo})) ...
TConsulta AbrirArquivo(const TSql& sql, TConexao& conexao = TcDb->Rede);

/// These three take a failure for "nothing", so they serve what is only shown, never a guard or a sum of money.
/// The first column of the first row. Null when there is no row or the query fails; nothing is shown.
[[nodiscard]] TValor ValorSql(const TSql& sql, TConexao& conexao = TcDb->Rede);
/// The value of a "select count(...)". A failure is shown and gives 0.
[[nodiscard]] qint64 ContaSql(const TSql& sql, TConexao& conexao = TcDb->Rede);
/// How many rows the query returns; 0, with nothing shown, when it fails.
[[nodiscard]] int ContaRegistros(const TSql& sql, TConexao& conexao = TcDb->Rede);
/// The `recno` of the connection's last insert. Read it at once: a log row is an insert too.
qint64 UltimoRecnoMySql(TConexao& conexao = TcDb->Rede);

/// The highest value of an integer column; 0 when there is no row. A failure throws.
[[nodiscard]] qint64 UltimoRegistro(const QString& tabela, const QString& campo = "recno", const TSql& condicao = {},
                                    TConexao& conexao = TcDb->Rede);
/// The sum of a column or expression; 0 when there is no row. A failure throws.
[[nodiscard]] TMoeda SomaSql(const QString& tabela, const TSql& expressao, const TSql& condicao = {},
                             TConexao& conexao = TcDb->Rede);

}  // namespace torvic
