#pragma once

#include "platform/sql/sql.h"

/// Each company may have a bank account of one name, by which its titles name theirs.
namespace torvic {

/// For an "order by" of the accounts of one name: first the one that issues the slips of a title of the company. It is
/// the one that the company means, but its own gives way to that of no company also if it lacks what slips need.
TSql ContasParaAEmpresa(const TSql& empresa);

/// The same for the titles of `tabela`, as the `recno` of each one's account. A slip that is out stays with the account
/// that issued it, though its title's company has its own of that name by now.
TSql ContaDoTitulo(const QString& tabela);

/// Whether the account that a title of the company names like that was closed.
TSql ContaFechada(const TSql& conta, const TSql& empresa);
bool EmContaFechada(const QString& conta, const QString& empresa);

/// The company of a row of `conta`: a firm that had only one did not name it there, but the payee has its CNPJ. Of
/// several with that one, `empresa`.
TSql DonaDaConta(const TSql& empresa);

/// The condition of the titles of `recpag` that a payment into `conta` moves to another company's account.
TSql VaiAContaDeOutra(const QString& conta);

}  // namespace torvic
