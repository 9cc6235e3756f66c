#pragma once

#include "platform/sql/sql.h"

namespace torvic {

/// Puts every title that meets `condicao` in that bank lot.
void DefineLoteDosTitulos(const TSql& condicao, const QString& lote);

/// For the question before that: how many titles they are and their total, to compare with what the remittance had, and
/// how many have no slip yet, unless none has. A colleague may have posted them after the others were remitted, and
/// with a lot nobody would remit them any more.
QString ResumoParaOLote(const TSql& condicao);

}  // namespace torvic
