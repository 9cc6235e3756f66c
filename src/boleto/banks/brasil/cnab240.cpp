/*
 * Writes and reads Banco do Brasil's CNAB 240. A remessa takes the two headers, then segments P, Q
 * and R for each title, then the two trailers, all as variants of the interbank records except the
 * batch trailer, which is used as it is. A return is read header first, because the length of the
 * convênio found with it decides where the title's number lies in segment T. The rules for the
 * number itself come from TBancoBrasil, so both directions agree with the printed slip.
 */
#include "boleto/cnab/cnab240.h"

#include "boleto/banks/brasil/brasil.h"
#include "boleto/banks/comum/leitura.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

/// The file versions that the bank takes, each with its batch version. Any other is written as the first.
constexpr std::pair<int, int> Versoes[] = {{30, 20}, {40, 30}, {80, 40}, {82, 41}, {83, 42}, {84, 43}, {87, 45}};

// File and batch headers both take their version from this pair, which keeps them consistent: 84
// goes with 43, and an unlisted 50 is written as 30 with 20.
std::pair<int, int> VersoesDe(const TRemessa& r) {
    const auto* par = std::ranges::find(Versoes, r.Banco.LayoutVersaoArquivo, &std::pair<int, int>::first);
    return par == std::end(Versoes) ? Versoes[0] : *par;
}

constexpr TFonteTexto NumeroDoTitulo{
    "nosso número", [](const TRemessa& r) {
        const TTitulo& t = r.Titulo;
        // Must be tested before the number is formatted, since FormataNossoNumero throws on an
        // empty one. In these carteiras a title that the payee does not issue may go without a
        // number, and one made of zeros counts as none.
        if (r.Cedente.ResponEmissao != tbCliEmite && EstaNaLista(t.Carteira, "11 31 51 12 15 17") &&
            SemZerosAEsquerda(t.NossoNumero).empty()) {
            return std::string(20, '0');
        }
        // A short number fills twelve columns, eleven digits and the check digit; a long one fills
        // seventeen and has no digit.
        return TBancoBrasil::FormataNossoNumero(t) + (TBancoBrasil::NumeroLongo(t) ? "" : DigitoNossoNumero(r));
    }};

// Keeps the title's own code only where its carteira allows it, and falls back to 7 otherwise.
// Code 1 with carteira 11 stays 1, with carteira 17 it becomes 7; code 5 is kept for 31 and 51
// alone.
constexpr TFonteTexto CodigoDaCarteira{[](const TRemessa& r) {
    const std::string tipo = r.Titulo.CaracTitulo == tcDiretaEspecial ? "7" : CodigoCaracTitulo(r);
    const std::string_view carteiras = tipo == "1" ? "11 12 31 51" : tipo == "5" ? "31 51" : "11 17 31 51";
    return EstaNaLista(r.Titulo.Carteira, carteiras) ? tipo : "7";
}};

constexpr TFonteTexto EmissaoEDistribuicao{[](const TCedente& c) {
    return CodigoDe(c.ResponEmissao, {{tbBancoEmite, "11"}, {tbBancoReemite, "41"}, {tbBancoNaoReemite, "52"}}, "22");
}};

// DM becomes 02. A kind that is not in the list is passed on as given, so a title may also bring
// the bank's two digits directly.
constexpr TFonteTexto Especie{[](const TTitulo& t) {
    return Traduz(t.EspecieDoc,
                  "CH=01 DM=02 DMI=03 DS=04 DSI=05 DR=06 LC=07 NCC=08 NCE=09 NCI=10 NCR=11 NP=12 NPR=13 TM=14 TS=15 "
                  "NS=16 RC=17 FAT=18 ND=19 AP=20 ME=21 PC=22",
                  t.EspecieDoc);
}};

/// A discount without a date is one per day of early payment.
constexpr TFonteTexto TipoDeDesconto{[](const TRemessa& r) {
    return r.Titulo.TemDesconto() && r.Titulo.DataDesconto.Vazia() ? "3" : CodigoDesconto(r);
}};

