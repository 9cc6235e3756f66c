#pragma once

#include "platform/sql/sql.h"

namespace torvic {

/// Puts every title that meets `condicao` in that bank lot.
void DefineLoteDosTitulos(const TSql& condicao, const QString& lote);

}  // namespace torvic
