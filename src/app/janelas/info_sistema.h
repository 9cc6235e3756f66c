#pragma once

#include <QString>

namespace torvic {

/// Shows who and where the user is, and lets them choose the company and the price type in use.
void MostrarInfo();

/// The price type that the workstation's rule `TipoPrecoAplicar` imposes: 1 to 4, or 0 for any.
int TipoPrecoDaRegra(const QString& regra);

}  // namespace torvic
