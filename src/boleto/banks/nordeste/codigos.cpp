/*
 * Sets the Nordeste code tables: shared ones for instructions and returns, plus code 51 as a
 * refused registration, used in two slots.
 */
#include "boleto/banks/nordeste/nordeste.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {
namespace {

constexpr TCodigoRetorno Retornos[] = {{51, toRetornoRegistroRecusado, "51-Entrada Rejeitada"}};

}  // namespace

void TBancoNordeste::DefineCodigos() {
    codigosRemessa_ = InstrucoesComuns;
    codigosRetorno_ = {RetornosComuns, Retornos, Retornos};
}

}  // namespace torvic::boleto
