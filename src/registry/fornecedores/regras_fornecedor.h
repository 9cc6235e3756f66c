/*
 * Offers the rules that the supplier registry is built with.
 */
#pragma once

#include "registry/base/regras.h"

namespace torvic {

TRegrasCadastro RegrasDeFornecedor();

}  // namespace torvic
