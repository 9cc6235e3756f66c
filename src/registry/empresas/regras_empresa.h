#pragma once

#include "registry/base/regras.h"

namespace torvic {

TRegrasCadastro RegrasDeEmpresa();

/// The open titles that would leave every list, as this edit makes their company inactive: "2 títulos a receber e 1 a
/// pagar". Empty when there are none.
QString TitulosQueSomem(const TDataset& ficha);

}  // namespace torvic
