#pragma once

#include "finance/boletos/retorno/pedido_de_retorno.h"

namespace torvic {

/// Settles the open receivables that the return reports as paid and posts their fees and interest, all or nothing.
/// Shows its own progress, writes the report to the activity log and returns its lines.
///
/// Throws TErro, with nothing changed, for a user who may not see receivables, for an account that is not set up and
/// for a file that is cut, unreadable, of another bank, payee, account or convênio.
QStringList LerRetornoBaixa(const TPedidoDeRetorno& pedido);

}  // namespace torvic
