#include "boleto/banks/regras.h"

#include "boleto/motor_boleto.h"

namespace torvic::boleto {
namespace {

void AjustaConta(TContaNoMotor& conta) {
    std::string& modalidade = conta.Cedente.Modalidade;
    if (!EstaNaLista(modalidade, "1 2")) conta.Recusa("modalidadecobrancacedente", "deve ser 1 ou 2");
    modalidade = std::string(SemZerosAEsquerda(modalidade));
    if (conta.Carteira.empty()) conta.Carteira = modalidade;
}

}  // namespace

constinit const TRegrasDoBanco RegrasBrb{
    .AgenciaSemDigito = true,
    .AjustaConta = AjustaConta,
    .Cnab400 = {.LarguraDoEndereco = 35, .SoDoisEncargos = true, .NumeroProvaConta = true},
    .NumeroPorDocumento = true,
};

}  // namespace torvic::boleto
