#pragma once

#include <QString>

#include "base/data.h"

/// The activity log: one table per month of the server's clock, on the network connection.
namespace torvic {

/// Adds a row for the logged-in user, or for `usuario` when given. A blank detail writes nothing. The operation "ERRO"
/// is written with no user and fails silently. Called inside a transaction, it waits for the commit.
void GravaLog(const QString& operacao, const QString& detalhe, const QString& usuario = {});

/// "lg032025". With no date, the month of the server's clock as last read.
QString NomeTabelaLog(TData mes = {});

/// Reads the server's clock and creates or alters that month's table.
bool CriaTabelaLog();

}  // namespace torvic
