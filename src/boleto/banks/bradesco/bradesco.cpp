/*
 * Builds what a Bradesco slip shows and encodes: the free field of the barcode, the printed number
 * and its check digit. The digit is computed in one place, for the print and for the remessa
 * alike.
 */
#include "boleto/banks/bradesco/bradesco.h"

#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {

TBancoBradesco::TBancoBradesco(const TMotorBoleto& motor) : TLeiauteBanco(motor, 237, 2, "BRADESCO") {
    TamanhoMaximoNossoNum = 11;
    TamanhoConta = 7;
    TamanhoCarteira = 2;
    LayoutVersaoArquivo = 84;
    LayoutVersaoLote = 42;
    DensidadeGravacao = "06250";
    IdentificacaoSistema = "MX";
    DefineCodigos();
}

std::string TBancoBradesco::CampoLivreCodigoBarras(const TTitulo& titulo) const {
    // The parts add up to the 25 digits of the free field: 4 + 2 + 11 + 7 + 1.
    return Junta(DigitosDeLargura(Cedente().Agencia, 4, "agência"), CarteiraDeLargura(titulo, 2),
                 NumeroDeLargura(titulo.NossoNumero, 11, "nosso número"), DigitosDeLargura(Cedente().Conta, 7, "conta"),
                 "0");
}

std::string TBancoBradesco::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    return Junta(titulo.Carteira, "/", titulo.NossoNumero, "-", CalculoDigitoNossoNumero(titulo));
}

std::string TBancoBradesco::CalculoDigitoNossoNumero(const TTitulo& titulo) const {
    // The carteira takes part in the sum, so a title that changes carteira needs its digit
    // computed again.
    const int resto = RestoModulo11(titulo.Carteira + titulo.NossoNumero, 2, 7);
    // A remainder of 1 would give 10, which does not fit one column, and becomes P. Remainder 0
    // gives 11 % 11 = 0, and remainder 3 gives 8.
    return resto == 1 ? "P" : std::to_string((11 - resto) % 11);
}

TNossoNumeroRemessa TBancoBradesco::NossoNumeroRemessa(const TTitulo& titulo) const {
    // A number that the payee gave is sent even when the bank prints the slip.
    if (titulo.NossoNumero.empty()) return TLeiauteBanco::NossoNumeroRemessa(titulo);
    return {titulo.NossoNumero, CalculoDigitoNossoNumero(titulo)};
}

}  // namespace torvic::boleto
