#pragma once

/// The logged-in user's row in `usuario`, which tells the others who is working and where.
namespace torvic {

/// A row with no sign of activity for longer than this belongs to a computer that is gone.
inline constexpr int SegundosOcioso = 181;

/// Clears the rows of staff who may not work today and of idle sessions, then writes this user's. False when the row
/// could not be written; the failure has been shown.
void AtivaSessaoUsuario();

/// The heartbeat. It takes the row back when somebody else's login has released it as idle. A failure throws.
void RenovaSessaoUsuario();

/// Releases the row, and leaves the user with one released row only.
void RegistraLogoff();

}  // namespace torvic
