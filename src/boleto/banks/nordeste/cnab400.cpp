/*
 * Writes Banco do Nordeste CNAB 400 remittances from two field tables and reads the returns back
 * into titles. Reading first checks the bank number and the cedente, then fills in the motor, and
 * only then goes through the detail records with the Retorno table. Refusal reasons come as flags
 * in separate columns, so one routine receives the whole record and turns each flag into text.
 */
#include "boleto/banks/nordeste/nordeste.h"

#include "boleto/banks/comum/leitura.h"
#include "boleto/banks/comum/registros.h"

namespace torvic::boleto {
namespace {

using namespace cnab;

// clang-format off
constexpr TFonteTexto CodigoCarteira{[](const TCedente& c) {
    const bool doBanco = c.ResponEmissao == tbBancoEmite;
    // Simple collection gives 1 when the bank issues the boleto and 4 otherwise; linked collection
    // gives 2 or 5. Other kinds give I.
    return CodigoDe(c.CaracTitulo, {{tcSimples, doBanco ? "1" : "4"}, {tcVinculada, doBanco ? "2" : "5"}}, "I");
}};

constexpr TRegistro Header = HeaderSimples400.Variante({
    Numero(27, 4, Agencia),
    Zeros(31, 2),
    Numero(33, 7, Conta),
    Digito(40, ContaDigito, '0'),
    Fixo(80, 15, "B. DO NORDESTE"),
});

// The fine goes out as a whole percentage in 2 columns, cut and not rounded: 2.75 becomes 2.
// Without protest days, columns 392 and 393 carry 99 instead of zero.
constexpr TRegistro Detalhe = Detalhe400.Variante({
    Brancos(2, 16),
    Numero(18, 4, Agencia),
    Zeros(22, 2),
    Numero(24, 7, Conta),
    Digito(31, ContaDigito, '0'),
    Escalado(32, 2, 0, {"multa", [](const TTitulo& t) { return t.MultaEmPercentual().Truncada(0); }}),
    Numero(63, 7, NossoNumero).Obrigatorio(),
    Codigo(70, 1, DigitoNossoNumero),
    Zeros(71, 16),
    Centavos(87, 13, ValorDesconto),
    Codigo(108, 1, CodigoCarteira),
    Zeros(140, 7),
    Brancos(147, 1),
    Codigo(150, 1, CodigoAceiteSN),
    Texto(315, 12, [](const TTitulo& t) { return t.Sacado->Complemento; }),
    Texto(352, 40, Mensagem<1>),
    Numero(392, 2, {"dias de protesto", [](const TTitulo& t) { return t.DiasDeProtesto > 0 ? t.DiasDeProtesto : 99; }}),
    Zeros(394, 1),
}).EmMaiusculas();
// clang-format on

/// Each of the columns 280 to 356 flags one reason. In a payment, six of them hold the date of credit instead.
void GuardaMotivosOuCredito(TTitulo& titulo, std::string_view bytes) {
    // The Retorno table passes all 400 columns, so the positions below are those of the record
    // itself.
    const TLinha linha{bytes};
    // Relies on the occurrence being set already, which is why LerRetornoCnab400 lists
    // Ocorrencia400 before Retorno.
    const bool liquidado = titulo.OcorrenciaOriginal.Tipo == toRetornoLiquidado;
    if (liquidado) titulo.DataCredito = DataLegivel(linha.Cru(296, 6), ddmmaa);
    for (int coluna = 280; coluna <= 356; ++coluna) {
        // In a payment the digits of the credit date must not count as flags: 110524 has a 1 in
        // columns 296 and 297 and would otherwise report reasons 17 and 18.
        if (linha.Cru(coluna, 1) != "1" || (liquidado && coluna >= 296 && coluna <= 301)) continue;
        // Column 280 is reason 1 and column 356 is reason 77, hence the offset of 279.
        titulo.Informe->DescricaoMotivoRejeicaoComando.push_back(TBancoNordeste::DescricaoMotivoDaColuna(coluna - 279));
    }
}

// clang-format off
constexpr TColuna Retorno[] = {
    Le(38, 25, &TTitulo::SeuNumero),
    Le(63, 7, GuardaNossoNumero),
    Le(70, 1, ConfereDigitoNossoNumero),
    Le(108, 1, GuardaCarteira),
    Le(153, 13, &TTitulo::ValorDocumento),
    Le(176, 13, &TTitulo::ValorDespesaCobranca),
    Le(189, 13, &TTitulo::ValorOutrasDespesas),
    Le(215, 13, &TTitulo::ValorIOF),
    Le(228, 13, &TTitulo::ValorAbatimento),
    Le(241, 13, &TTitulo::ValorDesconto),
    Le(254, 13, &TTitulo::ValorRecebido),
    Le(267, 13, &TTitulo::ValorMoraJuros),
    Le(1, 400, GuardaMotivosOuCredito),
};
// clang-format on

}  // namespace

void TBancoNordeste::MontaHeaderCnab400(TRemessa& remessa) const {
    remessa.Escreve(Header);
}
void TBancoNordeste::MontaDetalheCnab400(TTitulo&, TRemessa& remessa) const {
    remessa.Escreve(Detalhe);
}

void TBancoNordeste::LerRetornoCnab400(TRetorno& retorno) const {
    const TLinha header = retorno.Header(), detalhe = retorno.PrimeiroDetalhe();
    TMotorBoleto& motor = retorno.Motor;
    // Numero is the bank number held by the layout here; inside a member function it hides the
    // cnab field builder of that name used in the tables above.
    retorno.ExigeDoBanco(header.Inteiro(77, 3) == Numero);
    motor.NumeroArquivo = header.Inteiro(109, 5);
    // A day of 00 means no date, and the motor then keeps the one it had.
    if (header.Cru(95, 2) != "00") motor.DataArquivo = header.Data(95, ddmmaa);
    if (header.Cru(120, 2) != "00") motor.DataCreditoLanc = header.Data(120, ddmmaa);

    const int inscricao = detalhe.Inteiro(2, 2);
    const std::string documento = DocumentoDoDetalhe(detalhe, inscricao == 11);
    const std::string agencia = header.Texto(27, 4), conta = header.Texto(33, 7);
    retorno.VerificaCedenteRetorno({.Agencia = agencia, .Conta = conta, .CNPJCPF = documento});
    // A return without details stops here, after the cedente check but before the motor's cedente
    // is overwritten.
    if (!retorno.TemDetalhes()) return;
    // Both short and long codes are accepted: 1 or 11 for a person, 2 or 14 for a company. Any
    // other value leaves the type as it was.
    if (inscricao == 1 || inscricao == 11) motor.Cedente.TipoInscricao = pFisica;
    if (inscricao == 2 || inscricao == 14) motor.Cedente.TipoInscricao = pJuridica;
    retorno.AssumeCedente({.CNPJCPF = documento,
                           .Nome = header.Texto(47, 30),
                           .Agencia = agencia,
                           .AgenciaDigito = "0",
                           .Conta = conta,
                           .ContaDigito = header.Texto(40, 1)});
    // Agency and account are read from columns 18 and 24, the same ones the Detalhe table writes.
    retorno.LeDetalhes("1", {Ocorrencia400, Retorno, ContaDoRegistro(18, 4, 24, 7)});
}

}  // namespace torvic::boleto
