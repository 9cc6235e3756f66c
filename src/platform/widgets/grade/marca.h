#pragma once

#include <QIcon>

namespace torvic {

/// A check box, for the `Figura` of a cell whose row can be marked.
QIcon CaixaDeMarca(bool marcada);

}  // namespace torvic
