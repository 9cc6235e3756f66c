#include "boleto/banks/regras.h"

#include "boleto/motor_boleto.h"

namespace torvic::boleto {
namespace {

void AjustaConta(TContaNoMotor& conta) {
    TCedente& cedente = conta.Cedente;
    if (cedente.AgenciaDigito.empty()) conta.Recusa("agencia", "deve trazer o posto depois do traço, como 0100-68");
    // The barcode takes its first character, and the remittance its value.
    cedente.Modalidade = std::string(SemZerosAEsquerda(cedente.Modalidade));
}

/// The bank knows these two only by three letters, more than the account's column holds, and would take them for
/// "others".
void CompletaEspecie(TTitulo& titulo) {
    if (titulo.EspecieDoc == "DM" || titulo.EspecieDoc == "DS") titulo.EspecieDoc += 'I';
}

}  // namespace

constinit const TRegrasDoBanco RegrasSicredi{
    .Exige = {"codigocedente"},
    .AjustaConta = AjustaConta,
    .AjustaTitulo = CompletaEspecie,
    .DigitosPorAno = 5,
    .Cnab400 = {.MenorPrazoDeProtesto = 3},
    .NumeroPorDocumento = true,
};

}  // namespace torvic::boleto
