#pragma once

#include "common/tabelas/referencias.h"

namespace torvic {

/// Where the name of a member of staff stands.
std::vector<TReferencia> ReferenciasAoVendedor(const QString& nome);

}  // namespace torvic
