#include "boleto/cnab/cnab400.h"

#include "boleto/banks/caixa/fontes.h"
#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;
using namespace caixa;

/// This layout numbers the instructions in its own way.
constexpr TFonteTexto Comando{[](const TTitulo& t) {
    return CodigoDe(t.OcorrenciaOriginal.Tipo,
                    {{toRemessaBaixar, "02"},
                     {toRemessaConcederAbatimento, "03"},
                     {toRemessaCancelarAbatimento, "04"},
                     {toRemessaAlterarVencimento, "05"},
                     {toRemessaAlterarUsoEmpresa, "06"},
                     {toRemessaAlterarPrazoProtesto, "07"},
                     {toRemessaAlterarPrazoDevolucao, "08"},
                     {toRemessaAlterarOutrosDados, "09"},
                     {toRemessaAlterarDadosEmissaoBloqueto, "10"},
                     {toRemessaAlterarProtestoDevolucao, "11"},
                     {toRemessaAlterarDevolucaoProtesto, "12"},
                     {toRemessaAlterarValorTitulo, "13"}},
                    "01");
}};

constexpr TFonteTexto Beneficiario{[](const TRemessa& r) {
    return (TBancoCaixa::CodigoDe7Digitos(r.Motor) ? "000" : NumeroDeLargura(Agencia(r), 4, "agência")) +
           CodigoBeneficiario(r);
}};

constexpr TFonteTexto EmissaoEDistribuicao{
    "emissão do boleto", [](const TCedente& c) {
        return CodigoDe(c.ResponEmissao, {{tbCliEmite, "20"}, {tbBancoEmite, "11"}});
    }};

/// The bank numbers the registered titles that it prints.
constexpr TFonteTexto NumeroDoTitulo{
    "nosso número", [](const TRemessa& r) { return CodigoModalidade(r) == "11" ? "" : r.Titulo.NossoNumero; }};

constexpr TFonteTexto TipoDeDesconto{[](const TRemessa& r) -> std::string {
    const TTipoDesconto tipo = r.Titulo.TipoDesconto;
    if (!r.Titulo.TemDesconto()) return "0";
    return tipo == tdNaoInformado || tipo == tdCancelamentoDesconto ? "1" : r.Banco.CodigoTipoDesconto(tipo);
}};

constexpr TFonteTexto Prazo{
    "dias de protesto ou baixa", [](const TTitulo& t) {
        return t.DiasAteProtesto() > 0 ? t.DiasAteProtesto() : t.DiasAteBaixa() > 0 ? t.DiasAteBaixa() : 99;
    }};

// clang-format off
constexpr TRegistro Header = Header400.Variante({
    Numero(27, 4, Agencia),
    Texto(31, 7, CodigoBeneficiario),
    Brancos(38, 9),
    Fixo(80, 15, "C ECON FEDERAL"),
    Texto(101, 3, [](const TRemessa& r) { return TBancoCaixa::CodigoDe7Digitos(r.Motor) ? "007" : ""; }),
    Brancos(104, 286),
    Numero(390, 5, NumeroArquivo),
});

