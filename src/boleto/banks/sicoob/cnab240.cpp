/*
 * Writes and reads Sicoob's CNAB 240 files. The records are constant tables of columns, given by
 * start and width, that begin from common ones and state what differs for this bank; small
 * functions supply values that need a decision. A remittance is a file header and a lot header,
 * four segments per title, then the two trailers. A return is checked for the bank and the payee
 * before its T, U and W segments are read into titles.
 */
#include "boleto/banks/sicoob/sicoob.h"

#include "base/cp1252.h"
#include "boleto/banks/comum/leitura.h"
#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TFonteTexto Emissao{"emissão do boleto", [](const TCedente& c) {
    return CodigoDe(c.ResponEmissao, {{tbCliEmite, "2"}, {tbBancoEmite, "1"}, {tbBancoReemite, "3"}, {tbBancoNaoReemite, "4"}});
}};

/// The code and the days of protest or of credit-bureau registration.
constexpr TFonteTexto Protesto{[](const TRemessa& r) {
    const TTitulo& t = r.Titulo;
    // Credit-bureau registration has its own count of days, so the type must be looked at before
    // the count is tested.
    const int dias = t.TipoProtesto == tprNegativar ? t.DiasDeNegativacao : t.DiasDeProtesto;
    // Without days the three columns are filled by this constant. It is built as a std::string
    // because both returns of the lambda must have the same type.
    if (dias <= 0) return std::string("300");
    // One digit of code and two of days: five working days of protest give "105", ten days to
    // registration give "810". Calendar and working days share the "1".
    return CodigoDe(t.TipoProtesto, {{tprProtestarCorridos, "1"}, {tprProtestarUteis, "1"}, {tprNegativar, "8"}},
                    r.Banco.CodigoDiasProtesto(t)) + NumeroDeLargura(dias, 2, "dias de protesto");
}};

constexpr TFonteTexto MensagemCorrida{[](const TTitulo& t) {
    std::string texto;
    for (const std::string& linha : t.Textos->Mensagem) texto += linha;
    // A line break inside a fixed-width record would split it, so breaks are removed after the
    // lines are joined.
    std::erase_if(texto, [](char c) { return c == '\r' || c == '\n'; });
    return texto;
}};

constexpr TRegistro HeaderArquivo = HeaderArquivo240.Variante({
    Texto(33, 20, Convenio).SemCorte(),
    Digito(72, DigitoAgenciaConta, ' '),
    Zeros(167, 5),
    Brancos(192, 20),
});

constexpr TRegistro HeaderLote = HeaderLote240.Variante({Brancos(34, 20), Brancos(73, 1)});

// The columns from 38 to 62 touch one another, for example 38 + 9 = 47 and 48 + 2 = 50, so
// widening one overwrites the next. The check digit is calculated only when the title has an
// issued number. A blank modality goes out as "02". The interest amount is zeroed when
// CodigoMoraJuros gives "0", so that code and amount cannot disagree.
constexpr TRegistro SegmentoP = SegmentoP240.Variante({
    Numero(38, 9, NossoNumero),
    Digito(47, [](const TRemessa& r) { return r.Titulo.NumeroEmitido().empty() ? "" : DigitoNossoNumero(r); }, '0'),
    Numero(48, 2, ParcelaOuUm),
    Numero(50, 2, {"modalidade", [](const TCedente& c) { return Aparado(c.Modalidade).empty() ? "02" : c.Modalidade; }}),
    Fixo(52, 6, "4"),
    Texto(58, 1, Carteira).SemCorte(),
    Fixo(59, 2, "0"),
    Codigo(61, 1, Emissao),
    Codigo(62, 1, IndicadorEmissaoBanco),
    Brancos(106, 1),
    Centavos(127, 15, {"juros", [](const TRemessa& r) { return CodigoMoraJuros(r) == "0" ? TMoeda() : r.Titulo.ValorMoraJuros; }}),
    Codigo(142, 1, CodigoTipoDesconto),
    Codigo(221, 3, Protesto),
    Fixo(224, 4, "0"),
    Numero(230, 10, {"operação", [](const TCedente& c) { return SoDigitos(c.Operacao); }}),
});

constexpr TRegistro SegmentoQ = SegmentoQ240.Variante({
    Codigo(18, 1, PessoaPeloDocumento),
    Texto(154, 1, PessoaAvalistaComDocumento),
    Texto(170, 30, NomeAvalista),
    Brancos(200, 10),
});

constexpr TRegistro SegmentoR = SegmentoRComMensagens.Variante({
    Codigo(18, 1, CodigoTipoDesconto2),
    Data(19, ddmmaaaa, DataDesconto2Formatada),
    Centavos(27, 15, ValorDesconto2),
    Data(200, ddmmaaaa, [](const TTitulo& t) { return t.DataLimitePagamento; }),
});

