/*
 * Gives the rules by which Banrisul's accounts and titles are checked and completed: the fields it
 * requires, how the payee's code is filled out, and how CNAB 240 carries the fine.
 */
#include "boleto/banks/regras.h"

#include "boleto/motor_boleto.h"

namespace torvic::boleto {
namespace {

constexpr TInstrucaoDeProtesto Protesto[] = {{"9"}};

void CompletaCodigo(TContaNoMotor& conta) {
    std::string& codigo = conta.Cedente.CodigoCedente;
    codigo = ZerosAEsquerda(codigo, 7);
    // Code 12345 with digit 6 becomes 0012345 and then 00123456. A code that already has eight
    // digits gets no second check digit.
    if (codigo.size() == 7) codigo += conta.DigitoCodigoCedente;
}

/// The record of CNAB 240 would cut at the centavo what the slip rounds.
void PoeMultaEmReais(TTitulo& titulo) {
    if (titulo.MotorBoleto->LayoutRemessa != c240) return;
    // The amount must be taken before the flags below change, because from then on PercentualMulta
    // holds reais and no longer a rate. A fine of 0.6666 is stored as 0.67.
    titulo.PercentualMulta = titulo.MultaEmReais().Arredondada();
    titulo.MultaEmValor = true;
    titulo.TipoMulta = tmuValorFixo;
    titulo.DataMulta = titulo.InicioDaMulta();
}

}  // namespace

constinit const TRegrasDoBanco RegrasBanrisul{
    .Exige = {"codigocedente"},
    .ExigeNoCnab240 = "convenio",
    .AjustaConta = CompletaCodigo,
    .AjustaTitulo = PoeMultaEmReais,
    .Cnab400 = {.CasasDaMulta = 1,
                .MultaPorInstrucao = {.Qual = 2, .Codigo = "18", .Aceitos = "18"},
                .Protesto = Protesto,
                .ContaEhCodigo = true},
    .EmbrulhaNumeros = true,
};

}  // namespace torvic::boleto
