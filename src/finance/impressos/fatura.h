#pragma once

#include "finance/titulos/titulo.h"
#include "platform/report/leiaute/layout.h"

namespace torvic {

/// One duplicata for each title: values only, placed on the firm's printed form as the table `configdp` says.
TLayout MontaDuplicata(const std::vector<TTitulo>& titulos);

/// Shows the duplicatas in a viewer, and waits until it is closed.
void ImprimeFatura(const std::vector<TTitulo>& titulos);

}  // namespace torvic
