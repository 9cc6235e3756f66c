/*
 * Checks the rules that titles, payee and bank enforce when their fields are set, and what is
 * derived from them: protest dates, instruction lines, due date factor and barcode. The Titulo
 * tests share an engine with one issued title, numbered DOC1 and due on 15/01/2027, and change it
 * step by step, so the order of statements within a test matters. A refused value is often
 * followed by a check that the earlier one survived. The last test links an engine to a counting
 * output, to follow the checks made before printing and the lifetime of the link.
 */
#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

// Stands in for a real output: it counts the print requests that get through the engine's checks
// and prints nothing.
struct TSaidaQueConta : TSaidaBoleto {
    void ImprimeTitulos() override { ++Vezes; }
    int Vezes = 0;
};

class Titulo : public testing::Test {
protected:
    TMotorDeTeste motor{cobBradesco};
    // Refers to the title held by motor, so motor has to be declared first.
    TTitulo& t = motor.Emite();

    TLinhas Mensagens() const {
        TLinhas linhas;
        motor.AdicionaMensagensPadrao(t, linhas);
        return linhas;
    }
};

TEST_F(Titulo, NumbersAreZeroFilledAndNeverCut) {
    // The dash is dropped and the rest padded to 11 digits. The 12-digit number is then refused
    // and leaves the padded one in place.
    t.SetNossoNumero("123-45");
    EXPECT_EQ(Recusa([&] { t.SetNossoNumero("123456789012"); }), "Tamanho Máximo do Nosso Número é: 11");
    EXPECT_EQ(t.NossoNumero, "00000012345");
    // Surplus leading zeros may go, so 009 becomes 09, but 123 has three significant digits and
    // does not fit in two.
    t.SetCarteira("009");
    EXPECT_THAT(Recusa([&] { t.SetCarteira("123"); }), HasSubstr("carteira (123)"));
    EXPECT_EQ(t.Carteira, "09");

    motor.Cedente.SetAgencia("284");
    EXPECT_EQ(motor.Cedente.Agencia, "0284");
    EXPECT_THAT(Recusa([&] { motor.Cedente.SetConta("123456789"); }), HasSubstr("conta (123456789)"));
    EXPECT_EQ(motor.Cedente.Conta, "0012345");
}

TEST_F(Titulo, InterestCodeIsOneOfTheBanks) {
    t.SetCodigoMoraJuros("2");
    // The empty code is refused as well, so the setter cannot clear a code once it is set.
    for (const char* codigo : {"12", "3", ""}) EXPECT_NE(Recusa([&] { t.SetCodigoMoraJuros(codigo); }), "") << codigo;
    EXPECT_EQ(t.Textos->CodigoMoraJuros, "2");
}

TEST_F(Titulo, ValueIsRoundedHalfToEven) {
    // The first two are exact ties and go to the even cent: 10.125 down to 10.12, 10.135 up to
    // 10.14. 10.1251 lies above the tie and goes up. A binary double cannot hold 10.135 exactly,
    // so the tie exists only in decimal arithmetic.
    for (const auto& [dado, guardado] :
         {std::pair(10.125_rs, 10.12_rs), {10.135_rs, 10.14_rs}, {10.1251_rs, 10.13_rs}}) {
        t.SetValorDocumento(dado);
        EXPECT_EQ(t.ValorDocumento, guardado);
    }
}

TEST_F(Titulo, ProtestDateAndDaysFollowEachOtherInBusinessDays) {
    t.TipoDiasProtesto = dcUteis;
    t.DiasDeProtesto = 3;
    t.SetVencimento({2024, 3, 1});  // a Friday
    // The weekend is skipped: Monday 4, Tuesday 5 and Wednesday 6 are the three business days.
    EXPECT_EQ(t.DataProtesto, TData(2024, 3, 6));
    // 9 March is a Saturday, so the date moves to Monday 11. Counting 4 to 8 March and then the
    // 11th gives the 6 days in the message.
    t.SetDataProtesto({2024, 3, 9});
    EXPECT_EQ(t.DataProtesto, TData(2024, 3, 11));
    EXPECT_THAT(Mensagens(), ElementsAre("Protestar no 6º dia útil após o vencimento"));
}

