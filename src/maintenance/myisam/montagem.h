#pragma once

#include "maintenance/myisam/banco_provisorio.h"

/// From archives of MyISAM files, which may come from anywhere, to tables. The files are opened only in the staging
/// database's quarantine; the real server gets tables that were written afresh there.
namespace torvic {

/// Makes `tabelas` (in lower case) MyISAM tables of `provisorio`. Only their three files are taken from `zips`,
/// whatever the folder and case of the entries; those of a later archive replace those of an earlier one. Nothing is
/// repaired.
/// Throws `TArquivoRecusado` unless each passes the server's most thorough check and is the table that its name says:
/// keyed by `recno`, made mostly of the columns known for that name, and with no formula or constraint of its own.
/// Any other `TErro`, such as a lost server or a full disk, is not the archives' fault.
/// `prefixo` is what stands before a table's name in the entries; the mounted table goes without it.
void MontaTabelas(TBancoProvisorio& provisorio, const QStringList& zips, const QStringList& tabelas,
                  const QString& prefixo = {});

/// The same for one table, which ends up in the engine `motor`.
void MontaEConverte(TBancoProvisorio& provisorio, const QStringList& zips, const QString& tabela, const QString& motor);

}  // namespace torvic
