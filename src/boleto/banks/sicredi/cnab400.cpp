/*
 * Writes and reads the bank's CNAB 400 files through tables of fixed columns. A title gives one
 * detail record, in the registered or the unregistered form, and then up to five optional ones:
 * messages, one or two of informative lines, guarantor and second discount. On the way back the
 * header is checked for bank and payee before the details are read. A return line is read in two
 * steps: Retorno fills the common fields, then GuardaConformeCarteira uses the portfolio and the
 * occurrence just read to decide on the rest.
 */
#include "boleto/banks/sicredi/sicredi.h"

#include "boleto/banks/comum/leitura.h"
#include "boleto/banks/comum/registros.h"
#include "boleto/validation/validador.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// Decides on the form of the detail record, and in the informative record on the billing letter
// and on which number identifies the title.
bool ComRegistro(const TCedente& cedente) {
    return ComoInteiro(cedente.Modalidade, 1) == 1;
}

/// "06" and the days, for a date at least three days after the due date.
std::string PrazoAutomatico(const TTitulo& titulo, TData data, std::string_view campo) {
    // Ten days give "0610"; two days, or a date before the due date, give "0000".
    const int dias = titulo.DiasAte(data);
    return dias < 3 ? "0000" : "06" + NumeroDeLargura(dias, 2, campo);
}

std::string DoCarne(const TTitulo& titulo, int numero) {
    // Gives text only for a title printed as a booklet: parcel 3 becomes "03". Otherwise the
    // columns get an empty text.
    return titulo.TipoImpressao == impCarne && numero > 0 ? NumeroDeLargura(numero, 2, "parcela") : "";
}

// Six fields must hold more than spaces before a guarantor record is written. Numero, Bairro and
// Complemento may be empty, though the record prints them too.
bool AvalistaCompleto(const TSacadoAvalista& a) {
    return std::ranges::none_of(std::array{&a.NomeAvalista, &a.CNPJCPF, &a.Logradouro, &a.CEP, &a.UF, &a.Cidade},
                                [](const std::string* campo) { return Aparado(*campo).empty(); });
}

// clang-format off
constexpr TFonteTexto TipoDeCobranca{[](const TCedente& c) { return ComRegistro(c) ? "A" : "C"; }};

/// The number and the text of one of the four lines of an informative record.
template <int Linha>
struct TLinhaInformativa {
    std::string operator()(const TRemessa& r) const {
        // Vez counts the informative records from 0 and Linha runs from 1 to 4. For Vez 1 and
        // Linha 2 the number is 6, printed as "06", and the text is at index 5.
        const int numero = 4 * r.Vez + Linha;
        return Junta(ZerosAEsquerda(numero, 2), LinhaDe(r.Titulo.Textos->Informativo, numero - 1));
    }
};

// The payee's code at 27, its document at 32, the date at 95 and the file number at 111 are in the
// same columns that the return's header is read from.
constexpr TRegistro Header = HeaderSimples400.Variante({
    Numero(27, 5, CodigoCedente),
    Numero(32, 14, DocumentoCedente),
    Brancos(47, 30),
    Data(95, aaaammdd, Hoje),
    Numero(111, 7, NumeroArquivo),
    Fixo(391, "2.00"),
});