TEST_F(Titulo, DefaultInstructions) {
    // The percentages are worked out on this amount: the 1.5% discount gives R$ 30,00 and the 2%
    // fine R$40,00.
    t.SetValorDocumento(2000);
    t.DataNegativacao = t.Vencimento + 20;
    t.ValorAbatimento = 1234.5_rs;
    t.ValorDesconto = 1.5_rs;
    t.TipoDesconto = tdPercentualAteData;
    t.DataDesconto = {2027, 1, 10};
    t.ValorDesconto2 = 1;
    t.TipoDesconto2 = tdValorAntecipacaoDiaUtil;
    // This discount has a value but no type, and it accounts for the empty line among the expected
    // messages.
    t.ValorDesconto3 = 1;
    t.ValorMoraJuros = 1.5_rs;
    t.PercentualMulta = 2;
    t.DataMulta = t.Vencimento + 1;
    t.DataLimitePagamento = t.Vencimento;
    EXPECT_THAT(
        Mensagens(),
        ElementsAre("Negativar em 20 dias corridos após o vencimento", "Conceder abatimento de R$ 1.234,50",
                    "Conceder desconto de R$ 30,00 para pagamento até 10/01/2027",
                    "Conceder desconto de R$ 1,00 por dia de antecipaçao útil.", "",
                    "Cobrar juros de R$ 1,50 por dia de atraso para pagamento após o vencimento.",
                    "Cobrar multa de R$40,00 para pagamento a partir de 16/01/2027.", "Não Receber após o Vencimento"));
    // The same 1.5 is now read as a monthly rate instead of reais per day, and a start date one
    // day after the due date changes the wording to "a partir de".
    t.TipoMoraJuros = tmjTaxaMensal;
    t.DataMoraJuros = t.Vencimento + 1;
    EXPECT_THAT(Mensagens(),
                testing::Contains("Cobrar juros de 1,5% ao mês de atraso para pagamento a partir de 16/01/2027."));
    motor.ImprimirMensagemPadrao = false;
    EXPECT_THAT(Mensagens(), IsEmpty());
}

TEST_F(Titulo, DueDateFactorStartsAgainAfter9999) {
    // The factor goes up by one a day and falls back to 1000 after 9999: 26/12/2026 is 672 days
    // after 22/02/2025, hence 1672. The base date itself and a missing date both give 0000.
    for (const auto& [data, fator] : {std::pair(TData(2025, 2, 21), "9999"),
                                      {TData(2025, 2, 22), "1000"},
                                      {TData(2026, 12, 26), "1672"},
                                      {TData(1997, 10, 7), "0000"},
                                      {TData(), "0000"}}) {
        EXPECT_EQ(TLeiauteBanco::CalculoFatorVencimento(data), fator);
    }
}

TEST_F(Titulo, BarcodeIsRefusedRatherThanWrong) {
    const auto recusa = [&] { return Recusa([&] { motor.Banco->MontaCodigoBarras(t); }); };
    // In cents this takes 11 digits, one more than the barcode's amount field holds; 99,999,999.99
    // fills its 10 digits exactly.
    t.SetValorDocumento(100'000'000);
    EXPECT_THAT(recusa(), HasSubstr("Título DOC1: Campo valor do documento"));
    t.SetValorDocumento(99'999'999.99_rs);
    EXPECT_EQ(recusa(), "");
    // The setter accepts the dash, so it is the barcode that has to catch it. The agency is put
    // right before the next case, or it would be reported again.
    motor.Cedente.SetAgencia("0284-5");
    EXPECT_THAT(recusa(), HasSubstr("agência (0284-5)"));
    motor.Cedente.SetAgencia("284");
    t.SetCarteira("RG");
    EXPECT_THAT(recusa(), HasSubstr("carteira (RG)"));
    // The carteira is still RG here, so this also shows that a missing number is reported first.
    t.NossoNumero.clear();
    EXPECT_THAT(recusa(), HasSubstr("nosso número não informado"));
}

