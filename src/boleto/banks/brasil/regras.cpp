#include "boleto/banks/regras.h"

#include "boleto/banks/brasil/brasil.h"
#include "boleto/motor_boleto.h"

namespace torvic::boleto {
namespace {

/// Some terms are an instruction of their own, and the shortest three have no other.
constexpr TInstrucaoDeProtesto Protesto[] = {
    {"3", "3"},     {"4", "4"},     {"5", "5"},     {"6 10", "10"}, {"6 15", "15"}, {"6 20", "20"},
    {"6 25", "25"}, {"6 30", "30"}, {"6 35", "35"}, {"6 40", "40"}, {"6 45", "45"}, {"6"},
};

void AjustaConta(TContaNoMotor& conta) {
    if (conta.Motor.LayoutRemessa == c240 || !EstaNaLista(conta.Carteira, "11 31 51")) return;
    conta.Recusa("carteira",
                 "traz uma carteira em que, no CNAB 400, o banco numera os títulos, e o retorno não os acharia; "
                 "com o CNAB 240 ela funciona");
}

/// With a convênio of 7 digits the bank keeps the last 10, and would return another title's number.
void ExigeNumeroQueVolta(TTitulo& titulo) {
    if (TBancoBrasil::ConvenioDe(titulo).size() != 7 || SemZerosAEsquerda(titulo.NossoNumero).size() <= 10) return;
    throw TErro("Tamanho Máximo do Nosso Número é: 10");
}

}  // namespace

constinit const TRegrasDoBanco RegrasBrasil{
    .Exige = {"convenio"},
    .ExigeNaRemessa = "modalidadecobrancacedente",
    .AjustaConta = AjustaConta,
    .AjustaTitulo = ExigeNumeroQueVolta,
    .ImprimeModalidade = true,
    .Cnab400 = {.Protesto = Protesto, .NegativaNaSegunda = "88", .InformaCarteira = true},
    .InformaCodigo = false,
    .LeComConvenio = true,
};

}  // namespace torvic::boleto
