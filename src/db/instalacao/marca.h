#pragma once

#include "platform/sql/conexao.h"

/// Other data may come to answer at the firm's address: those of a branch to which a laptop was taken, an older backup
/// on a new server, or on the same one. A window that was open before would write to the records that have its numbers
/// there, which are somebody else's. So each database has a mark, and no backup carries it along.
namespace torvic {

/// Gives the database a mark, and ends the workstations' sessions, so that they notice. Not if it has one that was
/// given to these very files.
void MarcaBanco(TConexao& conexao, const QString& banco);

/// The same in any case, for a database whose records are about to be replaced.
void RemarcaBanco(TConexao& conexao);

/// Throws `TErroSql` when a workstation's connection leads to a database with another mark than before, or to an
/// earlier state of the same one. The program's clock calls it too, since it notes how far the data have come.
void ExigeMesmoBanco(TConexao& rede);

}  // namespace torvic
