#pragma once

namespace torvic {

/// Shows the window in which a supervisor changes the firm's master password or turns it off, and waits.
void EditarSenhaMestra();

}  // namespace torvic
