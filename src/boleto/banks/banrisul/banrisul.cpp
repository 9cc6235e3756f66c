/*
 * Sets the bank's sizes and default layout versions, and builds the texts a slip needs: the free
 * field, the printed number and the payee's code. They rest on DigitoDuplo, the two check digits
 * called NC, which ConfereNC also uses to test numbers read from a return.
 */
#include "boleto/banks/banrisul/banrisul.h"

#include "boleto/cnab/retorno.h"
#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {

TBancoBanrisul::TBancoBanrisul(const TMotorBoleto& motor) : TLeiauteBanco(motor, 41, 8, "Banrisul") {
    TamanhoMaximoNossoNum = 8;
    TamanhoConta = 12;
    TamanhoCarteira = 1;
    LayoutVersaoArquivo = 40;
    LayoutVersaoLote = 20;
    CodigosMoraPermitidos = "01";
    OrientacoesBanco = {"SAC Banrisul: 0800 646 1515", "Ouvidoria Banrisul: 0800 644 2200"};
    DefineCodigos();
}

void TBancoBanrisul::ConfereNC(TTitulo&, std::string_view numero) {
    // The number is padded to eight digits first, since the NC is worked out over the full width.
    const std::string semNC = ZerosAEsquerda(Aparado(Primeiros(numero, 8)), 8);
    cnab::ExigeDigito(Trecho(numero, 9, 2), DigitoDuplo(semNC), semNC);
}

std::string TBancoBanrisul::CampoLivreCodigoBarras(const TTitulo& titulo) const {
    // What a payee's code has after its seventh digit is its own NC.
    const std::string campo = Junta(Cedente().ResponEmissao == tbCliEmite ? "21" : "11",
                                    ZerosAEsquerda(Primeiros(Aparado(Cedente().Agencia), 4), 4),
                                    ZerosAEsquerda(Primeiros(SoDigitos(Cedente().CodigoCedente), 7), 7),
                                    NumeroDeLargura(titulo.NossoNumero, 8, "nosso número"), "40");
    // The parts add up to 2+4+7+8+2 = 23 digits, and the NC over them completes the 25 of the free
    // field.
    return campo + DigitoDuplo(campo);
}

std::string TBancoBanrisul::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    const std::string numero = ZerosAEsquerda(NumeroEmitido(titulo), 8);
    return Junta(numero, ".", DigitoDuplo(numero));
}

std::string TBancoBanrisul::CampoAgenciaCodigoCedente(const TTitulo&) const {
    const TCedente& c = Cedente();
    // Agency 0123 without a digit and code 123456789 give "0123/123456.7.89".
    return Junta(Primeiros(c.Agencia, 4), c.AgenciaDigito.empty() ? "" : "-", c.AgenciaDigito, "/",
                 Primeiros(c.CodigoCedente, 6), ".", Trecho(c.CodigoCedente, 7, 1), ".", Trecho(c.CodigoCedente, 8, 2));
}

std::string_view TBancoBanrisul::NumeroEmitido(const TTitulo& titulo) const {
    // A CNAB 400 return has the NC after it.
    return Primeiros(titulo.NossoNumero, 8);
}

}  // namespace torvic::boleto
