#include "boleto/banks/regras.h"

#include "boleto/banks/hsbc/hsbc.h"

namespace torvic::boleto {
namespace {

void AjustaConta(TContaNoMotor& conta) {
    TCedente& cedente = conta.Cedente;
    const bool registrada = TBancoHSBC::EhRegistrada(conta.Carteira);
    if ((registrada ? cedente.Convenio : cedente.CodigoCedente).empty()) {
        conta.Recusa(registrada ? "convenio" : "codigocedente");
    }
    // The slip prints the code, which for a registered account is the account itself.
    if (cedente.CodigoCedente.empty()) cedente.CodigoCedente = cedente.Conta + cedente.ContaDigito;
}

void AjustaTitulo(TTitulo& titulo) {
    // The record dates the fine by the interest, even where there is none.
    if (!titulo.TemJuros()) titulo.DataMoraJuros = titulo.DataMulta;
    // The usual trade bill has another abbreviation here, and would go out as letters.
    if (titulo.EspecieDoc == "DM") titulo.EspecieDoc = "DP";
}

}  // namespace

constinit const TRegrasDoBanco RegrasHsbc{
    .Exige = {"carteira"},
    .AgenciaSemDigito = true,
    .AjustaConta = AjustaConta,
    .AjustaTitulo = AjustaTitulo,
    .Cnab400 = {.LarguraDoEndereco = 38,
                .MultaPorInstrucao = {.Qual = 1, .Codigo = "24", .Aceitos = "15 16 22 24 73 74"}},
    .EmbrulhaNumeros = true,
    .InformaConvenio = false,
    .InformaCodigo = false,
};

}  // namespace torvic::boleto
