#pragma once

#include <functional>

#include "maintenance/troca/titulos/chegada.h"
#include "maintenance/troca/titulos/versoes.h"

namespace torvic {

/// Stores the versions that arrive and stay, in the place of those of here and with all that goes with them.
void GravaTitulos(const TTransacaoDeTitulos& transacao, const TTitulosQueChegam& chegam, const TVersoes& versoes,
                  const std::function<void(qint64 feitas, qint64 total)>& andamento);

}  // namespace torvic
