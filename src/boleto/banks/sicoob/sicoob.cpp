/*
 * Supplies what is particular to Sicoob: field sizes, the barcode's free field, the printed
 * numbers, the check digit and the codes for species and interest. The check digit is the shared
 * piece, used in the barcode and on the printed boleto. Fields of the wrong kind stop the work
 * with TErro.
 */
#include "boleto/banks/sicoob/sicoob.h"

#include <algorithm>

namespace torvic::boleto {

TBancoSicoob::TBancoSicoob(const TMotorBoleto& motor) : TLeiauteBanco(motor, 756, 0, "SICOOB") {
    TamanhoMaximoNossoNum = 7;
    TamanhoConta = 12;
    TamanhoCarteira = 1;
    // Covers the three codes CodigoMoraJuros can derive by itself: "0", "1" and "2".
    CodigosMoraPermitidos = "012";
    LayoutVersaoArquivo = 81;
    LayoutVersaoLote = 40;
    DefineCodigos();
}

std::string TBancoSicoob::CampoLivreCodigoBarras(const TTitulo& titulo) const {
    if (titulo.Carteira != "1" && titulo.Carteira != "3") throw TErro("Carteira Inválida.\r\nUtilize \"1\" ou \"3\".");
    // The parts add up to the free field's 25 positions: 1 + 4 + 2 + 7 + 7 + 1 + 3. A title
    // without an instalment counts as the first, "001".
    return Junta(titulo.Carteira, DigitosDeLargura(Cedente().Agencia, 4, "agência"),
                 NumeroDeLargura(Cedente().Modalidade, 2, "modalidade"),
                 NumeroDeLargura(Cedente().CodigoCedente, 7, "código do cedente"),
                 NumeroDeLargura(titulo.NossoNumero, 7, "nosso número"), CalculoDigitoNossoNumero(titulo),
                 NumeroDeLargura(std::max(titulo.Parcela, 1), 3, "parcela"));
}

std::string TBancoSicoob::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    return Junta(titulo.NossoNumero, "-", CalculoDigitoNossoNumero(titulo));
}

std::string TBancoSicoob::CampoAgenciaCodigoCedente(const TTitulo&) const {
    const std::string& codigo = Cedente().CodigoCedente;
    // The last character of the payee's code is its check digit: 1234567 prints as 123456-7.
    return Junta(Cedente().Agencia, "/", Primeiros(codigo, codigo.size() - 1), "-", Ultimos(codigo, 1));
}

std::string TBancoSicoob::CalculoDigitoNossoNumero(const TTitulo& titulo) const {
    // The widths fix which weight falls on each digit, so the zeros on the left matter even though
    // they add nothing to the sum.
    const std::string texto = Junta(NumeroDeLargura(Cedente().Agencia, 4, "agência"),
                                    NumeroDeLargura(Cedente().CodigoCedente, 10, "código do cedente"),
                                    NumeroDeLargura(titulo.NossoNumero, 7, "nosso número"));
    // Needed before the sum, where subtracting '0' gives a digit's value only for digits.
    if (!TodoDigitos(texto)) throw TErro("Campos agência e código do cedente devem conter somente números");
    constexpr int pesos[] = {3, 1, 9, 7};
    int soma = 0;
    for (std::size_t i = 0; i < texto.size(); ++i) soma += (texto[i] - '0') * pesos[i % 4];
    // Agency 0001, code 0000000002 and number 0000003 give 1×7 + 2×1 + 3×3 = 18; the remainder by
    // 11 is 7 and the digit 4. Remainders 0 and 1 would give 11 and 10, which do not fit one
    // position, so they become 0.
    return std::to_string(soma % 11 < 2 ? 0 : 11 - soma % 11);
}

std::string TBancoSicoob::CodigoEspecieDocumento(const TTitulo& titulo) const {
    const std::string& especie = titulo.EspecieDoc;
    // The third argument is for species without a match: CNAB 240 sends "32" or "99", whereas CNAB
    // 400 below sends the species as typed.
    if (Layout() == c240) return Traduz(especie, Especies240, especie == "BDP" ? "32" : "99");
    return Traduz(Aparado(especie), "DM=01 NP=02 NS=03 CS=04 ND=11 DS=12", especie);
}

std::string TBancoSicoob::CodigoMoraJuros(const TTitulo& titulo) const {
    // The order sets the priority: no interest beats a code written on the title, which beats the
    // one derived from the type. Segment P of CNAB 240 relies on "0" to write a zero amount.
    if (!titulo.TemJuros()) return "0";
    if (!titulo.Textos->CodigoMoraJuros.empty()) return titulo.Textos->CodigoMoraJuros;
    return CodigoDe(titulo.TipoMoraJuros, {{tmjValorDia, "1"}, {tmjTaxaMensal, "2"}}, "0");
}

}  // namespace torvic::boleto
