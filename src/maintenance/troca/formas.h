#pragma once

#include "db/acesso/traslado.h"
#include "maintenance/troca/banco_captura.h"

namespace torvic {

/// Merges the forms of payment, of which those that meet `saem` give way to `novos`. No form goes that titles or
/// clients have, as the table's own window would refuse to delete it. An account that is not registered here leaves a
/// form with the one that it has.
void FundeFormas(const TBancoDeCaptura& captura, TTraslado novos, const TSql& saem);

}  // namespace torvic
