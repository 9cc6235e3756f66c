#include "boleto/banks/nordeste/nordeste.h"

#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {

TBancoNordeste::TBancoNordeste(const TMotorBoleto& motor) : TLeiauteBanco(motor, 4, 3, "Banco do Nordeste") {
    TamanhoMaximoNossoNum = 7;
    TamanhoConta = 7;
    TamanhoCarteira = 2;
    escreveCnab240_ = false;
    DefineCodigos();
}

std::string TBancoNordeste::CampoLivreCodigoBarras(const TTitulo& titulo) const {
    return Junta(DigitosDeLargura(Cedente().Agencia, 4, "agência"), DigitosDeLargura(Cedente().Conta, 7, "conta"),
                 DigitoContaFormatado(), NumeroDeLargura(titulo.NossoNumero, 7, "nosso número"),
                 CalculoDigitoNossoNumero(titulo), CampoCarteiraImpresso(titulo), "000");
}

std::string TBancoNordeste::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    return Junta(titulo.NossoNumero, "-", CalculoDigitoNossoNumero(titulo));
}

std::string TBancoNordeste::CampoAgenciaCodigoCedente(const TTitulo&) const {
    return Junta(Cedente().Agencia, " / ", Cedente().Conta, "-", Cedente().ContaDigito);
}

std::string TBancoNordeste::CampoCarteiraImpresso(const TTitulo& titulo) const {
    return Traduz(titulo.Carteira, "01=21 02=41 04=21 05=41 06=31 I=51", titulo.Carteira);
}

std::string TBancoNordeste::CalculoDigitoNossoNumero(const TTitulo& titulo) const {
    return DigitoModulo11(titulo.NossoNumero, 2, 8);
}

std::string TBancoNordeste::CodigoEspecieDocumento(const TTitulo& titulo) const {
    return Traduz(Aparado(titulo.EspecieDoc), "DM=01 NP=02 NS=03 CS=04 ND=11 DS=12", titulo.EspecieDoc);
}

}  // namespace torvic::boleto
