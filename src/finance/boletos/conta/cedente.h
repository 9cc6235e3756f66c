#pragma once

#include "boleto/motor_boleto.h"
#include "finance/boletos/conta/conta_bancaria.h"

namespace torvic {

/// Gives a fresh engine the account's bank, layout and payee, and returns the carteira of its titles. A setting that
/// the slips or the account's remittances need, and that is missing or wrong, throws a TErro that names it.
std::string PreencheDadosBanco(boleto::TMotorBoleto& motor, const TContaBancaria& conta);

}  // namespace torvic
