/*
 * Builds the Itaú strings of a boleto: check digit, barcode free field, printed numbers and the
 * small codes of a remittance. The barcode and the printed number take the digit from
 * CalculoDigitoNossoNumero and the number from NumeroDe, so the three agree on the same 8
 * positions. Agency and account come from the cedente, the rest from the title.
 */
#include "boleto/banks/itau/itau.h"

#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {
namespace {

std::string NumeroDe(const TTitulo& titulo) {
    return NumeroDeLargura(titulo.NossoNumero, 8, "nosso número");
}

}  // namespace

TBancoItau::TBancoItau(const TMotorBoleto& motor) : TLeiauteBanco(motor, 341, 7, "BANCO ITAU SA") {
    // The widths 8, 5 and 3 recur as literals in NumeroDe, AgenciaEConta and
    // CampoLivreCodigoBarras, so they change together.
    TamanhoMaximoNossoNum = 8;
    TamanhoConta = 5;
    TamanhoCarteira = 3;
    TamanhoNumeroDocumento = 10;
    LayoutVersaoArquivo = 40;
    LayoutVersaoLote = 30;
    DensidadeGravacao = "0";
    CodigosMoraPermitidos = "1235";
    DefineCodigos();
}

std::string TBancoItau::AgenciaEConta() const {
    return DigitosDeLargura(Cedente().Agencia, 4, "agência") + DigitosDeLargura(Cedente().Conta, 5, "conta");
}

std::string TBancoItau::CalculoDigitoNossoNumero(const TTitulo& titulo) const {
    // For these carteiras the digit covers only carteira and number; for others agency and account
    // go in front. Agency 0057, account 12345, carteira 110 and number 12345678 give
    // 00571234511012345678, but carteira 104 gives 10412345678.
    const bool semConta =
        EstaNaLista(titulo.Carteira, "104 105 112 113 116 117 119 126 131 134-136 145 147 150 166 168 212");
    return DigitoModulo10(Junta(semConta ? "" : AgenciaEConta(), titulo.Carteira, NumeroDe(titulo)));
}

std::string TBancoItau::CampoLivreCodigoBarras(const TTitulo& titulo) const {
    // 3 + 8 + 1 + 9 + 1 + 3 fill the 25 positions of the free field, provided ContaDigito yields
    // exactly one digit.
    return Junta(CarteiraDeLargura(titulo, 3), NumeroDe(titulo), CalculoDigitoNossoNumero(titulo), AgenciaEConta(),
                 SoDigitos(Cedente().ContaDigito), "000");
}

std::string TBancoItau::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    return Junta(titulo.Carteira, "/", NumeroDe(titulo), "-", CalculoDigitoNossoNumero(titulo));
}

std::string TBancoItau::CampoAgenciaCodigoCedente(const TTitulo&) const {
    return Junta(Cedente().Agencia, "/", Cedente().Conta, "-", Cedente().ContaDigito);
}

std::string TBancoItau::CodigoEspecieDocumento(const TTitulo& titulo) const {
    const std::string especie =
        Layout() == c240 ? Maiusculas(titulo.EspecieDoc) : std::string(Aparado(titulo.EspecieDoc));
    // The inner lookup is the fallback of the outer: CT is 06 only outside CNAB 240, CTR only in
    // it, and a code in neither list becomes 99.
    return Traduz(especie, "DM=01 NP=02 NS=03 ME=04 RC=05 DS=08 LC=09 ND=13 DD=15 EC=16",
                  Traduz(especie, Layout() == c240 ? "CTR=06 CSG=07 CPS=17 BDP=18" : "CT=06 CS=07 PS=17", "99"));
}

std::string TBancoItau::EspecieDoCodigo(int codigo) {
    return Traduz(std::to_string(codigo), "0=99 1=DM 2=NP 3=NS 4=ME 5=RC 6=CT 7=CS 8=DS 9=LC 13=ND 15=DD 16=EC 17=PS",
                  "DV");
}

std::string TBancoItau::CodigoInscricaoSacado(const TTitulo& titulo) const {
    return CodigoDe(titulo.Sacado->Pessoa, {{pFisica, "1"}, {pJuridica, "2"}}, "9");
}

std::string TBancoItau::InstrucoesProtestoBaixa(const TTitulo& titulo) const {
    // Protest takes precedence: 66 is reached only when there are no days until protest.
    if (titulo.DiasAteProtesto() > 0) return titulo.TipoDiasProtesto == dcCorridos ? "34" : "35";
    return titulo.DiasAte(titulo.DataNegativacao) > 0 ? "66" : "";
}

int TBancoItau::DiasProtestoNegativacao(const TTitulo& titulo) {
    switch (titulo.TipoProtesto) {
        case tprNaoProtestar:
        case tprNaoNegativar: return 0;
        // The date only decides whether registration applies; the result is the count configured
        // in the title.
        case tprNegativar: return titulo.DiasAte(titulo.DataNegativacao) > 0 ? titulo.DiasDeNegativacao : 0;
        default: return titulo.DiasAteProtesto() > 0 ? titulo.DiasDeProtesto : 0;
    }
}

}  // namespace torvic::boleto
