#pragma once

namespace torvic {

/// Ties the layers together: fills `Navegacao` and every other hook through which a library reaches one above it.
void PreencheNavegacao();

}  // namespace torvic
