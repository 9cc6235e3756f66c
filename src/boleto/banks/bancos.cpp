#include "boleto/banks/bancos.h"

#include "boleto/banks/bradesco/bradesco.h"
#include "boleto/banks/brasil/brasil.h"
#include "boleto/banks/caixa/caixa.h"
#include "boleto/banks/itau/itau.h"

namespace torvic::boleto {

std::unique_ptr<TLeiauteBanco> CriaLeiaute(TTipoCobranca tipo, const TMotorBoleto& motor) {
    switch (tipo) {
        case cobBancoDoBrasil: return std::make_unique<TBancoBrasil>(motor);
        case cobCaixaEconomica: return std::make_unique<TBancoCaixa>(motor);
        case cobItau: return std::make_unique<TBancoItau>(motor);
        case cobBradesco: return std::make_unique<TBancoBradesco>(motor);
        default: return std::make_unique<TLeiauteBanco>(motor);
    }
}

}  // namespace torvic::boleto
