// TLeiauteBanco: the slip and the checks of the payee.

#include "boleto/leiaute_banco.h"

#include <algorithm>

#include "boleto/motor_boleto.h"
#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {
namespace {

void ExigeInformado(const std::string& campo, const char* mensagem) {
    if (campo.empty()) throw TErro(mensagem);
}

}  // namespace

// Only a reference to the engine is kept, so the engine must outlive this object. `Cedente()` and
// `Layout()` read through it at each call, so a change of payee or layout in the engine takes
// effect at the next call without building the bank again.
TLeiauteBanco::TLeiauteBanco(const TMotorBoleto& motor, int numero, int digito, std::string nome)
    : Numero(numero), Digito(digito), Nome(std::move(nome)), motor_(motor) {}

const TCedente& TLeiauteBanco::Cedente() const {
    return motor_.Cedente;
}
TLayoutRemessa TLeiauteBanco::Layout() const {
    return motor_.LayoutRemessa;
}

std::string TLeiauteBanco::DigitoContaFormatado() const {
    // Trimming comes first, so a leading space isn't taken for the digit. A longer text is cut to
    // its first character, and a blank one is padded to "0".
    return ZerosAEsquerda(Primeiros(Aparado(Cedente().ContaDigito), 1), 1);
}

const std::string& TLeiauteBanco::CarteiraDeLargura(const TTitulo& titulo, std::size_t largura) {
    // The result refers to the title's own string, so it must not be kept longer than the title.
    // Both width and digits are checked, because a carteira of another length would shift whatever
    // follows it in the barcode.
    if (titulo.Carteira.size() == largura && TodoDigitos(titulo.Carteira)) return titulo.Carteira;
    throw TErro(Junta("Campo carteira (", titulo.Carteira, ") deve ter ", std::to_string(largura), " dígitos"));
}

std::string TLeiauteBanco::CalculoFatorVencimento(TData vencimento) {
    // The factor was 1000 on this day, and starts again from 1000 after every 9999.
    static const TData origem(2000, 7, 3);
    // The cycle has 9000 values: 0 days after the origin gives 1000, 8999 days gives 9999, and
    // 9000 days gives 1000 again. Before the origin the remainder is negative, so one day earlier
    // gives 0999, and `max` stops the result from going below 0000. A title without a due date
    // also gets 0000.
    return ZerosAEsquerda(vencimento.Vazia() ? 0 : std::max(0, (vencimento - origem) % 9000 + 1000), 4);
}

std::string TLeiauteBanco::CalculoDigitoCodigoBarras(std::string_view codigo) {
    const std::string digito = DigitoModulo11(codigo);
    // This position of the barcode doesn't use 0 as a check digit, so 1 takes its place.
    return digito == "0" ? "1" : digito;
}

std::string TLeiauteBanco::MontaCodigoBarras(const TTitulo& titulo) const try {
    // With no bank chosen (`Numero` 0) this check is skipped, so that the default
    // `CampoLivreCodigoBarras` reports the missing bank instead of a missing number.
    if (titulo.NossoNumero.empty() && Numero != 0) throw TErro("Campo nosso número não informado");
    const std::string livre = CampoLivreCodigoBarras(titulo);
    // The free field comes from the bank's override, so its size is checked here, before assembly.
    // The parts must add up to 43 digits: 3 for the bank, 1 for the currency, 4 for the factor, 10
    // for the value and 25 here.
    if (livre.size() != 25 || !TodoDigitos(livre)) {
        throw TErro("Campo livre do código de barras (" + livre +
                    ") deve ter 25 dígitos. Confira agência, conta, carteira, convênio e nosso número.");
    }
    std::string codigo = Junta(
        ZerosAEsquerda(Numero, 3), "9", CalculoFatorVencimento(titulo.Vencimento),
        NumeroDeLargura(titulo.ValorDocumento.Centavos(TArredondamento::Bancario), 10, "valor do documento"), livre);
    // The digit is computed over the 43 digits before it is inserted as the fifth, which makes 44.
    // `insert` returns a reference to the local string, and the move avoids copying it.
    return std::move(codigo.insert(4, CalculoDigitoCodigoBarras(codigo)));
} catch (const TErro& erro) {
    // The handler covers the whole body, so errors thrown by a bank's override also gain the
    // title's label.
    throw TErro(titulo.Rotulo() + ": " + erro.what());
}

