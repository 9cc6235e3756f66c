#pragma once

#include "platform/sql/sql.h"

namespace torvic {

/// Puts every title that meets `condicao` in that bank lot.
void DefineLoteDosTitulos(const TSql& condicao, const QString& lote);

/// Leaves out the titles with a slip that took the place of a remitted one, or that is issued from now on: no
/// remittance had it. A corrected one may be issued again under its number.
TSql ComBoletoRemetido();

/// For the question before the lot is stored: how many titles they are and their total, to compare with what the
/// remittance had, and how many have no slip yet, unless none has. A colleague may have posted them after the others
/// were remitted, and with a lot nobody would remit them any more.
QString ResumoParaOLote(const TSql& condicao);

}  // namespace torvic
