#pragma once

#include <QString>

namespace torvic {

/// Where `configversao` keeps the stamp of the declarations that a database last followed, in the firm's database and
/// in each workstation's own.
inline constexpr char ColunaDaEstrutura[] = "EstruturaCobranca";

/// The stamp of this program's own: 16 digits that change with the catalogue, the passes or the code that applies them.
QString EstruturaDeclarada();

}  // namespace torvic
