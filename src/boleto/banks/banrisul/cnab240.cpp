/*
 * Writes and reads this bank's CNAB 240 files in two generations of the layout. Records are
 * derived from one another, so each constant names only what changes from its base, and the layout
 * versions of the bank object choose between the old and new ones while writing. For a return, the
 * file header is checked first, then the batch's payee, and only then are the T and U segments
 * read into titles.
 */
#include "boleto/banks/banrisul/banrisul.h"

#include "boleto/banks/comum/leitura.h"
#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

bool LeiauteNovo(const TLeiauteBanco& banco) {
    return banco.LayoutVersaoArquivo > 102;
}

// clang-format off
constexpr TFonteTexto DigitosDoConvenio{"convênio", [](const TCedente& c) { return SoDigitos(c.Convenio); }};

// Fills 221 to 223 with one digit of code and two of days: five days after the due date give
// "105", and zero days give "000". Only the newer layout has the explicit "300" for a title not to
// be protested.
constexpr TFonteTexto Protesto{[](const TRemessa& r) {
    if (LeiauteNovo(r.Banco) && r.Titulo.TipoProtesto == tprNaoProtestar) return std::string("300");
    const int dias = DistanciaDoVencimento(r.Titulo, r.Titulo.DataProtesto);
    return (dias > 0 ? "1" : "0") + NumeroDeLargura(dias, 2, "dias de protesto");
}};
constexpr TFonteTexto CodigoBaixa{[](const TTitulo& t) -> std::string_view {
    // Without an instruction, the days until write-off decide. A given Instrucao2 wins over them
    // but must be 0, 1 or 2 once trimmed; one made only of spaces is not empty here, so it ends in
    // the error.
    if (t.Textos->Instrucao2.empty()) return t.DiasAteBaixa() > 0 ? "1" : " ";
    const std::string_view codigo = Aparado(t.Textos->Instrucao2);
    if (codigo == "0" || codigo == "1" || codigo == "2") return codigo;
    throw TErro("Código de Baixa/Devolução informado incorretamente!");
}};

constexpr TRegistro HeaderArquivo = HeaderArquivo240.Variante({
    Numero(33, 13, DigitosDoConvenio),
    Brancos(46, 7),
    Digito(58, AgenciaDigito, ' '),
    Brancos(72, 1),
    Fixo(103, 30, "BANRISUL"),
    Zeros(167, 5),
    Brancos(192, 20),
});

constexpr TRegistro HeaderLoteNovo = HeaderLote240.Variante({
    Numero(34, 13, DigitosDoConvenio),
    Brancos(47, 7),
    Digito(59, AgenciaDigito, ' '),
    Brancos(73, 1),
    Brancos(200, 8),
});
// The older header is derived from the newer one, so a change to HeaderLoteNovo reaches both.
constexpr TRegistro HeaderLote = HeaderLoteNovo.Variante({
    Zeros(12, 2),
    Texto(74, 30, NomeCedente).ADireita(),
    Zeros(200, 8),
});

// DataMoraJuros switches interest on: without it the code is "0" and the amount zero, even if
// ValorMoraJuros is filled. A discount without a date gets "3", one with a date "1", and no
// discount "0".
constexpr TRegistro SegmentoP = SegmentoP240.Variante({
    Digito(23, AgenciaDigito, ' '),
    Digito(36, ContaDigito, ' '),
    Texto(38, 20, NossoNumeroImpresso),
    Codigo(58, 1, [](const TTitulo& t) {
        // Every kind of title not listed, the simple one included, goes as "1".
        return CodigoDe(t.CaracTitulo, {{tcVinculada, "2"}, {tcCaucionada, "3"}, {tcDescontada, "4"}}, "1");
    }),
    Zeros(60, 1),
    Codigo(61, 1, [](const TCedente& c) { return c.ResponEmissao == tbCliEmite ? "2" : "1"; }),
    Zeros(62, 1),
    Fixo(107, "02"),
    Data(110, ddmmaaaa, [](const TTitulo& t) { return t.DataProcessamento.Data; }),
    Codigo(118, 1, [](const TTitulo& t) { return t.DataMoraJuros.Vazia() ? "0" : "1"; }),
    Data(119, ddmmaaaa, DataMoraJuros),
    Centavos(127, 15, {"juros", [](const TTitulo& t) { return t.DataMoraJuros.Vazia() ? TMoeda() : t.ValorMoraJuros; }}),
    Codigo(142, 1, [](const TTitulo& t) { return !t.TemDesconto() ? "0" : t.DataDesconto.Vazia() ? "3" : "1"; }),
    Texto(196, 25, SeuNumeroOuDocumento),
    Codigo(221, 3, Protesto),
    Codigo(224, 1, CodigoBaixa),
    Texto(225, 3, [](const TRemessa& r) {
        // Left blank when there is no write-off date; 30 days give "030".
        return r.Titulo.DataBaixa.Vazia() ? "" : NumeroDeLargura(DistanciaDaBaixa(r), 3, DistanciaDaBaixa.Nome);
    }),
});
// Here 60 and 62 carry real codes where the older record has zeros, and the number at 230 depends
// on the kind of title.
constexpr TRegistro SegmentoPNovo = SegmentoP.Variante({
    Fixo(60, "1"),
    Codigo(62, 1, CodigoDistribuicao),
    Numero(230, 10, [](const TTitulo& t) { return CodigoDe(t.CaracTitulo, {{tcSimples, "805076"}, {tcDescontada, "603015"}}); }),
    Fixo(240, "1"),
});

