#include "boleto/banks/regras.h"

#include "boleto/motor_boleto.h"

namespace torvic::boleto {
namespace {

constexpr TInstrucaoDeProtesto Protesto[] = {{"0 5 6"}};

/// One number, the firm's code at the bank, which each layout calls by another name.
void AjustaConta(TContaNoMotor& conta) {
    std::string &codigo = conta.Cedente.CodigoCedente, &convenio = conta.Cedente.Convenio;
    if (codigo.empty()) codigo = convenio;
    if (convenio.empty()) convenio = codigo;
    if (conta.ComRemessa && convenio.empty()) conta.Recusa("codigocedente");
}

/// Its CNAB 400 knows a receipt only by three letters, more than the account's column holds, and would go out with the
/// usual two in place of a number.
void CompletaRecibo(TTitulo& titulo) {
    if (titulo.MotorBoleto->LayoutRemessa == c400 && titulo.EspecieDoc == "RC") titulo.EspecieDoc = "REC";
}

}  // namespace

constinit const TRegrasDoBanco RegrasBradesco{
    .AjustaConta = AjustaConta,
    .AjustaTitulo = CompletaRecibo,
    .ImprimeCip = true,
    .Cnab400 = {.Protesto = Protesto, .InstrucaoDeBaixa = "18", .InformaCarteira = true},
    .Cnab240 = {.InformaCarteira = true},
};

}  // namespace torvic::boleto
