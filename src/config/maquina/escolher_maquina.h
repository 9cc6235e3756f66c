#pragma once

namespace torvic {

/// Shows the registry of workstations, where this computer is given its code. Waits until it is closed.
void EscolherMaquina();

}  // namespace torvic
