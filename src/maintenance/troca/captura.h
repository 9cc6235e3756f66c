#pragma once

#include "maintenance/troca/incorporacao.h"

/// Taking one company's data from archives of another installation's backup, copied by hand into one folder.
namespace torvic {

QString PastaDaCaptura();

/// The lines of the choice, sorted.
QStringList ItensDaCaptura();

/// Takes out of `itens` those that lack an archive or exclude each other, and returns the reasons.
QStringList ConfereEscolha(QStringList& itens, TData inicio);

/// Merges the chosen kinds. The archives of a kind are deleted unless it failed or is all of other companies.
TRelato CapturaEmpresa(const TEscopo& escopo, const QStringList& itens);

}  // namespace torvic
