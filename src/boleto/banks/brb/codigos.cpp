#include "boleto/banks/brb/brb.h"

namespace torvic::boleto {
namespace {

constexpr TCodigoRetorno Retornos[] = {
    {0, toRetornoBaixadoPorDevolucao}, {2, toRetornoRegistroConfirmado}, {5, toRetornoLiquidadoSemRegistro},
    {6, toRetornoLiquidado},           {9, toRetornoLiquidado},
};

}  // namespace

void TBancoBRB::DefineCodigos() {
    codigosRetorno_ = {.Comuns = Retornos, .CodigoPadrao = "", .Repetem = "09"};
}

}  // namespace torvic::boleto
