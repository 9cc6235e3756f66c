#pragma once

#include "maintenance/troca/titulos/chegada.h"
#include "maintenance/troca/titulos/versoes.h"

namespace torvic {

/// A split comes whole or not at all, at both ends. One end has the say over all that splits tie together: what they
/// settled, and the parts. Both ends choose alike.
void DecideDivisoes(const TTransacaoDeTitulos& transacao, const TTitulosQueChegam& chegam, TVersoes& versoes);

}  // namespace torvic
