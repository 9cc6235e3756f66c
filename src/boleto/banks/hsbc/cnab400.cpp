/*
 * Writes the CNAB 400 remittance of bank 399 and reads its return. Writing takes the shared header
 * and detail layouts and replaces the columns that differ here, after refusing titles that are
 * unregistered or have no number. Reading tells from the header whether the file is of the CNR
 * kind, checks the account holder or adopts the one in the file, and then picks the column table
 * for that kind.
 */
#include "boleto/banks/hsbc/hsbc.h"

#include "boleto/banks/comum/leitura.h"
#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

/// The abatement that is granted or cancelled, or else the fine in the form that the first instruction asks for.
std::string AbatimentoOuMulta(const TRemessa& remessa) {
    const TTitulo& titulo = remessa.Titulo;
    // The abatement and the fine share the same thirteen columns, so under codes 4 and 5 an
    // abatement displaces the fine.
    if (titulo.ValorAbatimento > 0 && EstaNaLista(CodigoRemessa(remessa), "4 5")) {
        return NumeroDeLargura(ComCasasImplicitas(titulo.ValorAbatimento, 2), 13, "abatimento");
    }
    // With two implied decimals a fine of 2% becomes 0200.
    const auto taxa = [&] { return NumeroDeLargura(ComCasasImplicitas(titulo.MultaEmPercentual(), 2), 4, "multa"); };
    const auto valor = [&] { return NumeroDeLargura(ComCasasImplicitas(titulo.MultaEmReais(), 2), 10, "multa"); };
    const auto dias = [&] {
        return NumeroDeLargura(DistanciaDoVencimento(titulo, titulo.DataMoraJuros), 3, "dias para a multa");
    };
    // Each form adds up to thirteen characters: 6 + 4 + 3 for 15, 16, 73 and 74, and 10 + 3 for 22
    // and 24. With no fine the switch runs on 0 and gives thirteen zeros, as does an instruction
    // that is not listed.
    switch (titulo.TemMulta() ? ComoInteiro(titulo.Textos->Instrucao1) : 0) {
        case 15:
        case 16: return Junta(FormataData(titulo.DataMoraJuros, ddmmaa), taxa(), "   ");
        case 22: return valor() + dias();
        case 24: return valor() + "000";
        case 73:
        case 74: return Junta("      ", taxa(), dias());
        default: return std::string(13, '0');
    }
}

// clang-format off
constexpr TFonteTexto ContaComDigito{"conta", [](const TRemessa& r) { return Conta(r) + ContaDigito(r); }};

// ContaComDigito fills seven columns, five for the account and two for its check digits, which the
// return reader takes apart again at 38 and 43.
constexpr TRegistro Header = HeaderSimples400.Variante({
    Zeros(27, 1),
    Numero(28, 4, Agencia),
    Fixo(32, "55"),
    Numero(34, 4, Agencia),
    Numero(38, 7, ContaComDigito),
    Fixo(101, "01600BPI  LANCV08"),
});

// The one discount goes out twice, into the date and amount pairs at 74 and 91.
constexpr TRegistro Detalhe = Detalhe400.Variante({
    Fixo(2, "02"),
    Zeros(18, 1),
    Numero(19, 4, Agencia),
    Fixo(23, "55"),
    Numero(25, 4, Agencia),
    Numero(29, 7, ContaComDigito),
    Codigo(63, 11, NossoNumeroImpresso),
    Data(74, ddmmaa, DataDescontoDesde2000),
    Centavos(80, 11, ValorDesconto),
    Data(91, ddmmaa, DataDescontoDesde2000),
    Centavos(97, 11, ValorDesconto),
    Fixo(108, "1"),
    Fixo(150, "N"),
    Codigo(206, 13, [](const TRemessa& r) { return AbatimentoOuMulta(r); }),
    Texto(275, 38, [](const TRemessa& r) { return RuaJuntoAoNumero(r) + r.Titulo.Sacado->Complemento; }),
    Brancos(313, 2),
    Numero(327, 8, CEPEmDuasPartes),
    Texto(352, 39, NomeAvalista),
    Codigo(391, 1, [](const TCedente& c) { return c.ResponEmissao == tbCliEmite ? " " : "S"; }),
    Texto(392, 2, [](const TTitulo& t) {
        return t.DataProtesto.Vazia() ? "" : NumeroDeLargura(DistanciaDoVencimento(t, t.DataProtesto), 2, "dias de protesto");
    }),
    Fixo(394, "9"),
}).EmMaiusculas();

