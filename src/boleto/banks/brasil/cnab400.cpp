/*
 * Writes and reads the bank's 400-column files from tables that give each field its position,
 * width and source. A file sent has a header and one detail per title, followed by a fine and
 * deadline record when the instruction is 01. A return has its header checked first, then its
 * details read through lists of columns. A convênio of more than six characters uses a second
 * layout, derived from the first with Variante, so a change to a base record reaches its variants
 * unless they replace that field.
 */
#include "boleto/cnab/cnab400.h"

#include "base/cp1252.h"
#include "boleto/banks/brasil/brasil.h"
#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// The header, the details and the reading of a return each choose their layout by this test, so
// they must ask it of the same cedente. It goes by length, not by value: 0123456 counts as seven
// digits.
bool ConvenioLongo(const TCedente& cedente) {
    return Aparado(cedente.Convenio).size() > 6;
}

// When this holds, the detail sends 0 as the number and a blank check digit. Carteira 17 goes out
// with the title's own number under tbCliEmite and with 0 under any other ResponEmissao.
bool BancoNumera(const TRemessa& r) {
    return EstaNaLista(r.Titulo.Carteira, r.Cedente.ResponEmissao == tbCliEmite ? "11 31 51" : "11 31 51 12 15 17");
}

bool TemInstrucao88(const TTitulo& t) {
    return t.Textos->Instrucao1 == "88" || t.Textos->Instrucao2 == "88";
}

/// Protest after three, four or five days is an instruction of its own, which takes no count of days.
bool ProtestoCurto(const TTitulo& t) {
    return t.DiasAteProtesto() >= 3 && t.DiasAteProtesto() <= 5;
}

// The order of the cases decides. An 88 in either instruction sends Instrucao1 as it stands; after
// that, zero days sends 07 even over a filled instruction. With no instruction given, 4 days sends
// 4, and 10 days sends 06 with the count left to DiasDaInstrucao.
constexpr TFonteTexto PrimeiraInstrucao{"instrução 1", [](const TTitulo& t) -> std::string {
                                            if (TemInstrucao88(t)) return t.Textos->Instrucao1;
                                            if (t.DiasAteProtesto() == 0) return "07";
                                            if (!Aparado(t.Textos->Instrucao1).empty()) return t.Textos->Instrucao1;
                                            return ProtestoCurto(t) ? std::to_string(t.DiasAteProtesto()) : "06";
                                        }};

// Must stay in step with PrimeiraInstrucao: 4 days gives blanks because the instruction already
// says it, while 10 days gives 10. Days of negativação win over everything else, and under 88 the
// count is the DiasDeProtesto field, not DiasAteProtesto().
constexpr TFonteTexto DiasDaInstrucao{[](const TTitulo& t) -> std::string {
    if (t.DiasDeNegativacao > 0) return NumeroDeLargura(t.DiasDeNegativacao, 2, "dias de negativação");
    if (TemInstrucao88(t)) return NumeroDeLargura(t.DiasDeProtesto, 2, "dias de protesto");
    if (t.DiasAteProtesto() == 0 || ProtestoCurto(t)) return "  ";
    return NumeroDeLargura(t.DiasAteProtesto(), 2, "dias de protesto");
}};

// The cuts let the text fill 40 columns at most: 21 + 5 for " CNPJ" + 14 digits, or 25 + 4 for "
// CPF" + 11. The name is cut in CP1252, where a character is one byte, so an accented letter
// counts once and is not split.
constexpr TFonteTexto MensagemOuAvalista{[](const TTitulo& t) -> std::string {
    if (!t.Textos->Mensagem.empty()) return t.Textos->Mensagem.front();
    const TSacadoAvalista& avalista = t.Sacado->SacadoAvalista;
    if (avalista.CNPJCPF.empty()) return {};
    const bool empresa = avalista.Pessoa == pJuridica;
    return Junta(DeCp1252(Primeiros(ParaCp1252(avalista.NomeAvalista, ' '), empresa ? 21 : 25)),
                 empresa ? " CNPJ" : " CPF", NumeroDoDocumento(avalista.CNPJCPF, "CNPJ/CPF do avalista"));
}};

constexpr TFonteTexto TipoDeCobranca{[](const TRemessa& r) -> std::string {
    if (!EstaNaLista(r.Titulo.Carteira, "11 17")) return {};
    return CodigoDe(r.Cedente.CaracTitulo, {{tcVinculada, "02VIN"}, {tcDescontada, "04DSC"}, {tcVendor, "08VDR"}});
}};

constexpr TFonteTexto NumeroDoTitulo{"nosso número", [](const TRemessa& r) {
                                         return BancoNumera(r) ? "0" : TBancoBrasil::FormataNossoNumero(r.Titulo);
                                     }};
constexpr TFonteTexto MarcaDeAvalista{
    [](const TTitulo& t) { return t.Sacado->SacadoAvalista.CNPJCPF.empty() ? " " : "A"; }};
constexpr TFonteTexto Prazo{[](const TTitulo& t) { return TBancoBrasil::PrazoDePagamento(t); }};

