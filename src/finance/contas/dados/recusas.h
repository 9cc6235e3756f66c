#pragma once

#include "finance/contas/mesa.h"

/// What several rules of the accounts form ask of the current title.
namespace torvic {

/// The view whose rights guard the current title's payment. A title just settled stays on the list of open ones, whose
/// rights do not reach that far.
const TVisao& VisaoDoPagamento(TMesaDeContas& mesa);

/// Refuses `acao` ("alterar o valor de") on a title apportioned by hand, whose rows would not follow.
void ExigeSemRateioManual(const TTitulo& titulo, const QString& acao);

}  // namespace torvic
