#pragma once

#include "platform/sql/resultado.h"
#include "platform/sql/sql.h"

/// The columns that hold passwords of outside accounts. They are stored sealed, and never shown or logged.
/// The query and record routines of this library, and datasets, seal and open them by themselves; `TConexao` does not.
namespace torvic {

/// What stands for a secret in logs and messages.
inline constexpr char SegredoOculto[] = "***";

/// A sealed password needs a column this wide, whatever its table declares.
inline constexpr int LarguraDeSegredo = 255;

/// Names are compared without case. The workstation's settings table is known with or without its code.
bool ColunaSecreta(const QString& tabela, const QString& coluna);
bool ColunaSecreta(const TColunaDoResultado& coluna);
/// Those of one table, in lower case.
QStringList ColunasSecretas(const QString& tabela);

/// Secret, or named like a password, as users' hashes are: its values stay out of logs.
bool ColunaOculta(const QString& tabela, const QString& coluna);

/// A password as a value of a hand-written statement: `{"update malacli set senha=?", Selado(senha)}`.
TSegredo Selado(const QString& senha);

/// The password behind a stored value. One that is not sealed reads as it is; one that cannot be opened, as empty.
QString LeSegredo(const TValor& guardado);

/// The same rows, with their secret columns read through `LeSegredo`.
TResultado ComSegredosAbertos(TResultado linhas);

}  // namespace torvic
