/*
 * Describes a reason from the shared lists, chosen by the layout in use, with a treatment of its
 * own for reason 76.
 */
#include "boleto/banks/bradesco/bradesco.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {

std::string TBancoBradesco::DescricaoMotivoRejeicao(TEspecieOcorrencia tipo, int motivo) const {
    const bool cnab240 = Layout() == c240;
    const TMotivo soDesteBanco[] = {{"76", cnab240 ? DaListaComum : std::string_view()}};
    const std::string comum =
        DescricaoMotivoComum(tipo, motivo, cnab240 ? TListaDeMotivos::Cnab240 : TListaDeMotivos::Cnab400);
    // The bank's own row applies to a confirmed entry alone; in other occurrences 76 keeps its
    // shared text.
    return tipo == toRetornoRegistroConfirmado ? DescreveMotivo(soDesteBanco, motivo, comum) : comum;
}

}  // namespace torvic::boleto
