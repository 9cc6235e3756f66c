#pragma once

/// The logged-in user's row in `usuario`, which tells the others who is working and where.
namespace torvic {

/// Clears the rows of staff who may not work today and of idle sessions, then writes this user's. False when the row
/// could not be written; the failure has been shown.
bool AtivaSessaoUsuario();

/// Releases the row, and leaves the user with one released row only.
void RegistraLogoff();

}  // namespace torvic
