#pragma once

#include "finance/boletos/boletos.h"
#include "finance/boletos/conta/conta_bancaria.h"
#include "finance/titulos/titulo.h"

namespace torvic {

/// The slips of the open receivables among `titulos`. Those without a number get the account's next free ones, in the
/// order given; titles and account are written in one transaction, under a lock on the account.
///
/// Throws TErro, with no number used, when there is no such title, when they are of several accounts, when a payment
/// form does not allow slips, or when the account or a title cannot give a sound slip.
std::vector<TBoleto> NumeraBoletos(std::vector<TTitulo> titulos);

/// Takes consecutive numbers for new titles, of that one's account; the account's last number follows when they
/// continue it. Throws TErro when a title of the account holds one of them, be it open, received, lost or archived, or
/// when the account has gone past it: the slip of a title since deleted may still be paid.
void ReservaNumeros(TTransacaoDeTitulos& transacao, const TTitulo& modelo, const QStringList& numeros);

/// For whoever takes titles off the receivables: which of them, still open, have slips that the clients may pay. Empty
/// when none has.
QString AvisoDeBoletos(std::span<const TTitulo> titulos);

/// Which of these titles, by `id_titulo`, have the number of a cheque, a card or the like, typed in the same column.
std::vector<qint64> SemNumeroDeBoleto(const std::vector<qint64>& titulos);

}  // namespace torvic