constexpr TRegistro SegmentoQ = SegmentoQ240.Variante({
    Codigo(18, 1, PessoaSacado),
    Texto(74, 40, RuaSacado),
    Zeros(154, 16),
    Brancos(170, 40),
});

/// The fine always goes as an amount, cut at the centavo.
constexpr TRegistro SegmentoRNovo = SegmentoR240.Variante({
    Fixo(66, "1"),
    Centavos(75, 15, {"multa", [](const TTitulo& t) {
        // With MultaEmValor on, PercentualMulta already holds an amount and is sent as it is.
        // Otherwise 2% of 199.99 is 3.9998, which goes as 3.99.
        return t.MultaEmValor ? t.PercentualMulta : t.ValorDocumento.Percentual(t.PercentualMulta, 2, TArredondamento::Corte);
    }}),
});
constexpr TRegistro SegmentoR = SegmentoRNovo.Variante({Zeros(180, 28), Brancos(208, 33)});

constexpr TRegistro TrailerLote = TrailerLoteComTotal.Variante({Zeros(116, 8)});

// Two fields are each read from overlapping or equal columns: 38 to 45 are the number, and 38 to
// 47 the same number with the NC that ConfereNC tests. Columns 59 to 73 fill both NumeroDocumento
// and SeuNumero. The movement "AB" is not numeric, so its kind is set here by hand.
constexpr TColuna SegmentoT[] = {
    Le(16, 2, [](TTitulo& t, std::string_view codigo) { if (codigo == "AB") t.OcorrenciaOriginal.Tipo = toRetornoEmTransito; }),
    Le(38, 8, GuardaNossoNumero),
    Le(38, 10, TBancoBanrisul::ConfereNC),
    Le(58, 1, GuardaCarteira),
    Le(59, 15, GuardaAparado<&TTitulo::NumeroDocumento>),
    Le(59, 15, GuardaAparado<&TTitulo::SeuNumero>),
    Le(133, 56, GuardaSacado240),
    Le(214, 10, GuardaMotivosPreenchidos),
};
// clang-format on

void LeLote(TRetorno& retorno) {
    const TLinha header = retorno.Header(), lote = retorno.PrimeiroDetalhe();
    const std::string agencia = lote.Texto(54, 5), conta = lote.Texto(60, 12),
                      documento = SemPontuacao(lote.Cru(20, 14));
    // Compares the file's payee with the configured one, so it has to come before AssumeCedente
    // hands over the file's data.
    retorno.VerificaCedenteRetorno({.Agencia = agencia, .Conta = conta, .CNPJCPF = documento});
    // The kind of person and the name come from the file header, the rest from the batch line. Any
    // kind other than 1 counts as a company.
    retorno.AssumeCedente({.TipoInscricao = header.Inteiro(18, 1) == 1 ? pFisica : pJuridica,
                           .CNPJCPF = documento,
                           .Nome = header.Texto(73, 30),
                           .Agencia = agencia,
                           .AgenciaDigito = lote.Texto(59, 1),
                           .Conta = conta,
                           .ContaDigito = lote.Texto(72, 1),
                           .Convenio = lote.Texto(34, 13)});
    // T is listed twice: the shared columns first, then this bank's own, which refine them.
    retorno.LeSegmentos({{'T', SegmentoT240}, {'T', SegmentoT}, {'U', SegmentoU240}});
}

}  // namespace

void TBancoBanrisul::MontaHeaderCnab240(TRemessa& remessa) const {
    remessa.Escreve(HeaderArquivo);
    remessa.Escreve(LeiauteNovo(*this) ? HeaderLoteNovo : HeaderLote);
}

void TBancoBanrisul::MontaSegmentosCnab240(TTitulo& titulo, TRemessa& remessa) const {
    remessa.Escreve(LeiauteNovo(*this) ? SegmentoPNovo : SegmentoP);
    remessa.Escreve(SegmentoQ);
    // The R segment exists only for the fine, so a title without one gets just P and Q.
    if (titulo.TemMulta()) remessa.Escreve(LeiauteNovo(*this) ? SegmentoRNovo : SegmentoR);
}

void TBancoBanrisul::MontaTrailerCnab240(TRemessa& remessa) const {
    // The trailer follows the batch version, while the headers and segments follow the file
    // version. Both have to be raised to get the newer records throughout.
    remessa.Escreve(LayoutVersaoLote > 59 ? TrailerLoteComTotal : TrailerLote);
    remessa.Escreve(TrailerArquivo240);
}

void TBancoBanrisul::LerRetornoCnab240(TRetorno& retorno) const {
    const TLinha header = retorno.Header();
    ExigeDoBancoEntreAspas(retorno, header.Inteiro(1, 3) == Numero);
    retorno.Motor.DataArquivo = header.Data(144, ddmmaaaa);
    retorno.Motor.NumeroArquivo = header.Inteiro(158, 6);
    // The credit date is taken once for the whole file, from 200 to 207 of the first line after
    // the header.
    retorno.Motor.DataCreditoLanc = retorno.PrimeiroDetalhe().Data(200, ddmmaaaa);
    try {
        if (retorno.TemDetalhes()) LeLote(retorno);
    } catch (const TErro& erro) {
        // Keeps the error type and puts the file and bank before the original message. Only errors
        // from LeLote pass through here; the bank check above reports its own.
        throw TErro(Junta("Não foi possível realizar a leitura do arquivo de retorno ",
                          ArquivoEBanco(retorno, " do(a) "), "\r\n", erro.what()));
    }
}

}  // namespace torvic::boleto
