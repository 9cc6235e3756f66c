#pragma once

#include "registry/base/regras.h"

namespace torvic {

TRegrasCadastro RegrasDeEmpresa();

}  // namespace torvic
