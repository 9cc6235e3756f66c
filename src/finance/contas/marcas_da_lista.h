#pragma once

#include "finance/contas/mesa.h"

namespace torvic {

/// "2 lançamentos ( R$ 170,00 )", with the paid value of those that have one.
QString QuantosEQuanto(std::span<const TTitulo> titulos);
QString QuantosEQuanto(qint64 titulos, TMoeda total);

/// Comes before a command on the marked titles, so that it takes none that the user does not know of. Saves a pending
/// edit, and offers to drop the marks that the list does not show. Aborts when a mark turns out to be lost, or none is
/// left: with no mark, some commands take the whole list.
void ConfereMarcas(TMesaDeContas& mesa);

/// Comes before a command that takes the whole list. When that shows only the first titles of the filter, the user
/// decides whether the others are taken, and then sees them.
void ConfereListaInteira(TMesaDeContas& mesa);

}  // namespace torvic
