#pragma once

#include <QStringList>

namespace torvic {

/// The command lines of this computer's shortcut buttons. They are kept in a file of the program folder and not in the
/// database: the account of the workstations may write there, and must not choose what this computer runs.
inline constexpr int TotalDeAtalhos = 5;

/// Always `TotalDeAtalhos` of them.
QStringList ProgramasDosAtalhos();
void GravaProgramasDosAtalhos(const QStringList& comandos);

/// At the start: an installation that kept them in its settings table until now gets its file from there, once.
void IniciaAtalhos();

}  // namespace torvic
