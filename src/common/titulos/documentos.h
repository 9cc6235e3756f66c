#pragma once

namespace torvic {

/// What can be handed to a client for open receivables.
enum class TDocumentoDeTitulos { Boleto, Carne, Fatura, Recibo };

/// Whether the logged-in user holds the rights that it takes in the accounts form.
bool PodeEmitir(TDocumentoDeTitulos documento);

}  // namespace torvic
