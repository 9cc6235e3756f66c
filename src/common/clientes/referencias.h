#pragma once

#include "common/tabelas/referencias.h"

namespace torvic {

/// Where a client's trade name stands, apart from the contacts: these keep the client from being deleted.
std::vector<TReferencia> ReferenciasAoCliente(const QString& nome);

/// The settings that propose a client.
std::vector<TReferencia> PadroesComCliente();

}  // namespace torvic
