#pragma once

#include "finance/contas/mesa.h"
#include "platform/widgets/aparencia/estilo.h"

/// How the rules of the accounts form speak to the user. Every text gets the user's name in front.
namespace torvic {

/// Shows the message, focuses that field of the title (the grid when empty) and abandons the event.
[[noreturn]] void Para(TMesaDeContas& mesa, const QString& campo, const QString& texto,
                       const QString& titulo = "Atenção", const QColor& cor = Cores::Vermelho);

/// The view whose rights guard the current title's payment. A title just settled stays on the list of open ones, whose
/// rights do not reach that far.
const TVisao& VisaoDoPagamento(TMesaDeContas& mesa);

/// Refuses `acao` ("alterar o valor de") on a title apportioned by hand, whose rows would not follow.
void ExigeSemRateioManual(const TTitulo& titulo, const QString& acao);

}  // namespace torvic