// Columns 72 and 74 answer different questions. With a payee whose bank issues the slips and a
// title without BancoEmiteBoleto, 72 is "N" but 74 is "A"; 74 is "B" only if the payee issues them
// and the title does not say otherwise.
constexpr TRegistro Detalhe = Detalhe400.Variante({
    Fixo(2, "AA"),
    Codigo(4, 1, [](const TTitulo& t) { return t.TipoImpressao == impNormal ? "A" : "B"; }),
    Brancos(5, 12),
    Fixo(17, "A"),
    Codigo(18, 1, CodigoTipoDesconto),
    Codigo(19, 1, [](const TTitulo& t) { return t.Textos->CodigoMoraJuros == "B" ? "B" : "A"; }),
    Brancos(38, 10),
    Numero(48, 9, NossoNumeroImpresso),
    Brancos(57, 6),
    Data(63, aaaammdd, Hoje),
    Texto(71, 1, [](const TRemessa& r) {
        // The letter for the altered field goes with instruction 31 alone; other instructions
        // leave the column without one.
        return CodigoRemessa(r) == "31" ? r.Banco.LetraComplementoInstrucao(r.Titulo.OcorrenciaOriginal.CampoAlterado) : "";
    }),
    Codigo(72, 1, [](const TTitulo& t) { return t.BancoEmiteBoleto ? "S" : "N"; }),
    Codigo(74, 1, [](const TRemessa& r) { return r.Cedente.ResponEmissao != tbCliEmite || r.Titulo.BancoEmiteBoleto ? "A" : "B"; }),
    Texto(75, 2, [](const TTitulo& t) { return DoCarne(t, t.Parcela); }),
    Texto(77, 2, [](const TTitulo& t) { return DoCarne(t, t.TotalParcelas); }),
    Centavos(83, 10, ValorDescontoDiaAntecipacao),
    Centavos(93, 4, MultaEmPercentual),
    Texto(111, 10, SeuNumeroOuDocumento),
    Brancos(140, 9),
    Codigo(149, 1, CodigoEspecieDocumento),
    Codigo(150, 1, CodigoAceiteSN),
    Codigo(157, 4, [](const TTitulo& t) { return PrazoAutomatico(t, t.DataProtesto, "dias de protesto"); }),
    Codigo(193, 4, [](const TTitulo& t) { return PrazoAutomatico(t, t.DataNegativacao, "dias de negativação"); }),
    Zeros(197, 9),
    Codigo(219, 1, PessoaPeloDocumento),
    Zeros(220, 1),
    Texto(235, 40, NomeSacado).SemAcentos(),
    Texto(275, 40, [](const TTitulo& t) {
        // City and state share these 40 columns with the street, as this form has no columns of
        // their own for them. An empty number leaves two commas in a row.
        const TSacado& s = *t.Sacado;
        return Junta(s.Logradouro, ",", s.Numero, ",", s.Bairro, ",", s.Cidade, ",", s.UF);
    }).SemAcentos(),
    Zeros(315, 11),
    Brancos(326, 1),
    Zeros(335, 5),
    Texto(340, 14, DocumentoAvalista).SemCorte(),
    Texto(354, 41, NomeAvalista).SemAcentos(),
}).EmMaiusculas();

// Starts from Detalhe and gives up what belongs to registration, such as acceptance and the
// protest and credit-bureau terms. City and state move to 335 and 360, where Detalhe has the
// guarantor's document and name, so the address at 275 stops at the district.
constexpr TRegistro DetalheSemRegistro = Detalhe.Variante({
    Fixo(2, 2, "C"),
    Fixo(58, 14, "B"),
    Brancos(74, 1),
    Brancos(150, 1),
    Brancos(157, 4),
    Brancos(193, 4),
    Zeros(206, 13),
    Brancos(220, 1),
    Texto(275, 40, [](const TTitulo& t) { return Junta(t.Sacado->Logradouro, ",", t.Sacado->Numero, ",", t.Sacado->Bairro); }).SemAcentos(),
    Texto(335, 25, CidadeSacado).SemAcentos(),
    Texto(360, 2, UFSacado),
    Zeros(362, 5),
    Brancos(367, 28),
});

// The columns run without a gap: four messages of 80 from 22 to 341, and the sequence number from
// 395 to 400.
constexpr TRegistro Mensagens = TRegistro(400, {
    Fixo(1, 12, "2"),
    Numero(13, 9, NossoNumeroImpresso),
    Texto(22, 80, Mensagem<1>),
    Texto(102, 80, Mensagem<2>),
    Texto(182, 80, Mensagem<3>),
    Texto(262, 80, Mensagem<4>),
    Texto(342, 10, SeuNumeroOuDocumento),
    Brancos(352, 43),
    Numero(395, 6, Sequencia),
}).EmMaiusculas();

// A line takes 82 columns, two for its number and 80 for the text. A registered title is
// identified by the payee's own number, an unregistered one by the bank's number, padded with
// zeros to ten digits.
constexpr TRegistro Informativo = TRegistro(400, {
    Fixo(1, "5E"),
    Numero(3, 5, CodigoCedente),
    Texto(8, 10, [](const TRemessa& r) { return ComRegistro(r.Cedente) ? SeuNumeroOuDocumento(r) : ZerosAEsquerda(NossoNumeroImpresso(r), 10); }),
    Brancos(18, 1),
    Codigo(19, 1, [](const TRemessa& r) { return r.Vez == 0 ? TipoDeCobranca(r) : "A"; }),
    Texto(20, 82, TLinhaInformativa<1>{}),
    Texto(102, 82, TLinhaInformativa<2>{}),
    Texto(184, 82, TLinhaInformativa<3>{}),
    Texto(266, 82, TLinhaInformativa<4>{}),
    Brancos(348, 47),
    Numero(395, 6, Sequencia),
}).EmMaiusculas();

