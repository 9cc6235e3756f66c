#pragma once

#include "maintenance/myisam/banco_provisorio.h"

/// From archives of MyISAM files, which may come from anywhere, to tables.
namespace torvic {

/// Makes `tabelas` (in lower case) tables of `provisorio`. Only their three files are taken from `zips`, whatever the
/// folder and case of the entries; those of a later archive replace those of an earlier one. Nothing is repaired.
/// Throws `TErro` unless each is a MyISAM table that passes the server's most thorough check.
void MontaTabelas(TBancoProvisorio& provisorio, const QStringList& zips, const QStringList& tabelas);

/// The same for one table, which ends up in the engine `motor`. Check and conversion each keep one of the server's
/// cores busy for long, so for a large table they run side by side, the check in `auxiliar`.
void MontaEConverte(TBancoProvisorio& provisorio, TBancoProvisorio& auxiliar, const QStringList& zips,
                    const QString& tabela, const QString& motor);

}  // namespace torvic
