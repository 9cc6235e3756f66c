#pragma once

#include <memory>

#include "boleto/leiaute_banco.h"

namespace torvic::boleto {

/// The layout of a bank; the plain `TLeiauteBanco` for `cobNenhum`.
std::unique_ptr<TLeiauteBanco> CriaLeiaute(TTipoCobranca tipo, const TMotorBoleto& motor);

}  // namespace torvic::boleto