constexpr TRegistro Avalista = TRegistro(400, {
    Fixo(1, "6"),
    Texto(2, 15, NossoNumeroImpresso).ADireita(),
    Texto(17, 10, SeuNumeroOuDocumento),
    Zeros(27, 5),
    Numero(32, 14, DocumentoAvalista),
    Texto(46, 41, NomeAvalista).SemAcentos(),
    Texto(87, 45, [](const TTitulo& t) {
        // The parts are joined with bare commas, so an empty part still leaves its comma.
        const TSacadoAvalista& a = t.Sacado->SacadoAvalista;
        return Junta(a.Logradouro, ",", a.Numero, ",", a.Bairro, ",", a.Complemento);
    }).SemAcentos(),
    Texto(132, 20, CidadeAvalista).SemAcentos(),
    Texto(152, 8, CEPAvalista).SemCorte(),
    Texto(160, 2, UFAvalista),
    Brancos(162, 233),
    Numero(395, 6, Sequencia),
}).EmMaiusculas();

// The date has a two-digit year, so a year before 2000 is replaced by an empty date.
constexpr TRegistro SegundoDesconto = TRegistro(400, {
    Fixo(1, "7"),
    Texto(2, 15, NossoNumeroImpresso).ADireita(),
    Texto(17, 10, SeuNumeroOuDocumento),
    Numero(27, 14, DocumentoSacado),
    Numero(41, 14, DocumentoAvalista),
    Data(55, ddmmaa, [](const TTitulo& t) { return t.DataDesconto2.Ano() < 2000 ? TData() : t.DataDesconto2; }),
    Centavos(61, 13, ValorDesconto2),
    Zeros(74, 19),
    Brancos(93, 302),
    Numero(395, 6, Sequencia),
}).EmMaiusculas();

constexpr TRegistro Trailer = Trailer400.Variante({Fixo(2, "1748"), Numero(6, 5, CodigoCedente)});

// Columns 117 to 126 are read twice, into SeuNumero and NumeroDocumento. Carteira and the
// occurrence must be filled here, as GuardaConformeCarteira depends on them.
constexpr TColuna Retorno[] = {
    Le(14, 1, GuardaCarteira),
    Le(48, 9, GuardaNossoNumeroDe<9>),
    Le(56, 1, GuardaDigitoLido),
    Le(109, 2, GuardaOcorrencia),
    Le(111, ddmmaa, &TTitulo::DataOcorrencia),
    Le(117, 10, &TTitulo::SeuNumero),
    Le(117, 10, &TTitulo::NumeroDocumento),
    Le(153, 13, &TTitulo::ValorDocumento),
    Le(228, 13, &TTitulo::ValorAbatimento),
    Le(241, 13, &TTitulo::ValorDesconto),
    Le(254, 13, &TTitulo::ValorRecebido),
    Le(267, 13, &TTitulo::ValorMoraJuros),
    Le(280, 13, &TTitulo::ValorOutrosCreditos),
    Le(329, aaaammdd, &TTitulo::DataCredito),
};

// Reads the number at 48 once more, now over 15 columns and trimmed, so for a registered title
// this reading comes after the one in Retorno.
constexpr TColuna SoComRegistro[] = {
    Le(48, 15, [](TTitulo& t, std::string_view numero) { GuardaNossoNumeroDe<9>(t, Aparado(numero)); }),
    Le(147, ddmmaa, &TTitulo::Vencimento),
    Le(175, 1, [](TTitulo& t, std::string_view letra) {
        // A blank letter is looked up as "K". The title's present kind is passed along as the
        // third argument.
        t.EspecieDoc = TraduzDeVolta(letra == " " ? "K" : letra, TBancoSicredi::Especies400, t.EspecieDoc);
    }),
    Le(176, 13, &TTitulo::ValorDespesaCobranca),
    Le(189, 13, &TTitulo::ValorOutrasDespesas),
};
// clang-format on

