#pragma once

#include "finance/cobranca/devedores.h"
#include "platform/report/leiaute/layout.h"

namespace torvic {

/// The titles, client by client in the order given, and their totals. `filtro` describes what was left out.
TLayout ListagemDeDevedores(const std::vector<TDivida>& dividas, TData hoje, const QString& filtro);

/// The titles of one client, fit to be sent to them.
TLayout ExtratoDoDevedor(const TDivida& divida, TData hoje, const QString& filtro);

}  // namespace torvic
