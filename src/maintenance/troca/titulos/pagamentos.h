#pragma once

#include "maintenance/troca/titulos/chegada.h"
#include "maintenance/troca/titulos/versoes.h"

/// Of two payments of a title, one from each end, only one stays. What was posted with the other one goes with that.
namespace torvic {

/// What remained of a title when it was paid in part goes with that payment. The title may itself come with another,
/// such as an excess to be given back.
void DecideSaldos(const TTitulosQueChegam& chegam, TVersoes& versoes);

/// Both ends may have read the return that paid a title, and then only one payment stays, or none if one end took it
/// back. What the other one brought goes with it if the same was posted beside the one that stays, or if that is the
/// larger one, and has the interest.
void DecideEncargosDoBanco(const TTitulosQueChegam& chegam, TVersoes& versoes);

}  // namespace torvic
