#pragma once

#include "platform/sql/sql.h"

/// The logged-in user's row in `usuario`, which tells the others who is working and where.
namespace torvic {

/// A row with no sign of activity for longer than this belongs to a computer that is gone.
inline constexpr int SegundosOcioso = 181;

/// Takes over what the logged-in person is called now: somebody else may have renamed them. The session follows the
/// person. The program's clock and what works on activities and messages call it. False when they were deleted. A
/// failure throws.
bool SegueUsuario();

/// The condition on `usuario` for the rows of people who have left or lost their login. They stay until somebody logs
/// in.
TSql DeQuemSaiu();

/// Clears the rows of staff who left, ends the sessions of those on vacation and the idle ones, then writes this
/// user's. Throws when that row cannot be written.
void AtivaSessaoUsuario();

/// The heartbeat. It takes the row back when somebody else's login has released it as idle. Without effect for somebody
/// who has left the firm. A failure throws.
void RenovaSessaoUsuario();

/// Releases the row, and leaves the user with one released row only.
void RegistraLogoff();

}  // namespace torvic
