/*
 * Declares the rules that the register applies to rows of `dentista`.
 */
#pragma once

#include "registry/base/regras.h"

namespace torvic {

TRegrasCadastro RegrasDeDentista();

}  // namespace torvic
