/*
 * Writes and reads this bank's CNAB 400 files. On the way out, the detail method first settles the
 * two instruction codes on the title, because the Detalhe record copies them as they stand. On the
 * way in, the bank number is checked, LeCedente works out the agency and code from a field of
 * varying width and compares them with the configured payee, and then the detail lines are read.
 */
#include "boleto/banks/banrisul/banrisul.h"

#include "boleto/banks/comum/leitura.h"
#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

/// Nothing for zero, which this bank wants in blanks.
std::string SeHouver(TMoeda valor, int casas, std::size_t largura, std::string_view campo) {
    // With two places and a width of 12, 12.34 becomes "000000001234". The same helper serves
    // rates and days: a fine of 2% with one place and a width of 3 gives "020".
    return valor == 0 ? "" : NumeroDeLargura(ComCasasImplicitas(valor, casas), largura, campo);
}

// clang-format off
constexpr TFonteTexto AgenciaECodigo{"código do cedente", [](const TCedente& c) {
    // Four digits of agency and nine of code fill the 13 columns, at 27 in the header and at 18 in
    // each detail.
    return Junta(Primeiros(Aparado(c.Agencia), 4), SoDigitos(c.CodigoCedente));
}};

constexpr TRegistro Header = HeaderSimples400.Variante({
    Fixo(1, 26, "01REMESSA"),
    Numero(27, 13, AgenciaECodigo),
});

// The ten digits at 63 are the number and its NC. Amounts that go through SeHouver are text
// columns, not numeric ones, so that a zero can stay blank.
constexpr TRegistro Detalhe = Detalhe400.Variante({
    Brancos(2, 16),
    Numero(18, 13, AgenciaECodigo),
    Numero(63, 10, NossoNumeroImpresso),
    Texto(73, 32, Mensagem<1>),
    Codigo(108, 1, [](const TTitulo& t) { return CodigoDe(t.CaracTitulo, {{tcVinculada, "C"}, {tcVendor, "F"}}, "1"); }),
    Brancos(143, 5),
    Codigo(148, 2, [](const TCedente& c) { return CodigoDe(c.ResponEmissao, {{tbBancoEmite, "06"}, {tbBancoReemite, "04"}}, "08"); }),
    Texto(157, 2, Instrucao1).ADireita().SemCorte(),
    Texto(159, 2, Instrucao2).ADireita().SemCorte(),
    Digito(161, [](const TTitulo& t) { return t.Textos->CodigoMoraJuros; }, '0'),
    Texto(162, 12, [](const TTitulo& t) { return SeHouver(t.ValorMoraJuros, 2, 12, "juros"); }),
    Data(174, ddmmaa, DataDesconto).Enchendo(' '),
    Texto(180, 13, [](const TTitulo& t) { return SeHouver(t.ValorDesconto, 2, 13, "desconto"); }),
    Texto(193, 13, [](const TTitulo& t) { return SeHouver(t.ValorIOF, 2, 13, "IOF"); }),
    Texto(206, 13, [](const TTitulo& t) { return SeHouver(t.ValorAbatimento, 2, 13, "abatimento"); }),
    Texto(235, 35, NomeSacado),
    Brancos(270, 5),
    Texto(275, 40, EnderecoSacado),
    Brancos(315, 7),
    Texto(322, 3, [](const TTitulo& t) { return SeHouver(t.MultaEmPercentual(), 1, 3, "multa"); }),
    Numero(325, 2, {"dias para os juros", [](const TTitulo& t) { return t.DiasAte(t.DataMoraJuros); }}),
    ZerosADireita(327, 8, CEPSacado),
    Texto(370, 2, [](const TTitulo& t) { return SeHouver(t.DiasAteProtesto(), 0, 2, "dias de protesto"); }),
}).EmMaiusculas();

constexpr TRegistro Trailer = Trailer400.Variante({Centavos(28, 13, ValorTotalLote)});