// The columns run to the end of the record: 18, then 19 to 218 for the message, then 22 blanks
// from 219 to 240.
constexpr TRegistro SegmentoS = Segmento("S", {Fixo(18, "3"), Texto(19, 200, MensagemCorrida), Brancos(219, 22)});

constexpr TColuna SegmentoT[] = {
    Le(40, 7, GuardaNossoNumero),
    Le(47, 1, GuardaDigitoLido),
    Le(58, 1, GuardaCarteira),
    Le(59, 15, &TTitulo::NumeroDocumento),
    Le(106, 25, GuardaAparado<&TTitulo::SeuNumero>),
    Le(133, 56, [](TTitulo& t, std::string_view sacado) {
        // Must come before the test below, which depends on the Pessoa stored from this same
        // stretch of the line.
        GuardaSacado240(t, sacado);
        if (t.Sacado->Pessoa == pOutras) t.Sacado->CNPJCPF.clear();
    }),
    Le(214, 2, [](TTitulo& t, std::string_view codigo) {
        // The two columns at 214 are also the first of the ten read next as reasons; they count as
        // a settlement code just for occurrences 6, 9 and 17. CodigoLido is not set in this list,
        // so it has to be filled before the list is applied.
        if (EstaNaLista(t.OcorrenciaOriginal.CodigoLido, "6 9 17")) t.Informe->CodigoLiquidacao = DeCp1252(codigo);
    }),
    Le(214, 10, GuardaMotivos),
};
// clang-format on

void ConfereCedente(const TCedenteDoRetorno& lido, const TCedente& cedente) {
    // The checks stop at the first difference: document, then agency, then account.
    if (!MesmoDocumento(*lido.CNPJCPF, cedente.CNPJCPF)) throw TErro("CNPJ\\CPF do arquivo inválido");
    if (!MesmoNumero(*lido.Agencia, cedente.Agencia)) {
        throw TErro(Junta("Agencia do arquivo ", *lido.Agencia, " inválida, config ", SoDigitos(cedente.Agencia)));
    }
    // Account and digit are joined on both sides before comparing, so 1234 with digit 5 matches
    // 12345 however the two parts were divided.
    const std::string conta = SoDigitos(cedente.Conta + cedente.ContaDigito);
    if (!MesmoNumero(*lido.Conta + *lido.ContaDigito, conta)) {
        throw TErro(Junta("Conta do arquivo ", *lido.Conta, " inválida, config ", conta));
    }
}

}  // namespace

void TBancoSicoob::MontaHeaderCnab240(TRemessa& remessa) const {
    remessa.Escreve(HeaderArquivo);
    remessa.Escreve(HeaderLote);
}

void TBancoSicoob::MontaSegmentosCnab240(TTitulo&, TRemessa& remessa) const {
    // The order here is the order in the file. The segments take the title from the remittance, as
    // Protesto does with r.Titulo, which is why the title parameter has no name.
    for (const TRegistro* segmento : {&SegmentoP, &SegmentoQ, &SegmentoR, &SegmentoS}) remessa.Escreve(*segmento);
}

void TBancoSicoob::MontaTrailerCnab240(TRemessa& remessa) const {
    // The lot lies inside the file, so its trailer comes first, the reverse of the headers.
    remessa.Escreve(TrailerLoteComTotal);
    remessa.Escreve(TrailerArquivo240);
}

void TBancoSicoob::LerRetornoCnab240(TRetorno& retorno) const {
    retorno.ExigeDoBanco(retorno.Header().Inteiro(1, 3) == Numero);
    const TCedenteDoRetorno lido = LeDoisHeaders240(retorno);
    // A return without details ends here, before the payee is compared or replaced.
    if (!retorno.TemDetalhes()) return;
    TCedente& cedente = retorno.Motor.Cedente;
    // Either the motor's payee is replaced by the one in the file, or it must match it; a mismatch
    // throws before a title is read.
    retorno.Motor.LeCedenteRetorno ? retorno.AssumeCedente(lido) : ConfereCedente(lido, cedente);
    cedente.Conta = std::string(SemZerosAEsquerda(cedente.Conta));
    // Three lists apply to the T segment: the common one, the account, then this bank's. SegmentoT
    // goes last because it relies on the occurrence code read earlier.
    retorno.LeSegmentos(
        {{'T', SegmentoT240}, {'T', ContaDoSegmentoT}, {'T', SegmentoT}, {'U', SegmentoU240}, {'W', SegmentoW240}});
}

}  // namespace torvic::boleto
