#pragma once

#include "common/estoque/saldos.h"

/// Setting the document counters to the highest numbers stored, active or archived. Call them in a transaction: the
/// counters stay locked, so no number is issued between the reading and the writing.
namespace torvic {

/// Those of `contador`.
void AjustaContadores(const TEtapaDaContagem& etapa);

/// Those of each row of `empresa`.
void AjustaContadoresDasEmpresas(const TEtapaDaContagem& etapa);

}  // namespace torvic
