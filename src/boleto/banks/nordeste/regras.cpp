#include "boleto/banks/regras.h"

#include "boleto/motor_boleto.h"

namespace torvic::boleto {
namespace {

/// The barcode has the carteira's operation and the remittance the characteristic, and both must say the same.
void AjustaConta(TContaNoMotor& conta) {
    if (conta.Caracteristica != 0) return;
    if (EstaNaLista(conta.Carteira, "2 5 41")) conta.Cedente.CaracTitulo = tcVinculada;
    if (EstaNaLista(conta.Carteira, "I 51")) conta.Cedente.CaracTitulo = tcDiretaEspecial;
    if (conta.ComRemessa && EstaNaLista(conta.Carteira, "6 31")) {
        conta.Recusa("modalidadecobrancaoutros", "não foi preenchido (nesta carteira, pergunte-o ao banco)");
    }
}

}  // namespace

constinit const TRegrasDoBanco RegrasNordeste{
    .AgenciaSemDigito = true,
    .AjustaConta = AjustaConta,
    // Its 99 days are no protest.
    .Cnab400 = {.CasasDaMulta = 0, .MaiorPrazoDeProtesto = 98},
};

}  // namespace torvic::boleto
