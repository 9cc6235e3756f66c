#pragma once

#include "platform/sql/sql.h"

namespace torvic {

/// The activities that the logged-in user may see: a private one only as its creator, as its responsible, or while the
/// user's part in it is open. `tabela` is the name or alias of the activity table in the query. Never empty; always
/// true for a supervisor.
TSql CondicaoDePrivacidade(const QString& tabela);

}  // namespace torvic
