#pragma once

#include <QString>

#include "base/data.h"
#include "base/moeda.h"
#include "platform/sql/sql.h"

namespace torvic {

/// The dollar rate of a day. It is 1 with the switch `converterdolar`, and when the day has no rate, which `avisar`
/// tells the user. For the other editions.
TMoeda CotacaoDolar(TData data, bool avisar = false);

/// The amount in dollars, at the latest rate up to `data`; 0 when there is none. For the other editions.
TMoeda ConverteDolar(TData data, TMoeda valor);

/// What the client owes for an open title of `recpag`, the card's fee included that was taken off its expected value:
/// the operator did not pay.
inline const TSql ValorDevido = "greatest(valorprevisto,coalesce(valorcomtaxa,valorprevisto))";

/// What the operator of a card keeps, in per cent. Each company may have a form of that name.
TMoeda TaxaDaForma(const QString& formaPagamento, const QString& empresa);

/// The same, of this amount.
TMoeda TaxaRetidaDe(TMoeda valor, const QString& formaPagamento, const QString& empresa);

/// What the client pays for `valor`, of the title `recno`: more than the firm gets when the payment form's fee was
/// taken off the title, or when a bank has it in custody.
TMoeda ValorComTaxaAdministracao(const QString& formaPagamento, qint64 recno, TMoeda valor,
                                 const QString& tabela = "recpag");

}  // namespace torvic
