#pragma once

#include "maintenance/troca/titulos/chegada.h"
#include "maintenance/troca/titulos/versoes.h"

namespace torvic {

/// People may have worked on a title at both ends before one heard of the other. What the version that gives way says
/// shows nowhere any more, and nobody would know that more was paid or owed, or by somebody else. So each such title is
/// named with both versions, whatever was done to it. To be read before one replaces the other.
QStringList AvisosDosConflitos(const TTitulosQueChegam& chegam, const TVersoes& versoes);

}  // namespace torvic
