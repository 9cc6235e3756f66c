#pragma once

#include "platform/sql/resultado.h"
#include "platform/sql/sql.h"

/// The columns that hold passwords of outside accounts. They are stored sealed, and never shown or logged.
/// The query and record routines of this library, and datasets, seal and open them by themselves; `TConexao` does not.
namespace torvic {

/// What stands for a secret in logs and messages.
inline constexpr char SegredoOculto[] = "***";

/// Names are compared without case. The workstation's settings table is known with or without its code.
bool ColunaSecreta(const QString& tabela, const QString& coluna);
bool ColunaSecreta(const TColunaDoResultado& coluna);

/// A password as a value of a hand-written statement: `{"update malacli set senha=?", Selado(senha)}`.
TSegredo Selado(const QString& senha);

/// The password behind a stored value. One that is not sealed reads as it is; one that cannot be opened, as empty.
QString LeSegredo(const TValor& guardado);

}  // namespace torvic