void GuardaConformeCarteira(TTitulo& titulo, std::string_view linha) {
    const bool comRegistro = titulo.Carteira == "1" || titulo.Carteira == "A";
    if (comRegistro) LeColunas(SoComRegistro, {linha}, titulo);
    // The answer to a protest order is one character at 295, so the method ends before the
    // two-character reasons at 319 are looked at.
    if (titulo.OcorrenciaOriginal.CodigoLido == "19") return GuardaRespostaAoProtesto(titulo, Trecho(linha, 295, 1));
    // The first reason is kept for both kinds of portfolio. The eight columns after it, room for
    // four more reasons, are read for registered titles only.
    GuardaMotivo(titulo, Trecho(linha, 319, 2));
    if (comRegistro) GuardaMotivos(titulo, Trecho(linha, 321, 8));
}
// One column as wide as the line hands the whole record to the function, which cuts out its own
// pieces.
constexpr TColuna ConformeCarteira[] = {Le(1, 400, GuardaConformeCarteira)};

/// The header has the payee's code and document, and does not say which kind of document that is.
void LeCedente(TRetorno& retorno) {
    const std::string codigo = retorno.Header().Texto(27, 5), documento = retorno.Header().Texto(32, 14);
    // The code must match the payee already set on the engine, unless LeCedenteRetorno asks for
    // the payee to be taken from the file.
    if (!retorno.Motor.LeCedenteRetorno && !MesmoNumero(codigo, retorno.Motor.Cedente.CodigoCedente)) {
        throw TErro("Agencia\\Conta do arquivo inválido");
    }
    TCedenteDoRetorno lido{.TipoInscricao = pJuridica,
                           .Nome = "",
                           .Agencia = "",
                           .AgenciaDigito = "",
                           .Conta = "",
                           .ContaDigito = "",
                           .CodigoCedente = codigo};
    if (!documento.starts_with("0000000000")) {
        lido.CNPJCPF = documento;
        // A document that the CNPJ check rejects is taken as a person's. With ten leading zeros no
        // document is set and the kind stays pJuridica.
        if (!ErroValidacaoCNPJ(documento).empty()) lido.TipoInscricao = pFisica;
    }
    retorno.AssumeCedente(lido);
}

}  // namespace

void TBancoSicredi::MontaHeaderCnab400(TRemessa& remessa) const {
    remessa.Escreve(Header);
}

// The detail record comes first and the optional ones follow it in this fixed order. Messages are
// left out when the instruction is to write the title off.
void TBancoSicredi::MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const {
    remessa.Escreve(ComRegistro(Cedente()) ? Detalhe : DetalheSemRegistro);
    if (!titulo.Textos->Mensagem.empty() && titulo.OcorrenciaOriginal.Tipo != toRemessaBaixar)
        remessa.Escreve(Mensagens);
    // One record holds four lines, so five lines need the second record. Two records are the
    // limit, and a ninth line is not written.
    if (!titulo.Textos->Informativo.empty()) remessa.Escreve(Informativo, 0);
    if (titulo.Textos->Informativo.size() > 4) remessa.Escreve(Informativo, 1);
    if (AvalistaCompleto(titulo.Sacado->SacadoAvalista)) remessa.Escreve(Avalista);
    if (titulo.ValorDesconto2 > 0 && !titulo.DataDesconto2.Vazia()) remessa.Escreve(SegundoDesconto);
}

void TBancoSicredi::MontaTrailerCnab400(TRemessa& remessa) const {
    remessa.Escreve(Trailer);
}

void TBancoSicredi::LerRetornoCnab400(TRetorno& retorno) const {
    const TLinha header = retorno.Header();
    retorno.ExigeDoBanco(header.Inteiro(77, 3) == Numero);
    // Date and file number are set on the engine before LeCedente runs, so they stay set even if
    // that method throws over a wrong payee.
    retorno.Motor.DataArquivo = header.Data(95, aaaammdd);
    retorno.Motor.NumeroArquivo = header.Inteiro(111, 7);
    LeCedente(retorno);
    // Retorno has to stand before ConformeCarteira, which reads the portfolio and occurrence that
    // Retorno stores.
    retorno.LeDetalhes("1", {Retorno, ConformeCarteira});
}

}  // namespace torvic::boleto
