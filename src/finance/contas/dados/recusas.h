#pragma once

#include "finance/contas/mesa.h"

/// How the rules of the accounts form refuse, and what several of them ask of the current title.
namespace torvic {

/// Runs a rule. Its `TRecusa` becomes a message, and leads to the title's field, or else to the grid.
void ComRecusas(TMesaDeContas& mesa, const TAcao& regra);

/// The view whose rights guard the current title's payment. A title just settled stays on the list of open ones, whose
/// rights do not reach that far.
const TVisao& VisaoDoPagamento(TMesaDeContas& mesa);

/// Refuses `acao` ("alterar o valor de") on a title apportioned by hand, whose rows would not follow.
void ExigeSemRateioManual(const TTitulo& titulo, const QString& acao);

}  // namespace torvic
