/*
 * Derives the title's number for Banco do Brasil and all that depends on it: check digit, printed
 * forms and the free field of the barcode. The length of the convênio and the carteira choose
 * among the shapes. CalculoTamanhoNossoNumero decides how many digits the payee may give, and
 * FormataNossoNumero joins them to the convênio. The other methods start from that result, so a
 * change of shape there reaches the slip and the remessa together.
 */
#include "boleto/banks/brasil/brasil.h"

#include <algorithm>

#include "boleto/cnab/retorno.h"
#include "boleto/motor_boleto.h"
#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {
namespace {

/// A six-digit convênio may number its titles freely, with 17 digits of its own.
bool NumeroLivre(const TTitulo& titulo) {
    // With six digits the length is 17 only for carteira 16 or 18 and a number longer than ten
    // digits. A shorter number in the same carteira keeps the usual shape.
    return TBancoBrasil::ConvenioDe(titulo).size() == 6 &&
           titulo.MotorBoleto->Banco->CalculoTamanhoNossoNumero(titulo.Carteira, titulo.NossoNumero) == 17;
}

std::string DigitoDe(std::string_view numero) {
    const int resto = RestoModulo11(numero, 9, 2);
    // The remainder is itself the digit, without subtraction from 11; 10 does not fit one column
    // and becomes X.
    return resto == 10 ? "X" : std::to_string(resto);
}

}  // namespace

TBancoBrasil::TBancoBrasil(const TMotorBoleto& motor) : TLeiauteBanco(motor, 1, 9, "Banco do Brasil") {
    // No single length holds for this bank; CalculoTamanhoNossoNumero gives it for each title.
    TamanhoMaximoNossoNum = 0;
    TamanhoConta = 12;
    TamanhoCarteira = 2;
    CodigosMoraPermitidos = "123";
    DefineCodigos();
}

std::string_view TBancoBrasil::ConvenioDe(const TTitulo& titulo) {
    return Aparado(titulo.MotorBoleto->Cedente.Convenio);
}

int TBancoBrasil::CalculoTamanhoNossoNumero(std::string_view carteira, std::string_view nossoNumero) const {
    if (Cedente().Convenio.empty()) throw TErro("Banco do Brasil requer que o Convênio do Cedente seja informado.");
    if (carteira.empty()) throw TErro("Banco do Brasil requer que a carteira seja informada antes do Nosso Número.");
    const std::size_t convenio = Aparado(Cedente().Convenio).size();
    carteira = Aparado(carteira);
    const bool admite17 = (convenio == 6 && (carteira == "16" || carteira == "18")) ||
                          (convenio == 7 && (carteira == "17" || carteira == "18"));
    // Must come before the lengths below, which would otherwise answer first. With a convênio of
    // seven and carteira 17, a number of 17 digits gives 17 and one of ten or fewer gives 10.
    if (admite17 && Aparado(nossoNumero).size() > 10) return 17;
    if (convenio <= 4) return 7;
    if (convenio == 5) return 5;
    if (convenio == 6) return EstaNaLista(carteira, "12 15 17 18") ? 5 : 11;
    return 10;
}

std::string TBancoBrasil::FormataNossoNumero(const TTitulo& titulo) {
    const std::string_view convenio = ConvenioDe(titulo);
    const std::string& numero = titulo.NossoNumero;
    titulo.MotorBoleto->Banco->CalculoTamanhoNossoNumero(titulo.Carteira, numero);  // refuses without either
    if (numero.empty()) throw TErro("Campo nosso número não informado");
    if (NumeroLivre(titulo)) return NumeroDeLargura(numero, 17, "nosso número");
    // Eleven digits in all: convênio 123 and number 45 give 0123 + 0000045. The next line reaches
    // eleven as 6 + 5.
    if (convenio.size() <= 4) return ZerosAEsquerda(convenio, 4) + NumeroDeLargura(numero, 7, "nosso número");
    if (convenio.size() <= 6) return ZerosAEsquerda(convenio, 6) + NumeroDeLargura(numero, 5, "nosso número");
    if (convenio.size() > 7) return numero;
    // Seventeen digits may already begin with the convênio. Any other seven could only be lost.
    const bool completo = numero.size() == 17 && numero.starts_with(convenio);
    // Convênio 1234567 with number 89 gives 12345670000000089. A number that is already complete
    // loses its first seven digits here and gets the same ones back.
    return Junta(convenio, NumeroDeLargura(completo ? Ultimos(numero, 10) : numero, 10, "nosso número"));
}