std::string TLeiauteBanco::MontaLinhaDigitavel(std::string_view codigoBarras) {
    if (codigoBarras.size() != 44) throw TErro("Código de barras deve ter 44 dígitos");
    // Splits the digits after the fifth and appends their modulo 10 digit, which is computed
    // without the dot: "001912345" becomes "00191.2345", the digit and a space.
    const auto campo = [](std::string_view digitos) {
        return Junta(digitos.substr(0, 5), ".", digitos.substr(5), DigitoModulo10(digitos), " ");
    };
    // Positions count from 1. The free field (20 to 44) is spread over the first three groups, the
    // first of which starts with the bank and currency. The barcode's own check digit (5) follows
    // alone, then factor and value (6 to 19). With the three group digits that makes 47.
    return Junta(campo(Junta(Trecho(codigoBarras, 1, 3), "9", Trecho(codigoBarras, 20, 5))),
                 campo(Trecho(codigoBarras, 25, 10)), campo(Trecho(codigoBarras, 35, 10)), Trecho(codigoBarras, 5, 1),
                 " ", Trecho(codigoBarras, 6, 14));
}

std::string TLeiauteBanco::CampoLivreCodigoBarras(const TTitulo&) const {
    throw TErro("Banco não definido");
}
std::string TLeiauteBanco::TextoLocalPagamento() const {
    return "Pagar preferencialmente nas agencias do " + Nome;
}
std::string TLeiauteBanco::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    return titulo.NossoNumero;
}
std::string TLeiauteBanco::CampoCarteiraImpresso(const TTitulo& titulo) const {
    return titulo.Carteira;
}

std::string TLeiauteBanco::CampoAgenciaCodigoCedente(const TTitulo&) const {
    return Junta(Cedente().Agencia, "-", Cedente().AgenciaDigito, "/", Cedente().Conta, "-", Cedente().ContaDigito);
}

int TLeiauteBanco::CalculoTamanhoNossoNumero(std::string_view, std::string_view) const {
    return TamanhoMaximoNossoNum;
}

std::string TLeiauteBanco::CalculoDigitoNossoNumero(const TTitulo& titulo) const {
    return DigitoModulo11(titulo.Carteira + titulo.NossoNumero);
}

std::string TLeiauteBanco::DigitoEsperado(const TTitulo& lido) const {
    // Goes through the virtual calculation, so a bank that overrides `CalculoDigitoNossoNumero`
    // changes this result too. Override this one only where the digit that is read follows another
    // rule.
    return CalculoDigitoNossoNumero(lido);
}

TNossoNumeroRemessa TLeiauteBanco::NossoNumeroRemessa(const TTitulo& titulo) const {
    // When the bank issues the slip, the title's own number isn't sent: a length of 10 gives ten
    // zeros and the digit "0".
    if (Cedente().ResponEmissao == tbBancoEmite) {
        return {std::string(CalculoTamanhoNossoNumero(titulo.Carteira, titulo.NossoNumero), '0'), "0"};
    }
    // Without a number the digit is a plain "0", since the default calculation would otherwise run
    // over the carteira alone.
    return {titulo.NossoNumero, titulo.NossoNumero.empty() ? "0" : CalculoDigitoNossoNumero(titulo)};
}

std::string_view TLeiauteBanco::NumeroEmitido(const TTitulo& titulo) const {
    // The view points into the title's string, so it is valid only while that title lives
    // unchanged.
    return titulo.NossoNumero;
}

void TLeiauteBanco::VerificaNomeCedente() const {
    ExigeInformado(Cedente().Nome, "Nome do cedente não informado");
}
void TLeiauteBanco::VerificaConta() const {
    ExigeInformado(Cedente().Conta, "Conta não informada");
}
void TLeiauteBanco::VerificaDigitoConta() const {
    ExigeInformado(Cedente().ContaDigito, "Dígito da conta não informado");
}
void TLeiauteBanco::VerificaAgencia() const {
    ExigeInformado(Cedente().Agencia, "Agência não informada");
}
void TLeiauteBanco::VerificaDigitoAgencia() const {
    ExigeInformado(Cedente().AgenciaDigito, "Dígito da agência não informado");
}

}  // namespace torvic::boleto
