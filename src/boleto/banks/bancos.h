#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "boleto/leiaute_banco.h"
#include "boleto/regras_banco.h"

namespace torvic::boleto {

struct TBanco {
    TTipoCobranca Tipo;
    int Numero;
    std::unique_ptr<TLeiauteBanco> (*Cria)(const TMotorBoleto& motor);
    const TRegrasDoBanco* Regras;
    std::string_view Incorporados;  ///< numbers of banks that it took over
};

/// All that the engine serves, by number.
std::span<const TBanco> Bancos();

/// The layout of a bank; the plain `TLeiauteBanco` for `cobNenhum`.
std::unique_ptr<TLeiauteBanco> CriaLeiaute(TTipoCobranca tipo, const TMotorBoleto& motor);

/// The defaults for `cobNenhum`.
const TRegrasDoBanco& RegrasDoBanco(TTipoCobranca tipo);

}  // namespace torvic::boleto
