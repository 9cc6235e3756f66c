#pragma once

#include <QStringList>

#include "db/conexoes.h"

/// Questions about whole tables. None of them creates a missing table or ends the program, and only `LimpaTabela`
/// writes. See also platform/sql/estrutura.h, whose routines throw instead of asking to reconnect.
namespace torvic {

/// False only when the server says that the table is not there.
bool ExisteArquivoMySql(TConexao& conexao, const QString& tabela);
/// False when the table or the column is missing, or the server cannot be reached.
bool ExisteFieldMySql(TConexao& conexao, const QString& tabela, const QString& campo);

enum class TEstadoCampo { SemTabela, SemCampo, Presente };
/// `SemCampo` also stands for any other failure.
TEstadoCampo TestaTabelaCampo(TConexao& conexao, const QString& tabela, const QString& campo);

/// True when the column exists with a type that begins with `tipo`, such as "varchar(4" or "double".
bool CampoTipoMySql(TConexao& conexao, const QString& tabela, const QString& campo, const QString& tipo);

/// True when the table exists and has no row.
bool TabelaVazia(const QString& tabela, TConexao& conexao = TcDb->Rede);
/// Despite its name: true when the table exists with that column **and has no row**.
bool CampoExiste(const QString& tabela, TConexao& conexao, const QString& campo = "recno");

/// Deletes every row of a work table, or creates the table when it is missing. A catalogued table that is not on
/// `conexao` is sought in its own place.
void LimpaTabela(const QString& tabela, TConexao& conexao = TcDb->Tmp);

enum class TRecnoNaLista { Fora, Incluido, Nulo };
/// The table's columns, for an "insert ... select". With `Nulo` the copied rows get new numbers.
TSql ListaCamposTabela(const QString& tabela, TRecnoNaLista recno = TRecnoNaLista::Fora,
                       TConexao& conexao = TcDb->Rede);

}  // namespace torvic
