/*
 * Builds and reads the bank's CNAB 240 files from tables of columns, where a record starts from a
 * shared layout and Variante gives the columns that differ here. A shipment gets the file header
 * and the lot header, then segments P, Q and R for a title. A return goes the other way: the
 * header is checked against the bank number and the payee, the payee's data are taken over, and
 * only then are the T and U segments read into titles.
 */
#include "boleto/banks/sicredi/sicredi.h"

#include "boleto/banks/comum/leitura.h"
#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TFonteTexto EmissaoEDistribuicao{"emissão do boleto", [](const TCedente& c) {
    return CodigoDe(c.ResponEmissao, {{tbCliEmite, "22"}, {tbBancoEmite, "11"}, {tbBancoReemite, "41"}, {tbBancoNaoReemite, "52"}});
}};

/// The code and the days of protest, or else of credit-bureau registration.
constexpr TFonteTexto Protesto{[](const TRemessa& r) {
    // The field is one code and two digits of days. Five days to protest give "105"; no protest
    // and ten days to the credit-bureau date give "810"; a wait under three days leaves "300".
    std::string campo = "300";
    if (const int dias = r.Titulo.DiasAteProtesto()) {
        campo = "1" + NumeroDeLargura(dias, 2, "dias de protesto");
    } else if (const int espera = r.Titulo.DiasAte(r.Titulo.DataNegativacao); espera >= 3) {
        campo = "8" + NumeroDeLargura(espera, 2, "dias de negativação");
    }
    // Codes 75 and 76 take a title off the credit bureau. Just the first character changes and the
    // days stay, so "810" becomes "910".
    if (EstaNaLista(CodigoRemessa(r), "75 76")) campo[0] = '9';
    return campo;
}};

constexpr TRegistro HeaderArquivo = HeaderArquivo240.Variante({
    Brancos(33, 20),
    Brancos(58, 1),
    Digito(72, DigitoAgenciaConta, ' '),
    Fixo(167, "01600"),
    Brancos(192, 20),
}).EmMaiusculas();

// Agency and account sit one column further right than in HeaderArquivo: the blanks start at 34
// and 59 here, at 33 and 58 there.
constexpr TRegistro HeaderLote = HeaderLote240.Variante({
    Brancos(34, 20),
    Brancos(59, 1),
    Digito(72, ContaDigito, ' '),
    Digito(73, DigitoAgenciaConta, ' '),
}).EmMaiusculas();

constexpr TRegistro SegmentoP = SegmentoP240.Variante({
    Brancos(23, 1),
    Codigo(36, 1, ContaDigito),
    ZerosADireita(38, 20, NossoNumeroImpresso),
    Fixo(58, "1"),
    Codigo(61, 2, EmissaoEDistribuicao),
    Brancos(106, 1),
    Codigo(118, 1, CodigoMoraJurosOuPorDia),
    Data(119, ddmmaaaa, DataMoraJuros),
    Codigo(142, 1, CodigoTipoDesconto),
    Data(143, ddmmaaaa, [](const TRemessa& r) {
        // The date goes out just for the two kinds that run up to a fixed date; another kind gets
        // an empty date, even if the title has one.
        const TTipoDesconto tipo = r.Titulo.TipoDesconto;
        return tipo == tdValorFixoAteData || tipo == tdPercentualAteData ? DataDescontoFormatada(r) : TData();
    }),
    Codigo(221, 3, Protesto),
    Fixo(224, "1060"),
}).EmMaiusculas();

constexpr TRegistro SegmentoQ = SegmentoQ240.Variante({
    Codigo(18, 1, PessoaSacado),
    Texto(34, 40, NomeSacado).SemAcentos(),
    Texto(74, 40, [](const TTitulo& t) {
        const TSacado& s = *t.Sacado;
        return std::string(Aparado(Junta(s.Logradouro, s.Numero.empty() ? "" : ", ", s.Numero)));
    }),
    Texto(114, 15, BairroSacado).SemAcentos(),
    Texto(137, 15, CidadeSacado).SemAcentos(),
    Texto(152, 2, UFSacado).ADireita(),
    Codigo(154, 1, PessoaAvalistaOuZero),
    Texto(170, 40, NomeAvalista).SemAcentos(),
}).EmMaiusculas();

