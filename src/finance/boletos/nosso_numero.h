#pragma once

#include "finance/boletos/boletos.h"
#include "finance/titulos/titulo.h"

namespace torvic {

/// The slips of the open receivables among `titulos`. Those without a number get the account's next free ones, in the
/// order given; titles and account are written in one transaction, under a lock on the account.
///
/// Throws TErro, with no number used, when there is no such title, when they are of several accounts, when a payment
/// form does not allow slips, or when the account or a title cannot give a sound slip.
std::vector<TBoleto> NumeraBoletos(std::vector<TTitulo> titulos);

/// The condition of a title that may hold one of the account's slip numbers. The rows made by a split are not such:
/// the payer owes the title that was split, and they merely copy its number.
TSql TituloDaConta(const QString& conta, std::initializer_list<TTipoTitulo> tipos);

}  // namespace torvic
