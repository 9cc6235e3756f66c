#pragma once

#include <QIcon>

#include "platform/widgets/guarda.h"

namespace torvic {

class TGrade;

/// A check box, for the `Figura` of a cell whose row can be marked.
QIcon CaixaDeMarca(bool marcada);

/// For a grid with such a box in its first column: runs `alterna` on Space, on a click in the box and on a double click
/// anywhere else in the row.
void AoMarcar(TGrade* grade, TAcao alterna);

}  // namespace torvic
