#pragma once

#include "platform/sql/sql.h"

/// Each company may have a payment form of one name.
namespace torvic {

/// For an "order by" of the forms of one name, the one first by which a title of the company is paid.
TSql FormasParaAEmpresa(const TSql& empresa);

/// What the firm calls by now a form that a new one has, such as "DINHEIRO".
QString NomeAtualDaForma(const QString& original);

/// Whether a card's operator pays by this form, even one that charges nothing now.
bool EhDeCartao(const QString& forma, const QString& empresa);

/// The condition of a title of `tabela` whose form of payment is no slip. Numbers of cheques and cards are typed in the
/// same column as a slip's, so that its number alone says nothing. Slips may have gone out before the form was changed.
TSql PagoSemBoleto(const QString& tabela);

}  // namespace torvic
