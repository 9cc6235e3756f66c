#include "boleto/banks/caixa/caixa.h"

#include "boleto/motor_boleto.h"
#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {
namespace {

std::string DigitoDaCaixa(std::string_view texto) {
    return std::to_string(RestoModulo11(texto, 9, 2) % 10);
}

}  // namespace

TBancoCaixa::TBancoCaixa(const TMotorBoleto& motor) : TLeiauteBanco(motor, 104, 0, "Caixa Economica Federal") {
    TamanhoMaximoNossoNum = 15;
    TamanhoAgencia = 5;
    TamanhoCarteira = 2;
    TamanhoNumeroDocumento = 11;
    LayoutVersaoArquivo = 50;
    LayoutVersaoLote = 30;
    CodigosMoraPermitidos = "123";
    OrientacoesBanco = {
        "SAC CAIXA: informações, reclamações, sugestões e elogios\r\n"
        "Há atendimento para pessoas com deficiência auditiva ou de fala\r\n"
        "Ouvidoria e telefones de atendimento: www.caixa.gov.br"};
    DefineCodigos();
}

bool TBancoCaixa::CodigoDe7Digitos(const TMotorBoleto& motor) {
    const TLeiauteBanco& banco = *motor.Banco;
    return banco.LayoutVersaoArquivo == 7 || (banco.LayoutVersaoArquivo == 107 && banco.LayoutVersaoLote == 67);
}

std::string TBancoCaixa::CodigoBeneficiarioFormatado(const TMotorBoleto& motor) {
    return NumeroDeLargura(motor.Cedente.CodigoCedente, CodigoDe7Digitos(motor) ? 7 : 6, "código do cedente");
}

std::string TBancoCaixa::DigitoCodigoBeneficiario() const {
    return DigitoDaCaixa(CodigoBeneficiarioFormatado(motor_));
}

std::string TBancoCaixa::CodigoModalidade(const TTitulo& titulo) {
    if (titulo.Carteira != "RG" && titulo.Carteira != "SR")
        throw TErro("Carteira Inválida.\r\nUtilize \"RG\" ou \"SR\"");
    return {titulo.Carteira == "RG" ? '1' : '2', titulo.BancoEmiteBoleto ? '1' : '4'};
}

std::string TBancoCaixa::NossoNumeroCompleto(const TTitulo& titulo) {
    return CodigoModalidade(titulo) + NumeroDeLargura(titulo.NossoNumero, 15, "nosso número");
}

std::string TBancoCaixa::CalculoDigitoNossoNumero(const TTitulo& titulo) const {
    return DigitoDaCaixa(NossoNumeroCompleto(titulo));
}

std::string TBancoCaixa::CampoLivreCodigoBarras(const TTitulo& titulo) const {
    const std::string n = NossoNumeroCompleto(titulo);
    const std::string livre =
        Junta(CodigoBeneficiarioFormatado(motor_), CodigoDe7Digitos(motor_) ? "" : DigitoCodigoBeneficiario(),
              Trecho(n, 3, 3), Trecho(n, 1, 1), Trecho(n, 6, 3), Trecho(n, 2, 1), Trecho(n, 9, 9));
    return livre + DigitoDaCaixa(livre);
}

std::string TBancoCaixa::TextoLocalPagamento() const {
    return "Preferencialmente nas Casas Lotéricas até o valor limite";
}

std::string TBancoCaixa::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    return NossoNumeroCompleto(titulo) + "-" + CalculoDigitoNossoNumero(titulo);
}

std::string TBancoCaixa::CampoAgenciaCodigoCedente(const TTitulo&) const {
    return Junta(Ultimos(Cedente().Agencia, 4), "/", Cedente().CodigoCedente, "-", DigitoCodigoBeneficiario());
}

}  // namespace torvic::boleto