constexpr TRegistro Detalhe = Detalhe400.Variante({
    Codigo(18, 10, Beneficiario),
    Codigo(28, 2, EmissaoEDistribuicao),
    Zeros(30, 2),
    Texto(32, 25, SeuNumero),
    Codigo(57, 2, CodigoModalidade),
    Numero(59, 15, NumeroDoTitulo),
    Data(78, ddmmaa, DataMoraJurosFormatada),
    Codigo(84, 1, TipoDeDesconto),
    Fixo(107, "01"),
    Codigo(109, 2, Comando),
    Codigo(148, 2, [](const TTitulo& t) { return Traduz(t.EspecieDoc, "DM=01 NP=02 DS=03 NS=05 LC=06 OU=09", "00"); }),
    Codigo(157, 2, [](const TTitulo& t) { return t.DiasAteProtesto() > 0 ? "01" : "02"; }),
    Zeros(159, 2),
    Codigo(174, 6, DataDescontoOu777777),
    Codigo(219, 2, [](const TTitulo& t) { return t.Sacado->Pessoa == pFisica ? "01" : "02"; }),
    Texto(275, 40, [](const TTitulo& t) {
        return Junta(Aparado(t.Sacado->Logradouro), ", ", Aparado(t.Sacado->Numero), " ", Aparado(t.Sacado->Complemento));
    }),
    Numero(327, 8, CEPSacado),
    Texto(335, 15, [](const TTitulo& t) { return Aparado(t.Sacado->Cidade); }),
    Data(352, ddmmaa, DataMultaFormatada),
    Centavos(358, 10, MultaEmReais),
    Texto(368, 22, NomeAvalista),
    Numero(390, 2, Instrucao3),
    Numero(392, 2, Prazo),
    Fixo(394, "1"),
}).EmMaiusculas();

constexpr TRegistro Mensagens = TRegistro(400, {
    Fixo(1, "2"),
    Numero(2, 2, CodigoInscricaoCedente),
    Numero(4, 14, DocumentoCedente),
    Numero(18, 4, Agencia),
    Texto(22, 7, CodigoBeneficiario),
    Brancos(29, 28),
    Codigo(57, 2, CodigoModalidade),
    Numero(59, 15, NumeroDoTitulo),
    Brancos(74, 33),
    Fixo(107, "01"),
    Codigo(109, 2, Comando),
    Brancos(111, 29),
    Fixo(140, "104"),
    Texto(143, 40, Mensagem<1>),
    Texto(183, 40, Mensagem<2>),
    Texto(223, 40, Mensagem<3>),
    Texto(263, 40, Mensagem<4>),
    Texto(303, 40, Mensagem<5>),
    Texto(343, 40, Mensagem<6>),
    Brancos(383, 12),
    Numero(395, 6, Sequencia),
}).EmMaiusculas();

constexpr TColuna Retorno[] = {
    Le(32, 25, &TTitulo::SeuNumero),
    Le(57, 2, GuardaCarteira),
    Le(59, 15, GuardaNossoNumero),
    Le(80, 2, [](TTitulo& t, std::string_view motivo) {
        if (t.OcorrenciaOriginal.Tipo == toRetornoRegistroRecusado) GuardaRejeicao(t, motivo);
    }),
    Le(176, 13, &TTitulo::ValorDespesaCobranca),
    Le(294, ddmmaa, &TTitulo::DataCredito),
};
// clang-format on

}  // namespace

void TBancoCaixa::MontaHeaderCnab400(TRemessa& remessa) const {
    remessa.Escreve(Header);
}

void TBancoCaixa::MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const {
    remessa.Escreve(Detalhe);
    if (!titulo.Textos->Mensagem.empty()) remessa.Escreve(Mensagens);
}

void TBancoCaixa::LerRetornoCnab400(TRetorno& retorno) const {
    const TLinha header = retorno.Header();
    TMotorBoleto& motor = retorno.Motor;
    retorno.ExigeDoBanco(header.Inteiro(77, 3) == Numero);
    motor.NumeroArquivo = header.Inteiro(390, 5);
    if (header.Cru(95, 6) != "000000") motor.DataArquivo = header.Data(95, ddmmaa);
    const std::string agencia = header.Texto(27, 4), codigo = header.Texto(31, 7);
    retorno.VerificaCedenteRetorno({.Agencia = agencia, .Conta = codigo, .ContaEhCodigoCedente = true});
    if (motor.LeCedenteRetorno)
        retorno.AssumeCedente({.Nome = header.Texto(47, 30), .Agencia = agencia, .CodigoCedente = codigo});
    retorno.LeDetalhes("17", {Ocorrencia400, Valores400, Retorno});
}

}  // namespace torvic::boleto