/// The third discount is of the second one's kind.
constexpr TRegistro SegmentoR = SegmentoRComMensagens.Variante({
    Codigo(18, 1, CodigoTipoDesconto2),
    Data(19, ddmmaaaa, DataDesconto2Formatada),
    Centavos(27, 15, ValorDesconto2),
    Codigo(42, 1, CodigoTipoDesconto2),
    Data(43, ddmmaaaa, [](const TTitulo& t) { return t.ValorDesconto3 > 0 ? t.DataDesconto3 : TData(); }),
    Centavos(51, 15, ValorDesconto3),
    Fixo(66, "2"),
    Centavos(75, 15, MultaEmPercentual),
}).EmMaiusculas();

// Columns 38 to 46 hold the number, with the check digit in 46. LerNossoNumeroCompleto decides
// between all nine characters and the first eight; the digit is also read on its own.
constexpr TColuna SegmentoT[] = {
    Le(38, 9, [](TTitulo& t, std::string_view numero) {
        GuardaNossoNumeroDe<9>(t, Primeiros(numero, t.MotorBoleto->LerNossoNumeroCompleto ? 9 : 8));
    }),
    Le(46, 1, GuardaDigitoLido),
    Le(58, 1, GuardaCarteira),
    Le(59, 15, GuardaAparado<&TTitulo::NumeroDocumento>),
    Le(106, 25, GuardaAparado<&TTitulo::SeuNumero>),
    Le(133, 56, GuardaSacado240),
    Le(214, 10, GuardaMotivosPreenchidos),
};

// Stands after SegmentoU240 in the list of LerRetornoCnab240, because it falls back on the title's
// DataOcorrencia when the credit day is blank.
constexpr TColuna CreditoEmBranco[] = {
    Le(146, 2, [](TTitulo& t, std::string_view dia) { if (Aparado(dia).empty()) t.DataCredito = t.DataOcorrencia; }),
};
// clang-format on

}  // namespace

void TBancoSicredi::MontaHeaderCnab240(TRemessa& remessa) const {
    remessa.Escreve(HeaderArquivo);
    remessa.Escreve(HeaderLote);
}

void TBancoSicredi::MontaSegmentosCnab240(TTitulo&, TRemessa& remessa) const {
    remessa.Escreve(SegmentoP);
    remessa.Escreve(SegmentoQ);
    remessa.Escreve(SegmentoR);
}

void TBancoSicredi::LerRetornoCnab240(TRetorno& retorno) const {
    const TLinha header = retorno.Header();
    ExigeDoBancoEntreAspas(retorno, header.Inteiro(1, 3) == Numero);
    TCedenteDoRetorno lido = LeDoisHeaders240(retorno);
    lido.Agencia = header.Texto(54, 4);
    lido.AgenciaDigito = header.Texto(58, 1);
    lido.CodigoCedente = header.Texto(33, 5);
    // The payee's code stands in for the account here. Both optionals are dereferenced, so the
    // lines that set them must come first.
    retorno.VerificaCedenteRetorno(
        {.Agencia = *lido.Agencia, .Conta = *lido.CodigoCedente, .ContaEhCodigoCedente = true});
    lido.TipoInscricao = header.Inteiro(18, 1) == 1 ? pFisica : pJuridica;
    lido.CNPJCPF = header.Texto(19, 14);
    // Ten leading zeros leave four digits at most, too few for a CPF or CNPJ, so the document
    // counts as not given.
    if (lido.CNPJCPF->starts_with("0000000000")) lido.CNPJCPF.reset();
    retorno.AssumeCedente(lido);
    retorno.LeSegmentos(
        {{'T', SegmentoT240}, {'T', ContaDoSegmentoT}, {'T', SegmentoT}, {'U', SegmentoU240}, {'U', CreditoEmBranco}});
}

}  // namespace torvic::boleto