// clang-format off
constexpr TRegistro Header = Header400.Variante({
    Numero(27, 4, Agencia),
    Digito(31, AgenciaDigito, ' '),
    Numero(32, 8, Conta),
    Digito(40, ContaDigito, ' '),
    Numero(41, 6, Convenio),
    Numero(101, 7, NumeroArquivo),
    Brancos(108, 287),
});

constexpr TRegistro HeaderConvenio7 = Header.Variante({
    Zeros(41, 6),
    Numero(130, 7, Convenio),
});

constexpr TRegistro Detalhe = Detalhe400.Variante({
    Numero(18, 4, Agencia),
    Digito(22, AgenciaDigito, ' '),
    Numero(23, 8, Conta),
    Digito(31, ContaDigito, ' '),
    Texto(32, 6, Convenio).ADireita().SemCorte(),
    Numero(63, 11, NumeroDoTitulo),
    Codigo(74, 1, [](const TRemessa& r) { return BancoNumera(r) ? " " : DigitoNossoNumero(r); }),
    Zeros(75, 4),
    Codigo(82, 1, MarcaDeAvalista),
    Numero(86, 3, Modalidade),
    Zeros(89, 13),
    Texto(102, 5, TipoDeCobranca),
    Numero(107, 2, Carteira),
    Brancos(147, 1),
    Codigo(148, 2, [](const TTitulo& t) { return Traduz(t.EspecieDoc, "DM=01 NP=02 NS=03 RC=05 LC=08 DS=12 ND=13", "00"); }),
    Numero(157, 2, PrimeiraInstrucao),
    Codigo(174, 6, DataDescontoOu777777),
    Codigo(219, 2, [](const TTitulo& t) { return CodigoDe(t.Sacado->Pessoa, {{pFisica, "01"}, {pJuridica, "02"}}, "00"); }),
    Texto(235, 37, NomeSacado),
    Brancos(272, 3),
    Texto(275, 40, [](const TTitulo& t) {
        return Junta(Aparado(t.Sacado->Logradouro), ", ", Aparado(t.Sacado->Numero), ", ", Aparado(t.Sacado->Complemento));
    }),
    Texto(315, 12, [](const TTitulo& t) { return Aparado(t.Sacado->Bairro); }),
    Texto(327, 8, CEPSacado).ADireita().SemCorte(),
    Texto(335, 15, [](const TTitulo& t) { return Aparado(t.Sacado->Cidade); }),
    Texto(352, 40, MensagemOuAvalista),
    Codigo(392, 2, DiasDaInstrucao),
}).EmMaiusculas();

// The convênio takes one more column and the number grows from 11 to 17, so columns 32 to 94 are
// laid out again without a gap. The number now covers column 74, where the shorter layout has its
// check digit; the avalista mark moves from 82 to 88 and the modality from 86 to 92.
constexpr TRegistro ComConvenio7(const TRegistro& detalhe) {
    return detalhe.Variante({
        Fixo(1, "7"),
        Texto(32, 7, Convenio).ADireita().SemCorte(),
        Texto(39, 25, SeuNumero),
        Numero(64, 17, NumeroDoTitulo),
        Zeros(81, 4),
        Brancos(85, 3),
        Codigo(88, 1, MarcaDeAvalista),
        Brancos(89, 3),
        Numero(92, 3, Modalidade),
    });
}

/// Instruction 39 carries the new deadline in place of the discount date.
constexpr TRegistro AlteraPrazo = Detalhe.Variante({
    Zeros(157, 4),
    Codigo(174, 3, Prazo),
    Zeros(177, 3),
});
constexpr TRegistro DetalheConvenio7 = ComConvenio7(Detalhe);
constexpr TRegistro AlteraPrazoConvenio7 = ComConvenio7(AlteraPrazo);

// The widths add up to 400, so a field that grows must take its columns from the blanks at 26. A
// title without a fine still gets this record, with 9 at column 4.
constexpr TRegistro MultaEPrazo(400, {
    Fixo(1, "599"),
    Codigo(4, 1, [](const TRemessa& r) { return r.Titulo.TemMulta() ? UnidadeDaMulta(r) : "9"; }),
    Data(5, ddmmaa, DataMultaFormatada),
    Centavos(11, 12, MultaComoInformada),
    Codigo(23, 3, Prazo),
    Brancos(26, 369),
    Numero(395, 6, Sequencia),
});
// clang-format on

template <bool Convenio7>
void GuardaLiquidacaoEMotivo(TTitulo& titulo, std::string_view motivo) {
    // Works from the occurrence's code, so Ocorrencia400 has to stay ahead of this column in the
    // list given to LeDetalhes.
    const TOcorrencia& ocorrencia = titulo.OcorrenciaOriginal;
    const std::string& codigo = ocorrencia.CodigoLido;
    if (EstaNaLista(codigo, "5-8 15 46")) {
        titulo.Informe->CodigoLiquidacao = Convenio7 ? codigo : SemZerosAEsquerda(codigo);
        titulo.Informe->DescricaoLiquidacao = ocorrencia.Descricao();
    }
    if (EstaNaLista(codigo, Convenio7 ? "2-10" : "2-10 85-99")) GuardaMotivo(titulo, motivo);
}

