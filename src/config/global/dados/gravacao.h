#pragma once

#include "config/global/dados/ajustes.h"

/// The rules of saving the settings.
namespace torvic {

/// Refuses, with `TRecusa` on the control that the catalogue names, changes that cannot be saved. A cash desk's sales
/// person who is refused is also erased.
void ConfereAjustes(TAjustes& ajustes);

/// Fills in what follows from the changes, and writes everything.
void GravaAjustes(TAjustes& ajustes);

}  // namespace torvic
