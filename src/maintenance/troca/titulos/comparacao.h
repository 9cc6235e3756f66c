#pragma once

#include "maintenance/troca/titulos/chegada.h"

namespace torvic {

/// Fills `versoes`, and says of each title by itself which version stays. Returns what a person must know.
QStringList ComparaVersoes(const TTitulosQueChegam& chegam);

/// The agreement of the row `r` of a title that it replaced, and of the row `p` of an instalment: "CO-01/03" comes
/// before it in the document.
inline const TSql NumeroDoAcordo = "substring_index(substring_index(r.historico,' Data:',1),'N.',-1)";
inline const TSql NumeroDaParcela = "substring(p.documento,9)";

}  // namespace torvic
