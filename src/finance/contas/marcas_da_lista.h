#pragma once

#include "finance/contas/mesa.h"

namespace torvic {

/// "2 lançamentos ( R$ 170,00 )", with the paid value of those that have one.
QString QuantosEQuanto(std::span<const TTitulo> titulos);
QString QuantosEQuanto(qint64 titulos, TMoeda total);

/// Saves a pending edit, and refuses when a marked title was settled, deleted or given to somebody else meanwhile: with
/// no mark left, some commands take the whole list.
void ExigeMarcas(TMesaDeContas& mesa);

/// Comes before a command on the marked titles, so that it takes none that the user does not know of. As `ExigeMarcas`,
/// and offers to drop the marks that the list does not show. Aborts when none is left then.
void ConfereMarcas(TMesaDeContas& mesa);

/// Comes before a command that takes the whole list. When that shows only the first titles of the filter, the user
/// decides whether the others are taken, and then sees them.
void ConfereListaInteira(TMesaDeContas& mesa);

}  // namespace torvic
