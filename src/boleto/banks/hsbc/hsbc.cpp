/*
 * Builds and reads back the numbers of bank 399: the free field of the bar code, the printed
 * number and its check digits, and the number as a return gives it. Registered and unregistered
 * titles part at EhRegistrada, since their numbers differ in length, check digits and bar code. A
 * number from a return is stored through GuardaNumero, and NumeroEmitido cuts it back to the one
 * that was issued.
 */
#include "boleto/banks/hsbc/hsbc.h"

#include "boleto/cnab/retorno.h"
#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {
namespace {

/// The day of the year and the last digit of the year.
std::string DataJuliana(TData data) {
    if (data.Vazia()) return "0000";
    // 15 March 2024 is day 75 of its year, so 75 * 10 + 4 = 754 gives 0754.
    return ZerosAEsquerda((data - TData(data.Ano(), 1, 1) + 1) * 10 + data.Ano() % 10, 4);
}

}  // namespace

TBancoHSBC::TBancoHSBC(const TMotorBoleto& motor) : TLeiauteBanco(motor, 399, 9, "HSBC") {
    TamanhoMaximoNossoNum = 13;
    TamanhoConta = 5;
    TamanhoCarteira = 3;
    escreveCnab240_ = false;
    DefineCodigos();
}

bool TBancoHSBC::EhRegistrada(std::string_view carteira) {
    return EstaNaLista(Aparado(carteira), "CSB 1");
}

std::string TBancoHSBC::CampoLivreCodigoBarras(const TTitulo& titulo) const {
    if (EhRegistrada(titulo.Carteira)) {
        // The free field has 25 digits: 11 + 4 + 5 + 2 + 3 here, and 7 + 13 + 4 + 1 for an
        // unregistered title below.
        return Junta(CampoNossoNumeroImpresso(titulo), DigitosDeLargura(Cedente().Agencia, 4, "agência"),
                     DigitosDeLargura(Cedente().Conta, 5, "conta"),
                     DigitosDeLargura(Cedente().ContaDigito, 2, "dígito da conta"), "001");
    }
    if (!EstaNaLista(Aparado(titulo.Carteira), "CNR 2")) {
        throw TErro("Carteira Inválida.\r\nUtilize \"CSB\", \"CNR\", \"1\" ou \"2\"");
    }
    return Junta(NumeroDeLargura(Cedente().CodigoCedente, 7, "código do cedente"),
                 NumeroDeLargura(titulo.NossoNumero, 13, "nosso número"), DataJuliana(titulo.Vencimento), "2");
}

std::string TBancoHSBC::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    const std::string& numero = titulo.NossoNumero;
    if (!EhRegistrada(titulo.Carteira)) return Junta(numero, "-", CalculoDigitoNossoNumero(titulo));
    // A number of up to five digits goes behind the agreement: 678 under agreement 12345 gives
    // 1234500678. A longer one gets no prefix, and its last ten digits are used.
    const std::string base = numero.size() > 5
                                 ? ZerosAEsquerda(Ultimos(numero, 10), 10)
                                 : NumeroDeLargura(Cedente().Convenio, 5, "convênio") + ZerosAEsquerda(numero, 5);
    return base + DigitoModulo11(base, 2, 7);
}

std::string TBancoHSBC::CampoAgenciaCodigoCedente(const TTitulo& titulo) const {
    return EhRegistrada(titulo.Carteira) ? Junta(Cedente().Agencia, "-", Cedente().CodigoCedente)
                                         : Cedente().CodigoCedente;
}

int TBancoHSBC::CalculoTamanhoNossoNumero(std::string_view carteira, std::string_view) const {
    // The length is 5 or 13 depending on the carteira, so there is no answer without one.
    if (Aparado(carteira).empty())
        throw TErro("Banco HSBC requer que a carteira seja informada antes do Nosso Número.");
    return EhRegistrada(carteira) ? 5 : TamanhoMaximoNossoNum;
}

std::string TBancoHSBC::CalculoDigitoNossoNumero(const TTitulo& titulo) const {
    if (!TodoDigitos(Aparado(Cedente().CodigoCedente))) throw TErro("Campo código do cedente deve ser um número");
    const std::string numero = NumeroDeLargura(titulo.NossoNumero, 13, "nosso número");
    const std::string primeiros = DigitoModulo11(numero) + "4";
    // The number with its first two check digits has fifteen digits and needs 64 bits. The due
    // date is part of the sum, so moving it can change the last check digit.
    const std::int64_t soma = ComoInteiro(numero + primeiros) +
                              ComoInteiro(NumeroDeLargura(Cedente().CodigoCedente, 7, "código do cedente")) +
                              ComoInteiro(FormataData(titulo.Vencimento, ddmmaa));
    return primeiros + DigitoModulo11(std::to_string(soma));
}

void TBancoHSBC::GuardaNumero(TTitulo& titulo, std::string_view numero) {
    const std::string_view digitos = cnab::DigitosLegiveis(Aparado(numero), "Nosso número");
    // Empty text passes and leaves the title without a number.
    if (!digitos.empty() && digitos.size() != 11 && digitos.size() != 13) {
        throw TErro(Junta("Nosso número incompleto: ", digitos));
    }
    // The weights 2 to 7 must stay the same as in CampoNossoNumeroImpresso, which makes this
    // digit.
    if (digitos.size() == 11)
        cnab::ExigeDigito(Ultimos(digitos, 1), DigitoModulo11(Primeiros(digitos, 10), 2, 7), digitos);
    titulo.NossoNumero = digitos;
}

std::string_view TBancoHSBC::NumeroEmitido(const TTitulo& titulo) const {
    // A registered number comes back in eleven digits, between the agreement's five and a check digit. CNAB 240 may
    // zero-fill them to thirteen, which is also the length of a plain unregistered number.
    const std::string_view numero = titulo.NossoNumero;
    const bool preenchido = Layout() == c240 && EhRegistrada(titulo.Carteira) && numero.starts_with("00") &&
                            SemZerosAEsquerda(numero).size() > 6;
    // The last six digits of 12345006789 are 006789, and the first five of those, 00678, are the
    // issued number. Under CNAB 240 a registered 0012345006789 gives the same, while 0000000001234
    // stays whole because it has only zeros before its last six digits.
    return numero.size() == 11 || preenchido ? Primeiros(Ultimos(numero, 6), 5) : numero;
}

std::string TBancoHSBC::CodigoEspecieDocumento(const TTitulo& titulo) const {
    return Traduz(Aparado(titulo.EspecieDoc), "DP=01 NP=02 NS=03 RC=05 SD=08 CE=09 DS=10 PD=98", titulo.EspecieDoc);
}

}  // namespace torvic::boleto