TEST_F(Titulo, PayeeDocumentIsCheckedAsItsKind) {
    TCedente& cedente = motor.Cedente;
    // The right check digits are 81 here and 35 for the CNPJ with letters below. None of the three
    // refusals may alter the stored document.
    EXPECT_EQ(Recusa([&] { cedente.SetCNPJCPF("11222333000144"); }), "CNPJ inválido.");
    EXPECT_EQ(Recusa([&] { cedente.SetCNPJCPF("12.ABC.345/01DE-36"); }), "CNPJ inválido.");
    EXPECT_THAT(Recusa([&] { cedente.SetCNPJCPF("ISENTO 1"); }), HasSubstr("letras"));
    EXPECT_EQ(cedente.CNPJCPF, "11.222.333/0001-81");
    cedente.SetCNPJCPF("12abc34501de35");
    EXPECT_EQ(cedente.CNPJCPF, "12.ABC.345/01DE-35");
    cedente.TipoInscricao = pFisica;
    // For a person the three leading zeros of a 14-digit field are dropped, leaving the 11 digits
    // of the CPF.
    cedente.SetCNPJCPF("00011144477735");
    EXPECT_EQ(cedente.CNPJCPF, "111.444.777-35");
}

TEST_F(Titulo, PlaceOfPaymentFollowsTheBankUnlessTheCallerSetIt) {
    EXPECT_EQ(t.Textos->LocalPagamento, "Pagar preferencialmente nas agencias do BRADESCO");
    motor.Banco.SetTipoCobranca(cobItau);
    EXPECT_THAT(motor.Banco.LocalPagamento(), HasSubstr("ITAU"));
    motor.Banco.SetLocalPagamento("Em qualquer banco  ");
    // The caller's text survives this change of bank, and the new title takes it over without the
    // trailing blanks.
    motor.Banco.SetTipoCobranca(TipoCobrancaDoNumero(104));
    EXPECT_EQ(motor.AdicionaTitulo().Textos->LocalPagamento, "Em qualquer banco");
}

TEST(Impressao, ChecksComeInOrderAndTheLinkEndsWithEitherSide) {
    TMotorBoleto motor({});
    const auto recusa = [&] { return Recusa([&] { motor.ImprimeBoletos(); }); };
    EXPECT_THAT(recusa(), HasSubstr("Nenhum componente"));
    TSaidaQueConta primeira;
    motor.SetImpressaoBoleto(&primeira);
    EXPECT_THAT(recusa(), HasSubstr("Banco não definido"));
    motor.Banco.SetTipoCobranca(cobBradesco);
    TCedente& c = motor.Cedente;
    // Each round expects one message and then fills that field, so the next message proves the
    // order of the checks. Any text passes, even "1".
    for (const auto& [campo, mensagem] : {std::pair(&c.Nome, "Nome do cedente não informado"),
                                          {&c.Conta, "Conta não informada"},
                                          {&c.ContaDigito, "Dígito da conta não informado"},
                                          {&c.Agencia, "Agência não informada"},
                                          {&c.AgenciaDigito, "Dígito da agência não informado"}}) {
        EXPECT_EQ(recusa(), mensagem);
        *campo = "1";
    }
    motor.ImprimeBoletos();
    EXPECT_EQ(primeira.Vezes, 1);

    primeira.LayOut = lCarne;
    // SetTotalParcelas has not been called, and in the payment book layout an instalment number
    // needs a total.
    EXPECT_THAT(Recusa([&] { motor.AdicionaTitulo().SetParcela(1); }), HasSubstr("Total de Parcelas"));
    {
        TSaidaQueConta segunda;
        // Linking a second output must release the first, or both would point at the same engine.
        motor.SetImpressaoBoleto(&segunda);
        EXPECT_EQ(primeira.MotorBoleto(), nullptr);
    }
    // segunda was destroyed with its block, and its end has to clear the engine's pointer, which
    // would otherwise dangle.
    EXPECT_EQ(motor.ImpressaoBoleto(), nullptr);
}

}  // namespace
}  // namespace torvic::boleto
