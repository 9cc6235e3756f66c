#include "boleto/banks/regras.h"

#include "boleto/motor_boleto.h"

namespace torvic::boleto {
namespace {

constexpr TInstrucaoDeProtesto Protesto240[] = {{"0-7"}};

void PoeDiasNaTerceiraInstrucao(TTitulo& titulo) {
    if (titulo.DiasDeProtesto > 0) titulo.Textos->Instrucao3 = std::to_string(titulo.DiasDeProtesto);
}

}  // namespace

constinit const TRegrasDoBanco RegrasSafra{
    .ExigeNoCnab240 = "codigocedente",
    .AgenciaSemDigito = true,
    .AjustaTitulo = PoeDiasNaTerceiraInstrucao,
    .Cnab400 = {.MultaPorInstrucao = {.Qual = 1, .Codigo = "16", .Aceitos = "16", .ServeNaSegunda = true}},
    .Cnab240 = {.Protesto = Protesto240,
                .SoInstrucaoDeUmDigito = true,
                .InstrucaoDeBaixa = "1",
                .InstrucaoSemBaixa = "2"},
    .EmbrulhaNumeros = true,
    .ContaServeDeCodigo = true,
};

}  // namespace torvic::boleto
