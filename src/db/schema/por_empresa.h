#pragma once

#include "platform/sql/sql.h"

namespace torvic {

/// For an "order by" of `tabela`, in which each company may have a row of one name: first the one that a company means,
/// which is its own, else that of no company, else the oldest. Its own gives way to that of no company once it is
/// closed, but never to another company's. `aberta` is the condition on a row that was not closed.
TSql LinhasParaAEmpresa(const QString& tabela, const TSql& aberta, const TSql& empresa);

}  // namespace torvic
