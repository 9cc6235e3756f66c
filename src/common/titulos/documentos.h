#pragma once

#include "platform/sql/sql.h"

namespace torvic {

/// What can be handed to a client for open receivables.
enum class TDocumentoDeTitulos { Boleto, Carne, Fatura, Recibo };

/// Whether the logged-in user holds the rights that it takes in the accounts form.
bool PodeEmitir(TDocumentoDeTitulos documento);

/// The condition of the titles by which a client was charged for the sale or the activity of that number. A card's fee,
/// a seller's commission and the shares of a title bear their documents too.
TSql CobradosPor(const QString& numero);

}  // namespace torvic