/// The code and two digits of days.
constexpr TFonteTexto Protesto{[](const TTitulo& t) -> std::string {
    const int dias = t.TipoProtesto == tprNegativar ? t.DiasDeNegativacao : t.DiasDeProtesto;
    if (dias <= 0 || t.TipoProtesto == tprNaoProtestar) return "300";
    // The result always has three characters: five working days give 205, and a negative listing
    // after ten days gives 810. Other types take their first digit from the kind of days.
    return CodigoDe(t.TipoProtesto, {{tprProtestarCorridos, "1"}, {tprProtestarUteis, "2"}, {tprNegativar, "8"}},
                    t.TipoDiasProtesto == dcUteis ? "2" : "1") +
           NumeroDeLargura(dias, 2, "dias de protesto");
}};

// A further discount gets a date only if it has a value and falls after the one before it. The
// third is compared with the second, not with the first; a date that fails is left empty.
TData DataSeguinte(TMoeda desconto, TData data, TData anterior) {
    return desconto > 0 && data > anterior ? data : TData();
}

// clang-format off
constexpr TRegistro HeaderArquivo = HeaderArquivo240.Variante({
    Numero(33, 9, Convenio),
    Fixo(42, "0014"),
    Numero(46, 2, Carteira),
    Numero(48, 3, Modalidade),
    Brancos(51, 2),
    Brancos(72, 1),
    Texto(73, 30, NomeCedente).SemAcentos().EmMaiusculas(),
    Fixo(103, 30, "BANCO DO BRASIL"),
    Numero(164, 3, [](const TRemessa& r) { return VersoesDe(r).first; }),
    Zeros(167, 5),
    Zeros(192, 20),
    Texto(223, 6, [](const TRemessa& r) { return VersoesDe(r).first == 30 ? "CSP000" : ""; }),
});

constexpr TRegistro HeaderLote = HeaderLote240.Variante({
    Numero(14, 3, [](const TRemessa& r) { return VersoesDe(r).second; }),
    Numero(34, 9, Convenio),
    Fixo(43, "0014"),
    Numero(47, 2, Carteira),
    Numero(49, 3, Modalidade),
    Brancos(52, 2),
    Brancos(73, 1),
});

// The deadline for payment at 225 goes out only with an entry, code 01; other orders leave it
// blank. The number takes all twenty columns from 38, with its check digit inside them when it has
// one.
constexpr TRegistro SegmentoP = SegmentoP240.Variante({
    Texto(38, 20, NumeroDoTitulo).SemCorte(),
    Codigo(58, 1, CodigoDaCarteira),
    Codigo(61, 2, EmissaoEDistribuicao),
    Brancos(106, 1),
    Texto(107, 2, Especie),
    Codigo(118, 1, CodigoMoraJurosOuPorDia),
    Codigo(142, 1, TipoDeDesconto),
    Codigo(221, 3, Protesto),
    Fixo(224, "0"),
    Texto(225, 3, [](const TRemessa& r) { return CodigoRemessa(r) == "01" ? TBancoBrasil::PrazoDePagamento(r.Titulo) : ""; }),
});

constexpr TRegistro SegmentoQ = SegmentoQ240.Variante({
    Codigo(154, 1, [](const TTitulo& t) {
        const TSacadoAvalista& avalista = t.Sacado->SacadoAvalista;
        return avalista.Pessoa == pJuridica ? "2" : avalista.CNPJCPF.empty() ? "0" : "1";
    }),
});

constexpr TRegistro SegmentoR = SegmentoR240.Variante({
    Codigo(18, 1, TipoDeDesconto),
    Data(19, ddmmaaaa, [](const TTitulo& t) { return DataSeguinte(t.ValorDesconto2, t.DataDesconto2, t.DataDesconto); }),
    Centavos(27, 15, ValorDesconto2),
    Codigo(42, 1, TipoDeDesconto),
    Data(43, ddmmaaaa, [](const TTitulo& t) { return DataSeguinte(t.ValorDesconto3, t.DataDesconto3, t.DataDesconto2); }),
    Centavos(51, 15, ValorDesconto3),
    Texto(100, 40, Mensagem<1>),
    Zeros(200, 32),
});

