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

/// Takes consecutive numbers for new titles; the account's last number follows when they continue it. Throws TErro
/// when a title of the account holds one of them, be it open, received, lost or archived, or when the account has gone
/// past it: the slip of a title since deleted may still be paid.
void ReservaNumeros(TTransacaoDeTitulos& transacao, const QString& conta, const QStringList& numeros);

/// For whoever takes titles off the receivables: which of them, still open, have slips that the clients may pay. Empty
/// when none has.
QString AvisoDeBoletos(std::span<const TTitulo> titulos);

/// By this history the row of a slip's interest, which copies the slip's number, is told from its title.
inline const QString HistoricoDosJuros = "Juros pago por cliente lançada por Baixa Automática";

/// A cheque's number is typed in the same column, and is no slip's.
inline bool EhCheque(const TTitulo& titulo) {
    return titulo.FormaPagamento.startsWith("CHEQUE", Qt::CaseInsensitive);
}

/// The condition of a title that may hold one of the accounts' slip numbers. The rows of an apportionment or of a
/// difference are not such: the payer owes the title that they stand for, and they merely copy its number.
TSql TituloDaConta(const QStringList& contas, std::initializer_list<TTipoTitulo> tipos);

}  // namespace torvic
