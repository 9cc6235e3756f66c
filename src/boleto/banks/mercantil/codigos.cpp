/*
 * Gives Mercantil the shared remittance instructions and a single return code, 6 for a settled
 * title.
 */
#include "boleto/banks/mercantil/mercantil.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {
namespace {

constexpr TCodigoRetorno Retornos[] = {{6, toRetornoLiquidado}};

}  // namespace

void TBancoMercantil::DefineCodigos() {
    codigosRemessa_ = InstrucoesComuns;
    codigosRetorno_.Comuns = Retornos;
}

}  // namespace torvic::boleto
