#include "boleto/banks/banestes/banestes.h"

#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {

TBancoBanestes::TBancoBanestes(const TMotorBoleto& motor) : TLeiauteBanco(motor, 21, 3, "Banestes") {
    TamanhoMaximoNossoNum = 8;
    TamanhoAgencia = 3;
    TamanhoConta = 11;
    TamanhoCarteira = 2;
    LayoutVersaoArquivo = 40;
    LayoutVersaoLote = 40;
    CodigosMoraPermitidos = "123";
    DefineCodigos();
}

std::string TBancoBanestes::CampoLivreCodigoBarras(const TTitulo& titulo) const {
    const std::string& modalidade = Cedente().Modalidade;
    if (modalidade.size() > 1) throw TErro("Campo modalidade (" + modalidade + ") deve ter 1 posição");
    const std::string chave =
        Junta(NumeroDeLargura(titulo.NossoNumero, 8, "nosso número"), NumeroDeLargura(Cedente().Conta, 11, "conta"),
              modalidade.empty() ? "4" : modalidade, "021");
    return chave + DigitoDuplo(chave);
}

std::string TBancoBanestes::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    return Junta(titulo.NossoNumero, "-", CalculoDigitoNossoNumero(titulo));
}

std::string TBancoBanestes::CampoAgenciaCodigoCedente(const TTitulo&) const {
    return Junta(Cedente().Agencia, "/", Cedente().Conta);
}

std::string TBancoBanestes::CalculoDigitoNossoNumero(const TTitulo& titulo) const {
    const std::string primeiro = DigitoModulo11(titulo.NossoNumero, 2, 13);
    return primeiro + DigitoModulo11(titulo.NossoNumero + primeiro, 2, 13);
}

}  // namespace torvic::boleto
