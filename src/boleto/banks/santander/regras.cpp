/*
 * Adapts the payee's data to Santander before use and declares the bank's options for the common
 * code. AjustaConta derives the transmission code, the modality and the title's characteristic
 * from what the account holds, and reports missing fields through Recusa.
 */
#include "boleto/banks/regras.h"

#include "boleto/motor_boleto.h"

namespace torvic::boleto {
namespace {

constexpr TInstrucaoDeProtesto Protesto240[] = {{"1-8"}};

void AjustaConta(TContaNoMotor& conta) {
    TCedente& cedente = conta.Cedente;
    // The account has no column for the transmission code, and this bank has no other use for the agreement's.
    cedente.CodigoTransmissao = cedente.Convenio;
    if (conta.ComRemessa && cedente.Convenio.empty()) {
        conta.Recusa("convenio", "não foi preenchido (no Santander, digite nele o código de transmissão)");
    }
    const std::string carteira(SemZerosAEsquerda(conta.Carteira));
    // Leading zeros are dropped first, so "005" is looked up as "5" and gives "101".
    const std::string modalidade = Traduz(carteira, "4=102 5=101 6=201 101=101 102=102 201=201");
    // A modality already set on the payee wins over the one derived from the carteira.
    if (cedente.Modalidade.empty()) cedente.Modalidade = modalidade;
    if (cedente.Modalidade.empty()) conta.Recusa("modalidadecobrancacedente");

    const int caracteristica = conta.Caracteristica;
    // The test uses the derived modality, not the payee's: carteira 5 with characteristic 0 gives
    // "101" and so tcSimplesRapComReg. A characteristic of 5 gives the same whatever the carteira.
    if (caracteristica == 5 || (caracteristica == 0 && modalidade == "101")) cedente.CaracTitulo = tcSimplesRapComReg;
    if (caracteristica == 0 && modalidade == "201") cedente.CaracTitulo = tcCaucionadaRapComReg;
}

}  // namespace

constinit const TRegrasDoBanco RegrasSantander{
    .Exige = {"codigocedente", "carteira"},
    .AjustaConta = AjustaConta,
    .Cnab240 = {.Protesto = Protesto240,
                .SoInstrucaoDeUmDigito = true,
                .InstrucaoDeBaixa = "1",
                .InstrucaoSemBaixa = "2"},
    .EmbrulhaNumeros = true,
};

}  // namespace torvic::boleto
