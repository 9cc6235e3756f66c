/*
 * Builds the Mercantil barcode field, printed number and check digit, all from the 14 digits of
 * NumeroSemDigito. An error raised there therefore stops all three, and the CNAB 400 detail as
 * well.
 */
#include "boleto/banks/mercantil/mercantil.h"

#include "boleto/motor_boleto.h"
#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {

TBancoMercantil::TBancoMercantil(const TMotorBoleto& motor) : TLeiauteBanco(motor, 389, 1, "Banco Mercantil") {
    TamanhoMaximoNossoNum = 6;
    TamanhoCarteira = 2;
    escreveCnab240_ = false;
    DefineCodigos();
}

// Joins 4 digits of agency, 2 of modality, 2 of carteira and 6 of number. A modality that is not 2
// characters long is replaced by 22, while a carteira of another length throws.
std::string TBancoMercantil::NumeroSemDigito(const TTitulo& titulo) {
    const TCedente& cedente = titulo.MotorBoleto->Cedente;
    if (titulo.Carteira.size() != 2) throw TErro("Campo carteira (" + titulo.Carteira + ") deve ter 2 posições");
    const std::string_view modalidade = Aparado(cedente.Modalidade);
    return Junta(DigitosDeLargura(cedente.Agencia, 4, "agência"), modalidade.size() == 2 ? modalidade : "22",
                 titulo.Carteira, NumeroDeLargura(titulo.NossoNumero, 6, "nosso número"));
}

std::string TBancoMercantil::CampoLivreCodigoBarras(const TTitulo& titulo) const {
    std::string codigo(Aparado(Cedente().CodigoCedente));
    if (codigo.size() > 9) codigo = NumeroDeLargura(codigo, 9, "código do cedente");
    // Zeros are added on the right, so 1234 becomes 123400000. The field then has 14 + 1 + 9 + 1 =
    // 25 positions.
    codigo.resize(9, '0');
    return Junta(NumeroSemDigito(titulo), CalculoDigitoNossoNumero(titulo), codigo, titulo.TemDesconto() ? "2" : "0");
}

std::string TBancoMercantil::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    // Skips the 4 digits of the agency, leaving modality, carteira and number before the digit.
    return NumeroSemDigito(titulo).substr(4) + CalculoDigitoNossoNumero(titulo);
}

std::string TBancoMercantil::CampoAgenciaCodigoCedente(const TTitulo&) const {
    return Junta(Cedente().Agencia, "-", Cedente().AgenciaDigito, "/", Cedente().CodigoCedente);
}

std::string TBancoMercantil::CalculoDigitoNossoNumero(const TTitulo& titulo) const {
    return DigitoModulo11(NumeroSemDigito(titulo));
}

}  // namespace torvic::boleto
