#pragma once

#include "finance/titulos/titulo.h"

namespace torvic {

/// Who may not settle titles of that type more than five days back needs somebody's release, which is asked for here.
/// Aborts without it. `oQue` says in the log what is being paid.
void ExigeDataLiberada(TTipoTitulo tipo, TData pagamento, TData hoje, const QString& oQue);

}  // namespace torvic
