#pragma once

#include "boleto/regras_banco.h"

namespace torvic::boleto {

/// Each is in the `regras.cpp` of its bank.
extern const TRegrasDoBanco RegrasBanestes, RegrasBanrisul, RegrasBradesco, RegrasBrasil, RegrasBrb, RegrasCaixa,
    RegrasHsbc, RegrasItau, RegrasMercantil, RegrasNordeste, RegrasSafra, RegrasSantander, RegrasSicoob, RegrasSicredi;

}  // namespace torvic::boleto
