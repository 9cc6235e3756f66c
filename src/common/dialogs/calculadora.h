#pragma once

namespace torvic {

/// Shows the calculator, cleared. There is one at a time.
void AbreCalculadora(bool modal = true);

}  // namespace torvic
