#pragma once

#include "platform/sql/sql.h"

namespace torvic {

/// The beginning of a statement that reads `nomes`: the names (`novo`) that were given since `desde`, or ever, to what
/// titles called `antigo` in that column, and when (`momento`).
TSql ComNomesSeguintes(const QString& coluna, const QString& antigo, TDataHora desde = {});

}  // namespace torvic
