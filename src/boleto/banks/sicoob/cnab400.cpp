/*
 * Writes and reads Sicoob's CNAB 400 files. Header and detail are constant column tables built on
 * common ones, and the detail is written once per title. Reading first puts the file's date,
 * number and credit date on the motor, then may take the payee from the first detail, and last
 * goes through the details to fill the titles.
 */
#include "boleto/banks/sicoob/sicoob.h"

#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TFonteTexto MensagemCorrida{[](const TTitulo& t) {
    std::string texto;
    // Lines are trimmed one by one and joined without a separator, since the message has a single
    // 40-column field.
    for (const std::string& linha : t.Textos->Mensagem) texto += Aparado(linha);
    return texto;
}};

constexpr TRegistro Header = HeaderSimples400.Variante({
    Fixo(12, 15, "COBRANÇA"),
    Texto(27, 4, Agencia).ADireita().SemCorte(),
    Digito(31, AgenciaDigito, ' '),
    Numero(32, 9, CodigoCedente),
    Texto(47, 30, NomeCedente).ADireita(),
    Fixo(80, 15, "BANCOOBCED"),
    Numero(101, 7, NumeroArquivo),
});

// Columns are start and width, and from 4 to 78 they leave no gap: 18 + 4 = 22, 23 + 8 = 31, 63 +
// 11 = 74. Agency and digit appear twice, at 18 and at 143, with a missing digit written as '0'
// the first time and as a blank the second. The issuer code is "2" when the client issues the
// boleto and "1" in the remaining cases.
constexpr TRegistro Detalhe = Detalhe400.Variante({
    Texto(4, 14, DocumentoCedente).ADireita(),
    Numero(18, 4, Agencia),
    Digito(22, AgenciaDigito, '0'),
    Numero(23, 8, Conta),
    Digito(31, ContaDigito, ' '),
    Zeros(32, 6),
    Texto(38, 25, [](const TTitulo& t) { return Aparado(t.SeuNumero); }),
    Numero(63, 11, NossoNumero),
    Codigo(74, 1, DigitoNossoNumero),
    Numero(75, 2, ParcelaOuUm),
    Zeros(77, 2),
    Zeros(86, 16),
    Codigo(106, 1, [](const TCedente& c) { return c.ResponEmissao == tbCliEmite ? "2" : "1"; }),
    Numero(107, 2, Modalidade),
    Texto(111, 10, [](const TTitulo& t) { return Aparado(t.NumeroDocumento); }),
    Numero(143, 4, Agencia),
    Digito(147, AgenciaDigito, ' '),
    Codigo(150, 1, [](const TTitulo& t) { return t.Aceite == acAceito ? "1" : "0"; }),
    Escalado(161, 6, 4, ValorMoraJuros),
    Escalado(167, 6, 4, MultaEmPercentual),
    Codigo(173, 1, IndicadorEmissaoBanco),
    Data(174, ddmmaa, DataDesconto),
    Fixo(193, "9"),
    Zeros(194, 25),
    Texto(275, 37, RuaENumeroSacado),
    Texto(312, 15, BairroSacado),
    Texto(352, 40, MensagemCorrida),
    Numero(392, 2, DiasDeProtesto),
}).EmMaiusculas();

// The bank's number is read as seven digits at 67, though the remittance writes eleven at 63: both
// end at column 73, so these are the last seven.
constexpr TColuna Retorno[] = {
    Le(38, 25, &TTitulo::SeuNumero),
    Le(67, 7, GuardaNossoNumero),
    Le(74, 1, GuardaDigitoLido),
    Le(86, 3, GuardaCarteira),
    Le(176, ddmmaa, &TTitulo::DataCredito),
    Le(182, 7, &TTitulo::ValorDespesaCobranca),
    Le(189, 13, &TTitulo::ValorOutrasDespesas),
};
// clang-format on

}  // namespace

void TBancoSicoob::MontaHeaderCnab400(TRemessa& remessa) const {
    remessa.Escreve(Header);
}

void TBancoSicoob::MontaDetalheCnab400(TTitulo& titulo, TRemessa& remessa) const {
    // Checked before writing, so a title without a carteira leaves no detail in the remittance.
    if (titulo.Carteira.empty()) throw TErro("Carteira Inválida.\r\n");
    remessa.Escreve(Detalhe);
}

void TBancoSicoob::LerRetornoCnab400(TRetorno& retorno) const {
    const TLinha header = retorno.Header(), detalhe = retorno.PrimeiroDetalhe();
    TMotorBoleto& motor = retorno.Motor;
    motor.DataArquivo = header.Data(95, ddmmaa);
    motor.NumeroArquivo = header.Inteiro(101, 7);
    motor.DataCreditoLanc = detalhe.Data(111, ddmmaa);
    // The payee is replaced only when the motor asks for it and there is a detail to read it from;
    // otherwise the configured one stays.
    if (motor.LeCedenteRetorno && retorno.TemDetalhes()) {
        // 1 means a natural person; any other value is taken as a company.
        retorno.AssumeCedente({.TipoInscricao = detalhe.Inteiro(2, 2) == 1 ? pFisica : pJuridica,
                               .CNPJCPF = detalhe.Texto(4, 14),
                               .Nome = header.Texto(32, 8),
                               .Agencia = detalhe.Texto(18, 4),
                               .AgenciaDigito = detalhe.Texto(22, 1),
                               .Conta = detalhe.Texto(23, 8),
                               .ContaDigito = detalhe.Texto(31, 1)});
    }
    // Applies the four lists to records of type "1". The positions given to ContaDoRegistro are
    // those used above for the agency, 18 with width 4, and the account, 23 with width 8.
    retorno.LeDetalhes("1", {Ocorrencia400, Valores400, Retorno, ContaDoRegistro(18, 4, 23, 8)});
}

}  // namespace torvic::boleto