/// The header zero-fills a convênio of four digits to six, so only the number itself shows that seven of its eleven
/// digits are the title's.
void GuardaNumeroDoConvenio6(TTitulo& titulo, std::string_view numero) {
    // Convênio 001234 becomes 1234, so 12340000567 keeps its last seven digits, 0000567. A
    // convênio of five or six digits, or a number that does not start with it, takes the width
    // CalculoTamanhoNossoNumero gives for the carteira.
    const std::string curto = ZerosAEsquerda(SemZerosAEsquerda(TBancoBrasil::ConvenioDe(titulo)), 4);
    const int largura = curto.size() == 4 && numero.starts_with(curto)
                            ? 7
                            : titulo.MotorBoleto->Banco->CalculoTamanhoNossoNumero(titulo.Carteira, {});
    GuardaNossoNumero(titulo, Ultimos(numero, largura));
}

// clang-format off
constexpr TColuna Retorno[] = {
    Le(18, 4, &TInformeDoBanco::AgenciaDoRegistro),
    Le(23, 8, &TInformeDoBanco::ContaDoRegistro),
    Le(107, 2, GuardaCarteira),
    Le(176, ddmmaa, &TTitulo::DataCredito),
    Le(182, 7, &TTitulo::ValorDespesaCobranca),
    Le(189, 13, &TTitulo::ValorOutrasDespesas),
};

// Column 63 is read twice: 11 characters are the number alone, and 12 take in the check digit that
// follows it at 74.
constexpr TColuna RetornoConvenio6[] = {
    Le(32, 6, &TInformeDoBanco::ConvenioDoRegistro),
    Le(38, 25, &TTitulo::SeuNumero),
    Le(63, 11, GuardaNumeroDoConvenio6),
    Le(63, 12, TBancoBrasil::ConfereNumeroCurto),
    Le(81, 2, GuardaLiquidacaoEMotivo<false>),
};

constexpr TColuna RetornoConvenio7[] = {
    Le(39, 25, &TTitulo::SeuNumero),
    Le(64, 7, &TInformeDoBanco::ConvenioDoRegistro),
    Le(71, 10, GuardaNossoNumero),
    Le(87, 2, GuardaLiquidacaoEMotivo<true>),
};
// clang-format on

}  // namespace

void TBancoBrasil::MontaHeaderCnab400(TRemessa& remessa) const {
    remessa.Escreve(ConvenioLongo(Cedente()) ? HeaderConvenio7 : Header);
}

void TBancoBrasil::MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const {
    if (!TodoDigitos(titulo.Carteira)) throw TErro("Campo carteira (" + titulo.Carteira + ") deve ser um número");
    const bool convenio7 = ConvenioLongo(Cedente());
    if (!convenio7 && NumeroLongo(titulo)) {
        throw TErro("Campo nosso número de 17 dígitos não cabe na remessa CNAB400 de um convênio de 6 dígitos");
    }
    const std::string codigo = CodigoRemessa(remessa);
    // Returns before MultaEPrazo, because this variant already carries the deadline at 174, in the
    // detail itself.
    if (codigo == "39") return remessa.Escreve(convenio7 ? AlteraPrazoConvenio7 : AlteraPrazo);
    remessa.Escreve(convenio7 ? DetalheConvenio7 : Detalhe);
    if (codigo == "01") remessa.Escreve(MultaEPrazo);
}

void TBancoBrasil::LerRetornoCnab400(TRetorno& retorno) const {
    const TLinha header = retorno.Header();
    TMotorBoleto& motor = retorno.Motor;
    retorno.ExigeDoBanco(header.Inteiro(77, 3) == Numero);
    motor.DataArquivo = header.Data(95, ddmmaa);
    motor.NumeroArquivo = header.Inteiro(101, 7);
    const std::string agencia = header.Texto(27, 4), conta = header.Texto(32, 8);
    retorno.VerificaCedenteRetorno({.Agencia = agencia, .Conta = conta});
    if (motor.LeCedenteRetorno) {
        // Zeros at 41 to 46 mean a seven-digit convênio, which a return has at 150.
        const std::string convenio = header.Inteiro(41, 6) != 0 ? header.Texto(41, 6) : header.Texto(150, 7);
        retorno.AssumeCedente({.Nome = header.Texto(47, 30),
                               .Agencia = agencia,
                               .AgenciaDigito = header.Texto(31, 1),
                               .Conta = conta,
                               .ContaDigito = header.Texto(40, 1),
                               .CodigoCedente = convenio,
                               .Convenio = convenio});
    }
    // Asked only after AssumeCedente has been given the convênio from the header, since that
    // convênio decides which columns are read.
    if (ConvenioLongo(Cedente())) {
        retorno.LeDetalhes("17", {Ocorrencia400, Valores400, Retorno, RetornoConvenio7});
    } else {
        retorno.LeDetalhes("1", {Ocorrencia400, Valores400, Retorno, RetornoConvenio6});
    }
}

}  // namespace torvic::boleto
