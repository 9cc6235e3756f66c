#include "boleto/banks/safra/safra.h"

#include "boleto/banks/comum/codigos.h"
#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {

TBancoSafra::TBancoSafra(const TMotorBoleto& motor) : TLeiauteBanco(motor, 422, 7, "Banco Safra") {
    TamanhoAgencia = 5;
    TamanhoConta = 8;
    TamanhoCarteira = 1;
    TamanhoMaximoNossoNum = 9;
    LayoutVersaoArquivo = 87;
    LayoutVersaoLote = 45;
    DefineCodigos();
}

std::string TBancoSafra::CampoLivreCodigoBarras(const TTitulo& titulo) const {
    return Junta("7", DigitosDeLargura(Cedente().Agencia, 5, "agência"), DigitosDeLargura(Cedente().Conta, 8, "conta"),
                 DigitoContaFormatado(), CampoNossoNumeroImpresso(titulo), "2");
}

std::string TBancoSafra::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    return NumeroDeLargura(titulo.NossoNumero, 9, "nosso número");
}

std::string TBancoSafra::CampoAgenciaCodigoCedente(const TTitulo&) const {
    return Junta(DigitosDeLargura(Cedente().Agencia, 5, "agência"), " / ",
                 DigitosDeLargura(Cedente().Conta, 8, "conta"), DigitoContaFormatado());
}

std::string TBancoSafra::CalculoDigitoNossoNumero(const TTitulo& titulo) const {
    return RestoModulo11(titulo.NossoNumero) == 0 ? "1" : DigitoModulo11(titulo.NossoNumero);
}

std::string TBancoSafra::CodigoEspecieDocumento(const TTitulo& titulo) const {
    if (Layout() == c240) return EspecieRestrita240(titulo);
    return Traduz(Aparado(titulo.EspecieDoc), "DM=01 NP=02 NS=03 RC=05 DS=09", titulo.EspecieDoc);
}

std::string TBancoSafra::CodigoMoraJuros(const TTitulo& titulo) const {
    return !titulo.TemJuros() ? "3" : titulo.Textos->CodigoMoraJuros.empty() ? "1" : titulo.Textos->CodigoMoraJuros;
}

}  // namespace torvic::boleto
