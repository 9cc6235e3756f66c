/*
 * Gives bank 399 its codes: the shared instructions for remittances, and for returns the shared
 * table plus a small one of its own.
 */
#include "boleto/banks/hsbc/hsbc.h"

#include "boleto/banks/comum/codigos.h"

namespace torvic::boleto {
namespace {

// clang-format off
constexpr auto Retornos = RetornosCom<3>({
    {31, toRetornoLiquidadoPorConta, "31-Liquidação normal em Cheque/Compensação/Banco Correspondente"},
    {38, toRetornoLiquidadoSemRegistro, "38-Liquidação de título não registrado - em dinheiro"},
});
// clang-format on

}  // namespace

void TBancoHSBC::DefineCodigos() {
    codigosRemessa_ = InstrucoesComuns;
    // CNAB 400 and CNAB 240 get the same table here.
    codigosRetorno_ = {RetornosComuns, Retornos, Retornos};
}

}  // namespace torvic::boleto