// All ten digits at 63 are kept in the title, NC included, which is why NumeroEmitido cuts the
// number back to eight. ConfereNC then tests the same ten columns.
constexpr TColuna Retorno[] = {
    Le(38, 25, &TTitulo::SeuNumero),
    Le(63, 10, GuardaNossoNumeroDe<10>),
    Le(63, 10, TBancoBanrisul::ConfereNC),
    Le(153, 13, &TTitulo::ValorDocumento),
    Le(176, 13, &TTitulo::ValorDespesaCobranca),
    Le(189, 13, &TTitulo::ValorOutrasDespesas),
    Le(228, 13, &TTitulo::ValorAbatimento),
    Le(241, 13, &TTitulo::ValorDesconto),
    Le(254, 13, &TTitulo::ValorRecebido),
    Le(267, 13, &TTitulo::ValorMoraJuros),
    Le(280, 13, &TTitulo::ValorOutrosCreditos),
    Le(296, ddmmaa, &TTitulo::DataCredito),
    Le(383, 10, [](TTitulo& t, std::string_view motivos) {
        // The columns at 383 are taken as reasons only for occurrences 3, 16 and 18; for others
        // they are ignored. The test needs CodigoLido, so Ocorrencia400 has to be applied before
        // this table.
        if (EstaNaLista(t.OcorrenciaOriginal.CodigoLido, "3 16 18")) GuardaMotivosPreenchidos(t, motivos);
    }),
};
// clang-format on

void LeCedente(TRetorno& retorno) {
    const TLinha header = retorno.Header();
    // Twelve digits are an agency of three and a code of nine.
    const int digitosDaAgencia = header.Texto(27, 4).size() + header.Texto(31, 9).size() == 12 ? 3 : 4;
    // The short agency is padded so that it can be compared with a four-digit one. "123456789012"
    // splits into agency 0123 and code 456789012, read from column 30; with 13 digits the code
    // starts at 31.
    const std::string agencia = ZerosAEsquerda(header.Texto(27, digitosDaAgencia), 4);
    const std::string codigo = header.Texto(27 + digitosDaAgencia, 9);
    const TCedente& cedente = retorno.Motor.Cedente;
    // Both parts must match the configured digits exactly, unless the payee is to be taken from
    // the file.
    if (!retorno.Motor.LeCedenteRetorno &&
        (agencia != SoDigitos(cedente.Agencia) || codigo != SoDigitos(cedente.CodigoCedente))) {
        throw TErro("Agência\\Conta do arquivo inválido");
    }
    // The payee's code is handed over as Conta. The document, the digits and the agreement are not
    // read from this header, so they are passed empty.
    retorno.AssumeCedente({.CNPJCPF = "",
                           .Nome = header.Texto(47, 30),
                           .Agencia = agencia,
                           .AgenciaDigito = "",
                           .Conta = codigo,
                           .ContaDigito = "",
                           .Convenio = ""});
}

}  // namespace

void TBancoBanrisul::MontaHeaderCnab400(TRemessa& remessa) const {
    remessa.Escreve(Header);
}

void TBancoBanrisul::MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const {
    // 23 is "do not protest", 09 "protest" and 18 "charge the fine".
    if (titulo.DiasAteProtesto() == 0) titulo.Textos->Instrucao1 = "23";
    // This runs after the test for zero days, which replaces any instruction with "23". With days
    // to protest, a code the caller gave stays, and only a blank one becomes "09".
    if (Aparado(titulo.Textos->Instrucao1).empty()) titulo.Textos->Instrucao1 = "09";
    // The caller's own second instruction wins over "18", even when the title has a fine. Both
    // changes stay in the title after the line is written.
    if (titulo.TemMulta() && Aparado(titulo.Textos->Instrucao2).empty()) titulo.Textos->Instrucao2 = "18";
    // Detalhe reads the two instructions at 157 and 159, so they must be settled by now.
    remessa.Escreve(Detalhe);
}

void TBancoBanrisul::MontaTrailerCnab400(TRemessa& remessa) const {
    remessa.Escreve(Trailer);
}

void TBancoBanrisul::LerRetornoCnab400(TRetorno& retorno) const {
    const TLinha header = retorno.Header();
    ExigeDoBancoEntreAspas(retorno, header.Inteiro(77, 3) == Numero);
    retorno.Motor.DataArquivo = header.Data(95, ddmmaa);
    retorno.Motor.NumeroArquivo = header.Inteiro(386, 9);
    // Runs before the details, so a file of another payee is refused before any title is read. It
    // also runs for a file that has no details.
    LeCedente(retorno);
    retorno.LeDetalhes("1", {Ocorrencia400, Retorno});
}

}  // namespace torvic::boleto
