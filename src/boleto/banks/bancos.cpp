#include "boleto/banks/bancos.h"

#include "boleto/banks/bradesco/bradesco.h"

namespace torvic::boleto {

std::unique_ptr<TLeiauteBanco> CriaLeiaute(TTipoCobranca tipo, const TMotorBoleto& motor) {
    switch (tipo) {
        case cobBradesco: return std::make_unique<TBancoBradesco>(motor);
        default: return std::make_unique<TLeiauteBanco>(motor);
    }
}

}  // namespace torvic::boleto
