#pragma once

#include "maintenance/troca/titulos/chegada.h"

namespace torvic {

/// Has the titles that arrive name the bank accounts as they are called here. Throws when somebody first has to say
/// which of two accounts is which, and gives what there is to tell.
QStringList TrazNomesDasContas(const TTitulosQueChegam& chegam, TMudancasDeNome& ditas);

}  // namespace torvic