constexpr TColuna Retorno[] = {
    Le(108, 1, GuardaCarteira),
    Le(153, 13, &TTitulo::ValorDocumento),
    Le(176, 13, &TTitulo::ValorDespesaCobranca),
    Le(228, 13, &TTitulo::ValorAbatimento),
    Le(241, 13, &TTitulo::ValorDesconto),
    Le(254, 13, &TTitulo::ValorRecebido),
    Le(267, 13, &TTitulo::ValorMoraJuros),
    Le(1, 400, GuardaMotivos400),
};

constexpr TColuna RetornoCSB[] = {
    Le(38, 25, &TTitulo::SeuNumero),
    Le(127, 11, TBancoHSBC::GuardaNumero),
};

// Here the credit date comes with the title, and so the reader skips the one in the header.
constexpr TColuna RetornoCNR[] = {
    Le(63, 13, GuardaNossoNumeroDe<13>),
    Le(83, ddmmaa, &TTitulo::DataCredito),
    Le(117, 6, &TTitulo::SeuNumero),
};
// clang-format on

void ExigeIgual(bool igual, std::string_view campo, std::string_view informado, std::string_view esperado) {
    // As ConfereCedente passes them, Informado is the value of the configured holder and Esperado
    // the one in the file.
    if (!igual) throw TErro(Junta(campo, " do arquivo inválido\r\rInformado = ", informado, "\rEsperado = ", esperado));
}

void ConfereCedente(TLinha header, std::string_view documento, const TCedente& cedente) {
    if (!documento.empty() && !MesmoDocumento(documento, cedente.CNPJCPF)) throw TErro("CNPJ\\CPF do arquivo inválido");
    const std::string codigo = SoDigitos(cedente.CodigoCedente), agencia = SoDigitos(cedente.Agencia);
    // Compared as numbers, 00000012345 and 12345 agree. The -1 stands for a field that cannot be
    // read, which no code made of digits can equal.
    ExigeIgual(ComoInteiro(header.Cru(109, 11), -1) == ComoInteiro(codigo), "Cedente", codigo, header.Texto(109, 11));
    // The agency is compared as text, so leading zeros count.
    ExigeIgual(header.Texto(28, 4) == agencia, "Agencia", agencia, header.Texto(28, 4));
    const std::int64_t conta = ComoInteiro(cedente.Conta), contaLida = ComoInteiro(header.Cru(38, 5), -1);
    ExigeIgual(contaLida == conta, "Conta", std::to_string(conta), std::to_string(contaLida));
}

}  // namespace

void TBancoHSBC::MontaHeaderCnab400(TRemessa& remessa) const {
    remessa.Escreve(Header);
}

void TBancoHSBC::MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const {
    if (!EhRegistrada(titulo.Carteira))
        throw TErro("Campo carteira (" + titulo.Carteira + "): só a carteira CSB tem remessa");
    // CampoNossoNumeroImpresso would pad an empty number to 00000 and give it a check digit like a
    // real one.
    if (titulo.NossoNumero.empty()) throw TErro("Campo nosso número não informado");
    remessa.Escreve(Detalhe);
}

void TBancoHSBC::LerRetornoCnab400(TRetorno& retorno) const {
    const TLinha header = retorno.Header(), detalhe = retorno.PrimeiroDetalhe();
    TMotorBoleto& motor = retorno.Motor;
    retorno.ExigeDoBanco(header.Inteiro(77, 3) == Numero);
    const bool cnr = header.Texto(12, 15) == "COBRANCA CNR";
    motor.DataArquivo = header.Data(95, ddmmaa);
    motor.NumeroArquivo = header.Inteiro(389, 5);
    if (!cnr) motor.DataCreditoLanc = header.Data(120, ddmmaa);

    const int inscricao = detalhe.Inteiro(2, 2);
    // Any other type leaves the document empty, and ConfereCedente then skips that comparison.
    const std::string documento =
        inscricao == 11 || inscricao == 14 ? DocumentoDoDetalhe(detalhe, inscricao == 11) : "";
    // This comes before the test for details, so that a file without titles is still checked
    // against the holder.
    if (!motor.LeCedenteRetorno) ConfereCedente(header, documento, motor.Cedente);
    if (!retorno.TemDetalhes()) return;
    retorno.AssumeCedente({.TipoInscricao = inscricao == 11 ? pFisica : pJuridica,
                           .CNPJCPF = cnr ? std::nullopt : std::optional(documento),
                           .Nome = header.Texto(47, 30),
                           .Agencia = header.Texto(28, 4),
                           .AgenciaDigito = "",
                           .Conta = header.Texto(38, 5),
                           .ContaDigito = header.Texto(43, 2)});
    retorno.LeDetalhes("1", {Ocorrencia400, Retorno, cnr ? TColunas(RetornoCNR) : TColunas(RetornoCSB)});
}

}  // namespace torvic::boleto
