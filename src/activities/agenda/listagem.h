#pragma once

#include "activities/agenda/semana.h"
#include "reports/relatorio.h"

namespace torvic {

enum class TListagemDeVisitas { ComEndereco, ComObservacao };

/// The visits of one person that are not concluded yet, by their start.
TLayout ListagemDeVisitas(TListagemDeVisitas tipo, const QString& vendedor, const TPeriodoDeVisitas& periodo);

}  // namespace torvic