constexpr TRegistro TrailerArquivo = TrailerArquivo240.Variante({Brancos(30, 6)});
// clang-format on

/// The twenty columns from 38 begin with the convênio, except for a number of 17 free digits.
void NossoNumeroRetornoCnab240(TTitulo& titulo, std::string_view campo) {
    const std::size_t convenio = TBancoBrasil::ConvenioDe(titulo).size();
    // A convênio of six has eleven digits and a check digit, or those seventeen.
    if (convenio == 6 && Aparado(campo).size() > 12) return GuardaNossoNumero(titulo, Primeiros(campo, 17));
    if (convenio > 7) return GuardaNossoNumero(titulo, Aparado(campo));
    // Short convênios are filled with zeros to 4 or 6 digits, just as FormataNossoNumero writes
    // them.
    const std::size_t prefixo = convenio <= 4 ? 4 : convenio <= 6 ? 6 : 7;
    // Checked for the eleven-digit form alone, as a number of 17 has no check digit to compare.
    if (convenio < 7) TBancoBrasil::ConfereNumeroCurto(titulo, Primeiros(campo, 12));
    titulo.Informe->ConvenioDoRegistro = Primeiros(campo, prefixo);
    // Takes what follows the convênio: seven digits from column 5 for a convênio of up to four,
    // five from column 7 for one of five or six, and ten from column 8 for one of seven.
    GuardaNossoNumero(titulo, Trecho(campo, prefixo + 1, (convenio == 7 ? 17 : 11) - prefixo));
}

constexpr TColuna SegmentoT[] = {
    Le(58, 1, GuardaCarteira),
    Le(38, 20, NossoNumeroRetornoCnab240),
    Le(59, 15, &TTitulo::NumeroDocumento),
    Le(214, 10, GuardaMotivosPreenchidos),
};
constexpr TColuna SegmentoU[] = {Le(16, 2, &TInformeDoBanco::CodigoLiquidacao)};

}  // namespace

void TBancoBrasil::MontaHeaderCnab240(TRemessa& remessa) const {
    remessa.Escreve(HeaderArquivo);
    remessa.Escreve(HeaderLote);
}

void TBancoBrasil::MontaSegmentosCnab240(TTitulo& titulo, TRemessa& remessa) const {
    // The headers state one carteira for the whole file, so a title of another cannot go in it.
    // The comparison is of text: 17 and 017 count as different.
    if (const std::string& doArquivo = motor_.ListadeBoletos.front().Carteira; titulo.Carteira != doArquivo) {
        throw TErro("Campo carteira (" + titulo.Carteira + ") difere da carteira do arquivo (" + doArquivo + ")");
    }
    remessa.Escreve(SegmentoP);
    remessa.Escreve(SegmentoQ);
    remessa.Escreve(SegmentoR);
}

void TBancoBrasil::MontaTrailerCnab240(TRemessa& remessa) const {
    remessa.Escreve(TrailerLote240);
    remessa.Escreve(TrailerArquivo);
}

void TBancoBrasil::LerRetornoCnab240(TRetorno& retorno) const {
    // The header zero-fills the convênio, whose length places the title's number: only the payee's own shows it.
    const std::string lido(SemZerosAEsquerda(retorno.Header().Texto(33, 9)));
    // If the payee's convênio is 0123456 and the header yields 123456, the two are the same
    // number, but six digits in place of seven would cut the title's number at the wrong column.
    LeHeader240(retorno, MesmoNumero(lido, Cedente().Convenio) ? std::string(Cedente().Convenio) : lido);
    // Segment T passes through three sets of columns, the interbank ones, the account and the
    // bank's own. The header has to be read before them, since the column for the number depends
    // on the convênio.
    retorno.LeSegmentos(
        {{'T', SegmentoT240}, {'T', ContaDoSegmentoT}, {'T', SegmentoT}, {'U', SegmentoU240}, {'U', SegmentoU}});
}

}  // namespace torvic::boleto
