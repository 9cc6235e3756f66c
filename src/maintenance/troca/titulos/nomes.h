#pragma once

#include "maintenance/troca/titulos/chegada.h"

namespace torvic {

/// Has the titles that arrive name everything as it is called here: either end may have renamed what both have. Throws
/// when somebody first has to say who or what is meant, and gives what there is to tell. What of that is told only once
/// goes to `ditas`, to be noted when the titles have come in.
QStringList TrazNomesDosTitulos(const TTitulosQueChegam& chegam, TMudancasDeNome& ditas);

}  // namespace torvic
