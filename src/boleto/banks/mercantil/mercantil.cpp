#include "boleto/banks/mercantil/mercantil.h"

#include "boleto/banks/comum/codigos.h"
#include "boleto/banks/comum/registros.h"
#include "boleto/validation/calculadora_digito.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

/// The agency, the modality, the carteira and the number.
std::string NumeroSemDigito(const TCedente& cedente, const TTitulo& titulo) {
    if (titulo.Carteira.size() != 2) throw TErro("Campo carteira (" + titulo.Carteira + ") deve ter 2 posições");
    const std::string_view modalidade = Aparado(cedente.Modalidade);
    return Junta(DigitosDeLargura(cedente.Agencia, 4, "agência"), modalidade.size() == 2 ? modalidade : "22",
                 titulo.Carteira, NumeroDeLargura(titulo.NossoNumero, 6, "nosso número"));
}

// clang-format off
constexpr TRegistro Header = HeaderSimples400.Variante({
    Texto(27, 4, Agencia).SemCorte(),
    Numero(31, 15, DocumentoCedente),
    Fixo(382, "01600"),
    Numero(390, 5, NumeroArquivo),
});

constexpr TRegistro Detalhe = Detalhe400.Variante({
    Codigo(2, 3, [](const TTitulo& t) { return t.TemMulta() ? "092" : "000"; }),
    Centavos(5, 13, MultaEmPercentual),
    Data(18, ddmmaa, [](const TTitulo& t) { return t.Vencimento + 1; }),
    Numero(29, 9, CodigoCedente),
    Numero(38, 25, [](const TTitulo& t) { return Aparado(t.SeuNumero); }).Cortado(),
    Codigo(63, 14, [](const TRemessa& r) { return NumeroSemDigito(r.Cedente, r.Titulo); }),
    Codigo(77, 1, DigitoNossoNumero),
    Numero(83, 15, DocumentoCedente),
    Centavos(98, 10, ValorDocumento),
    Fixo(108, "1"),
    Fixo(148, "01"),
    Codigo(150, 1, CodigoAceiteSN),
    ZerosADireita(157, 2, Instrucao1),
    ZerosADireita(159, 2, Instrucao2),
    Data(174, ddmmaa, DataDesconto),
    Zeros(193, 26),
    Texto(275, 40, RuaJuntoAoNumero),
    ZerosADireita(327, 8, CEPSacado),
    Texto(352, 30, NomeAvalista),
    Fixo(394, "1"),
}).EmMaiusculas();
// clang-format on

}  // namespace

TBancoMercantil::TBancoMercantil(const TMotorBoleto& motor) : TLeiauteBanco(motor, 389, 1, "Banco Mercantil") {
    TamanhoMaximoNossoNum = 6;
    TamanhoCarteira = 2;
    escreveCnab240_ = false;
    codigosRemessa_ = InstrucoesComuns;
}

std::string TBancoMercantil::CampoLivreCodigoBarras(const TTitulo& titulo) const {
    std::string codigo(Aparado(Cedente().CodigoCedente));
    if (codigo.size() > 9) codigo = NumeroDeLargura(codigo, 9, "código do cedente");
    codigo.resize(9, '0');
    return Junta(NumeroSemDigito(Cedente(), titulo), CalculoDigitoNossoNumero(titulo), codigo,
                 titulo.TemDesconto() ? "2" : "0");
}

std::string TBancoMercantil::CampoNossoNumeroImpresso(const TTitulo& titulo) const {
    return NumeroSemDigito(Cedente(), titulo).substr(4) + CalculoDigitoNossoNumero(titulo);
}

std::string TBancoMercantil::CampoAgenciaCodigoCedente(const TTitulo&) const {
    return Junta(Cedente().Agencia, "-", Cedente().AgenciaDigito, "/", Cedente().CodigoCedente);
}

std::string TBancoMercantil::CalculoDigitoNossoNumero(const TTitulo& titulo) const {
    return DigitoModulo11(NumeroSemDigito(Cedente(), titulo));
}

void TBancoMercantil::MontaHeaderCnab400(TRemessa& remessa) const {
    remessa.Escreve(Header);
}
void TBancoMercantil::MontaDetalheCnab400(TTitulo&, TRemessa& remessa) const {
    remessa.Escreve(Detalhe);
}

}  // namespace torvic::boleto