bool TBancoBrasil::NumeroLongo(const TTitulo& titulo) {
    return ConvenioDe(titulo).size() == 7 || NumeroLivre(titulo);
}

std::string TBancoBrasil::CalculoDigitoNossoNumero(const TTitulo& titulo) const {
    // The digit covers the convênio too, not just the payee's part of the number.
    return DigitoDe(FormataNossoNumero(titulo));
}

void TBancoBrasil::ConfereNumeroCurto(TTitulo&, std::string_view numeroComDigito) {
    const std::string_view numero = Primeiros(numeroComDigito, 11);
    cnab::ExigeDigito(Trecho(numeroComDigito, 12, 1), DigitoDe(numero), numero);
}

std::string_view TBancoBrasil::NumeroEmitido(const TTitulo& titulo) const {
    // A CNAB 400 return gives some carteiras' numbers with the convênio in front.
    const std::string& numero = titulo.NossoNumero;
    // Convênio 123456 turns 12345600078 into 00078. The result is a view into the title's own
    // string, so it must not outlive or survive a change of that number.
    return numero.size() == 11 && numero.starts_with(ConvenioDe(titulo)) ? Ultimos(numero, 5) : numero;
}

std::string TBancoBrasil::CampoLivreCodigoBarras(const TTitulo& titulo) const {
    const std::string numero = FormataNossoNumero(titulo);
    const std::string_view convenio = ConvenioDe(titulo);
    if (convenio.size() > 7) throw TErro(Junta("Campo convênio (", convenio, ") não cabe em 7 posições"));
    // Each of the three forms fills the 25 digits of the free field: 6 + 17 + 2 here, 6 + 17 + 2
    // for a convênio of seven, and 11 + 4 + 8 + 2 for the rest. The free number must be tested
    // first, since its 17 digits would overflow the last form.
    if (NumeroLivre(titulo)) return Junta(convenio, numero, "21");
    if (convenio.size() == 7) return Junta("000000", numero, CarteiraDeLargura(titulo, 2));
    return Junta(numero, DigitosDeLargura(Cedente().Agencia, 4, "agência"),
                 DigitosDeLargura(Cedente().Conta, 8, "conta"), CarteiraDeLargura(titulo, 2));
}

std::string TBancoBrasil::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    const std::string numero = FormataNossoNumero(titulo);
    return NumeroLongo(titulo) ? numero : numero + "-" + CalculoDigitoNossoNumero(titulo);
}

std::string TBancoBrasil::CampoAgenciaCodigoCedente(const TTitulo&) const {
    const TCedente& c = Cedente();
    // Going through an integer drops the account's leading zeros: 00012345 is printed as 12345.
    return Junta(c.Agencia, "-", c.AgenciaDigito, "/", std::to_string(ComoInteiro(c.Conta)), "-", c.ContaDigito);
}

std::string TBancoBrasil::CampoCarteiraImpresso(const TTitulo& titulo) const {
    return Cedente().Modalidade.empty() ? titulo.Carteira : titulo.Carteira + "/" + Cedente().Modalidade;
}

std::string TBancoBrasil::PrazoDePagamento(const TTitulo& titulo) {
    // The later of the two dates sets the limit. Thirty days give 030, and a limit on or before
    // the due date gives blanks.
    const int dias = titulo.DiasAte(std::max(titulo.DataLimitePagamento, titulo.DataBaixa));
    return dias > 0 ? NumeroDeLargura(dias, 3, "prazo de pagamento") : "   ";
}

}  // namespace torvic::boleto
