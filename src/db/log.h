#pragma once

#include <QStringList>

#include "base/data.h"

/// The activity log: one table per month of the server's clock, on the network connection.
namespace torvic {

class TConexao;
class TErro;
class TErroSql;

/// Adds a row for the logged-in user, or for `usuario` when given. A blank detail writes nothing. The operation "ERRO"
/// is written with no user and fails silently. Called inside a transaction, it waits for the commit.
void GravaLog(const QString& operacao, const QString& detalhe, const QString& usuario = {});
/// Adds a row for each of the details, together: each write of its own waits for the server's disk.
void GravaLog(const QString& operacao, const QStringList& detalhes);

/// Logs the statement and the server's words under "Executa Sql Rede", or the like for another connection. It neither
/// waits nor asks: inside a transaction, or with the server down, the row is kept for `GravaFalhasPendentes`.
void RegistraFalhaSql(const TErroSql& erro, const TConexao& conexao);
void GravaFalhasPendentes();

/// Logs what kept a table from being declared or repaired.
void RegistraFalhaDeEstrutura(const QString& tabela, const TErro& erro);

/// "lg032025". With no date, the month of the server's clock as last read.
QString NomeTabelaLog(TData mes = {});

/// Reads the server's clock and creates or alters that month's table.
bool CriaTabelaLog();

}  // namespace torvic
