/*
 * Builds the bank's barcode field and the numbers printed on the boleto. CampoLivreCodigoBarras
 * does the main work, and the printed number is cut from its result, so both show the same digits.
 * Missing or malformed data throws instead of giving a wrong barcode.
 */
#include "boleto/banks/brb/brb.h"

#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {

TBancoBRB::TBancoBRB(const TMotorBoleto& motor) : TLeiauteBanco(motor, 70, 1, "BRB") {
    TamanhoMaximoNossoNum = 12;
    TamanhoAgencia = 3;
    TamanhoConta = 6;
    TamanhoCarteira = 3;
    escreveCnab240_ = false;
    DefineCodigos();
}

std::string TBancoBRB::CampoLivreCodigoBarras(const TTitulo& titulo) const {
    const std::string_view modalidade = Primeiros(Aparado(Cedente().Modalidade), 1);
    if (modalidade.empty()) throw TErro("Campo Modalidade não informado, impossivel continuar.");
    if (titulo.NossoNumero.empty()) throw TErro("Campo nosso número não informado");
    // The key has 23 digits: 3 + 3 + 6 + 1 + 1 + 6 + 3. DigitoDuplo works on all of them and its
    // two digits bring the field to 25.
    const std::string chave =
        Junta("000", DigitosDeLargura(Cedente().Agencia, 3, "agência"), DigitosDeLargura(Cedente().Conta, 6, "conta"),
              DigitoContaFormatado(), modalidade, NumeroDeLargura(NumeroEmitido(titulo), 6, "nosso número"), "070");
    return chave + DigitoDuplo(chave);
}

std::string TBancoBRB::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    // Skips 3 + 3 + 6 + 1 digits and keeps 12: modality, number, 070 and the two check digits.
    // Reordering the key would break this cut.
    return CampoLivreCodigoBarras(titulo).substr(13);
}

std::string TBancoBRB::CampoAgenciaCodigoCedente(const TTitulo&) const {
    if (!TodoDigitos(Cedente().Conta)) throw TErro("Campo conta (" + Cedente().Conta + ") deve ser um número");
    return Junta("000-", NumeroDeLargura(Cedente().Agencia, 3, "agência"), ".",
                 ComMilhar(ZerosAEsquerda(Cedente().Conta, 6)), "-", DigitoContaFormatado());
}

std::string_view TBancoBRB::NumeroEmitido(const TTitulo& titulo) const {
    // A return has it as printed: after the modality, and before the bank's number and two check digits.
    return titulo.OcorrenciaOriginal.CodigoLido.empty() ? titulo.NossoNumero : Trecho(titulo.NossoNumero, 2, 6);
}

std::string TBancoBRB::CodigoEspecieDocumento(const TTitulo& titulo) const {
    return Traduz(Maiusculas(titulo.EspecieDoc), "DM=21 NP=22 RC=25 DP=31", "39");
}

}  // namespace torvic::boleto
