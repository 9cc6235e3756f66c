#pragma once

#include "registry/base/regras.h"

namespace torvic {

TRegrasCadastro RegrasDeEmpresa();

/// How many titles to receive nobody would be asked for any more, as this edit makes their company inactive.
qint64 TitulosQueSaemDaCobranca(const TDataset& ficha);

}  // namespace torvic
