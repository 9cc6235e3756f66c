#pragma once

#include <QString>

/// The registry `maquinarede`: a code belongs to at most one computer, and a computer has at most one code.
namespace torvic {

/// Registers this computer under `codigo`. Returns why it cannot be, for `Recusa`; empty when it was.
QString RegistraMaquina(const QString& codigo);

/// Makes `codigo` this computer's from the next start: creates its tables and stamps it on the rows that have none.
void AdotaMaquina(const QString& codigo);

/// Creates the tables of `codigo` again. False when some failed, which has been shown.
bool RecriaTabelasMaquina(const QString& codigo);

/// A supervisor may delete any registration; others, only those made under their own name.
bool PodeExcluirMaquina(const QString& operador);

}  // namespace torvic
