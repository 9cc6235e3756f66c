#pragma once

#include "platform/sql/resultado.h"

namespace torvic {

/// The rows of a query that somebody typed, such as that of an added report template. It reads the firm's tables
/// without the columns that `ColunaOculta` names, which it cannot even mention, and neither another database nor files
/// of the server. Anything but such a "select" throws `TErro`.
TResultado LeConsultaDigitada(const QString& sintaxe);

}  // namespace torvic
