#pragma once

#include "maintenance/troca/titulos/chegada.h"
#include "maintenance/troca/titulos/versoes.h"

/// What a person must know or check after a merge of titles, by `versoes`.
namespace torvic {

/// Titles that a branch posted for other companies, and that stay out.
QStringList AvisosDosQueNaoEntram(const TTitulosQueChegam& chegam);

/// What somebody did at one end and the version that stays does not have. It is read before that one replaces the
/// other.
QStringList AvisosDosQueCedem(const TTitulosQueChegam& chegam, const TVersoes& versoes);

/// What each end posted for itself, so that all is here twice once the titles are stored.
QStringList AvisosDosRepetidos(const TTitulosQueChegam& chegam);

}  // namespace torvic
