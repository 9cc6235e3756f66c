#pragma once

#include "db/instalacao/instalacao.h"
#include "platform/sql/conexao.h"

/// The firm's account on this computer's server. Root on the socket is never touched, so nobody can be locked out.
namespace torvic {

/// The account by which the program itself works on this server. Never root, although the firm's account may have that
/// name: a workstation could leave a view or a function among the firm's tables, to run with the rights of its reader.
QString ContaDoPrograma(const QString& usuario);

/// Creates the account or sets its password. It gets the program's two databases and, for backups, any database named
/// like the firm's followed by "_" and the right to flush tables.
void ConcedeConta(TConexao& root, const TInstalacao& instalacao);

void RetiraConta(TConexao& root, const QString& usuario);

}  // namespace torvic
