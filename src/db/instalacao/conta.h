#pragma once

#include "db/instalacao/instalacao.h"
#include "platform/sql/conexao.h"

/// The firm's account on this computer's server. Root on the socket is never touched, so nobody can be locked out.
namespace torvic {

/// Creates the account or sets its password. It gets the program's two databases and, for backups, any database named
/// like the firm's followed by "_" and the right to flush tables.
void ConcedeConta(TConexao& root, const TInstalacao& instalacao);

void RetiraConta(TConexao& root, const QString& usuario);

}  // namespace torvic
