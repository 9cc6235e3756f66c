#pragma once

#include <cstdlib>

#include "boleto/cnab/cnab240.h"
#include "boleto/cnab/cnab400.h"

/// Values and records that several banks have in common, though no interbank rule asks for them.
namespace torvic::boleto::cnab {

/// Days between `data` and the due date, on whichever side of it; 0 for no date.
inline int DistanciaDoVencimento(const TTitulo& titulo, TData data) {
    return data.Vazia() ? 0 : std::abs(data - titulo.Vencimento);
}

// clang-format off
// These two are as the title has them, with or without an amount.
inline constexpr TFonteData DataDesconto{[](const TTitulo& t) { return t.DataDesconto; }};
inline constexpr TFonteData DataMoraJuros{[](const TTitulo& t) { return t.DataMoraJuros; }};

inline constexpr TFonteData DataDesconto2Formatada{
    [](const TTitulo& t) { return t.ValorDesconto2 > 0 ? t.DataDesconto2 : TData(); }};
inline constexpr TFonteTexto CodigoTipoDesconto{
    "tipo de desconto", [](const TRemessa& r) { return r.Banco.CodigoTipoDesconto(r.Titulo.TipoDesconto); }};
inline constexpr TFonteTexto CodigoTipoDesconto2{
    "tipo de desconto", [](const TRemessa& r) { return r.Banco.CodigoTipoDesconto(r.Titulo.TipoDesconto2); }};
/// A rate with the bank's decimals, an amount in centavos.
inline constexpr TFonteTexto JurosConformeCodigo{"juros", [](const TRemessa& r) {
    return CodigoMoraJuros(r) == "2" ? ValorMoraJurosFormatado(r) : ComCasasImplicitas(r.Titulo.ValorMoraJuros, 2);
}};
inline constexpr TFonteTexto DiasDeProtesto{"dias de protesto", [](const TTitulo& t) { return t.DiasDeProtesto; }};
inline constexpr TFonteTexto DistanciaDaBaixa{
    "dias para baixa", [](const TTitulo& t) { return DistanciaDoVencimento(t, t.DataBaixa); }};
/// Its digits.
inline constexpr TFonteTexto NossoNumeroImpresso{
    "nosso número", [](const TRemessa& r) { return SoDigitos(r.Banco.CampoNossoNumeroImpresso(r.Titulo)); }};
inline constexpr TFonteTexto ParcelaOuUm{"parcela", [](const TTitulo& t) { return std::max(t.Parcela, 1); }};
inline constexpr TFonteTexto CodigoAceiteSN{TDoLeiaute<&TLeiauteBanco::CodigoAceiteSN>{}};
inline constexpr TFonteTexto CodigoTransmissao{
    "código de transmissão", [](const TCedente& c) { return c.CodigoTransmissao; }};
inline constexpr TFonteTexto FormaDeCadastramento{
    [](const TCedente& c) { return c.TipoCarteira == tctRegistrada ? "1" : "2"; }};
inline constexpr TFonteTexto CodigoDistribuicao{
    [](const TCedente& c) { return c.IdentDistribuicao == tbClienteDistribui ? "2" : "1"; }};

inline constexpr TFonteTexto PessoaSacado{
    [](const TTitulo& t) { return CodigoDe(t.Sacado->Pessoa, {{pFisica, "1"}, {pJuridica, "2"}}, "9"); }};
inline constexpr TFonteTexto PessoaPeloDocumento{
    [](const TRemessa& r) { return DocumentoSacado(r).size() <= 11 ? "1" : "2"; }};
inline constexpr TFonteTexto PessoaAvalistaOuZero{
    [](const TTitulo& t) { return CodigoDe(t.Sacado->SacadoAvalista.Pessoa, {{pFisica, "1"}, {pJuridica, "2"}}, "0"); }};
/// "0" without a document, and no code for a guarantor that has one but is of no kind.
inline constexpr TFonteTexto PessoaAvalistaComDocumento{"tipo de pessoa do avalista", [](const TTitulo& t) {
    const TSacadoAvalista& avalista = t.Sacado->SacadoAvalista;
    return avalista.CNPJCPF.empty() ? "0" : CodigoDe(avalista.Pessoa, {{pFisica, "1"}, {pJuridica, "2"}, {pOutras, "9"}});
}};
inline constexpr TFonteTexto RuaSacado{[](const TTitulo& t) { return t.Sacado->Logradouro; }};
inline constexpr TFonteTexto RuaENumeroSacado{
    [](const TTitulo& t) { return Junta(t.Sacado->Logradouro, " ", t.Sacado->Numero); }};
inline constexpr TFonteTexto RuaJuntoAoNumero{[](const TTitulo& t) { return t.Sacado->Logradouro + t.Sacado->Numero; }};
/// Five digits and three, each part zero-filled on its own.
inline constexpr TFonteTexto CEPEmDuasPartes{"CEP do sacado", [](const TTitulo& t) {
    const std::string cep = DigitosDoCEP(t.Sacado->CEP, "CEP do sacado");
    return ZerosAEsquerda(Primeiros(cep, 5), 5) + ZerosAEsquerda(Trecho(cep, 6, 3), 3);
}};

/// The header without the payee's code, at 27, and without the file's number.
inline constexpr TRegistro HeaderSimples400 = Header400.Variante({Brancos(27, 20), Brancos(108, 10)});

/// The usual detail, blank where no two banks agree.
inline constexpr TRegistro Detalhe400(400, {
    Fixo(1, "1"),
    Numero(2, 2, CodigoInscricaoCedente),
    Numero(4, 14, DocumentoCedente),
    Brancos(18, 20),
    Texto(38, 25, SeuNumero),
    Brancos(63, 46),
    Codigo(109, 2, CodigoRemessa),
    Texto(111, 10, NumeroDocumento),
    Data(121, ddmmaa, Vencimento),
    Centavos(127, 13, ValorDocumento),
    Numero(140, 3, NumeroBanco),
    Zeros(143, 5),
    Texto(148, 2, CodigoEspecieDocumento),
    Codigo(150, 1, CodigoAceiteAN),
    Data(151, ddmmaa, DataDocumento),
    Numero(157, 2, Instrucao1),
    Numero(159, 2, Instrucao2),
    Centavos(161, 13, ValorMoraJuros),
    Data(174, ddmmaa, DataDescontoDesde2000),
    Centavos(180, 13, ValorDesconto),
    Centavos(193, 13, ValorIOF),
    Centavos(206, 13, ValorAbatimento),
    Codigo(219, 2, CodigoInscricaoSacado),
    Numero(221, 14, DocumentoSacado),
    Texto(235, 40, NomeSacado),
    Texto(275, 40, RuaENumeroSacado),
    Texto(315, 12, BairroSacado),
    Texto(327, 8, CEPSacado).SemCorte(),
    Texto(335, 15, CidadeSacado),
    Texto(350, 2, UFSacado),
    Brancos(352, 43),
    Numero(395, 6, Sequencia),
});

/// The payer without blanks before any text.
inline constexpr TRegistro SegmentoQAparado = SegmentoQ240.Variante({
    Texto(34, 40, [](const TTitulo& t) { return Aparado(t.Sacado->NomeSacado); }),
    Texto(114, 15, [](const TTitulo& t) { return Aparado(t.Sacado->Bairro); }),
    Numero(129, 8, CEPEmDuasPartes),
    Texto(137, 15, [](const TTitulo& t) { return Aparado(t.Sacado->Cidade); }),
});

inline constexpr TRegistro SegmentoRComMensagens = SegmentoR240.Variante({
    Texto(100, 40, Mensagem<1>),
    Texto(140, 40, Mensagem<2>),
});

/// The five lines of the message that follow those two.
inline constexpr TRegistro SegmentoS240 = Segmento("S", {
    Fixo(18, "2"),
    Texto(19, 40, Mensagem<3>),
    Texto(59, 40, Mensagem<4>),
    Texto(99, 40, Mensagem<5>),
    Texto(139, 40, Mensagem<6>),
    Texto(179, 40, Mensagem<7>),
    Brancos(219, 22),
});

inline constexpr TRegistro TrailerLoteComTotal = TrailerLote240.Variante({
    Numero(24, 6, QtdTitulosLote),
    Centavos(30, 17, ValorTotalLote),
});
// clang-format on

}  // namespace torvic::boleto::cnab
