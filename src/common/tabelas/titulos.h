#pragma once

#include <QString>

namespace torvic {

/// What heads that column, whatever its table, in a lookup and in a grid that gives it no title of its own. Empty when
/// the list lacks it.
QString TituloDaColuna(const QString& coluna);

}  // namespace torvic
