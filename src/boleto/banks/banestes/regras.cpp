/*
 * Sets this bank's rules: an account digit, and interest code "1" with interest or "3" without.
 */
#include "boleto/banks/regras.h"

#include "boleto/motor_boleto.h"

namespace torvic::boleto {
namespace {

void DizCodigoDosJuros(TTitulo& titulo) {
    titulo.SetCodigoMoraJuros(titulo.TemJuros() ? "1" : "3");
}

}  // namespace

constinit const TRegrasDoBanco RegrasBanestes{
    .DigitoNaConta = true,
    .AjustaTitulo = DizCodigoDosJuros,
};

}  // namespace torvic::boleto
