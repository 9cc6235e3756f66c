#include "boleto/banks/bradesco/bradesco.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {

std::string TBancoBradesco::DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const {
    constexpr TMotivo soDesteBanco[] = {{"76"}};
    const std::string comum = DescricaoMotivoComum(tipo, motivo);
    return tipo == toRetornoRegistroConfirmado ? DescreveMotivo(soDesteBanco, motivo, comum) : comum;
}

}  // namespace torvic::boleto
