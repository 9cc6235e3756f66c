/*
 * Describes a rejection reason from the shared texts, naming the CNAB 240 list under that layout
 * and no list otherwise.
 */
#include "boleto/banks/hsbc/hsbc.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {

std::string TBancoHSBC::DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const {
    return DescricaoMotivoComum(tipo, motivo, Layout() == c240 ? TListaDeMotivos::Cnab240 : TListaDeMotivos::Nenhuma);
}

}  // namespace torvic::boleto
