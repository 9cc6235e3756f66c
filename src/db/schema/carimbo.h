#pragma once

#include <QString>

namespace torvic {

/// Where `configversao` keeps the stamp of the declarations that a database last followed, in the firm's database and
/// in each workstation's own.
inline constexpr char ColunaDaEstrutura[] = "EstruturaCobranca";
/// And the stamps of those that newer ones replaced. A program that finds its own there is the older one.
inline constexpr char ColunaDasAnteriores[] = "EstruturasAnteriores";

/// The stamp of this program's own: 16 digits that change with the catalogue, the passes or the code that applies them.
QString EstruturaDeclarada();

}  // namespace torvic
