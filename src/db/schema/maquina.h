#pragma once

#include <QString>

/// The workstation code, and the tables whose names end in it.
namespace torvic {

struct TTabelaCatalogo;

/// The start-up checks, once the connections are up: the month's log table, the workstation code and settings, the
/// version and registry tables of a new database, and the removal of leftover scratch tables.
void IniciaEsquema();

/// A letter and a digit, in either case.
bool CodigoMaquinaValido(const QString& codigo);

/// Makes `codigo` this process's code, in lower case; blank means "a0". Anything but a letter and a digit is refused
/// and the current code stays.
bool DefineCodigoMaquina(const QString& codigo);

/// The name of a per-workstation table: "marca" gives "marcaa0".
QString TabelaDaMaquina(const QString& base);

/// The declaration of the table stored under that name, whichever workstation's it is; null when there is none.
const TTabelaCatalogo* DeclaracaoDeQualquerEstacao(const QString& tabela);

/// Settles the code from `maq` and from the settings row's `numerocaixa`, which wins, and writes it back to both.
void DefineMaquina();

/// Creates this workstation's settings and switch tables, and the session table, when they are missing.
void CriaConfiguracao();

/// To be called after the code changed: gives the workstation its copy of `grademovimento`.
void MontaNomesTabelasMaquina();

/// Drops every table of the workstation `codigo`, each from its own database. When that is the code in use, the
/// settings tables are created again. Throws `TErro` for an invalid code.
void ApagaTabelasMaquina(const QString& codigo);

/// Drops the tables whose names begin with "tmp" from the workstation's two databases.
void ApagaTabelasTmp();

}  // namespace torvic
