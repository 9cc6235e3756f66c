/*
 * Holds the bank's rule set, a constant table with a hook that adjusts the wallet and the layout
 * versions on the engine.
 */
#include "boleto/banks/regras.h"

#include "boleto/motor_boleto.h"

namespace torvic::boleto {
namespace {

/// A payee's code of seven digits has layout versions of its own.
void AjustaConta(TContaNoMotor& conta) {
    // Done before the early return, so that a short payee code gets its wallet translated too.
    if (EstaNaLista(conta.Carteira, "1 14")) conta.Carteira = "RG";
    // Leading zeros do not count: "0123456" has six digits and leaves the versions untouched.
    if (SemZerosAEsquerda(conta.Cedente.CodigoCedente).size() < 7) return;
    const bool cnab240 = conta.Motor.LayoutRemessa == c240;
    conta.Motor.Banco->LayoutVersaoArquivo = cnab240 ? 107 : 7;
    if (cnab240) conta.Motor.Banco->LayoutVersaoLote = 67;
}

}  // namespace

// Wallets 1, 01 and RG all come back as 14, and 2, 02 and SR as 24.
constinit const TRegrasDoBanco RegrasCaixa{
    .Exige = {"codigocedente"},
    .AjustaConta = AjustaConta,
    .JurosComData400 = true,
    .Cnab400 = {.ContaEhCodigo = true, .InformaCarteira = true},
    .Cnab240 = {.ContaEhCodigo = true, .InformaCarteira = true},
    .CarteirasNoRetorno = "RG=14 1=14 01=14 SR=24 2=24 02=24",
};

}  // namespace torvic::boleto
