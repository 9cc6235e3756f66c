// What holds for every bank and layout.

#include "boleto/apoio.h"
#include "boleto/banks/bancos.h"

namespace torvic::boleto {
namespace {

/// A range of a trailer, the last line being 1, and what it holds for the two titles of `DoisTitulos`.
struct TTotal {
    // Columns count from 1. Counting lines from the end lets a row point at a trailer however many
    // segments come before it. BRB's row uses 4 to reach its header, the first of four lines.
    int LinhaDoFim, Posicao;
    std::string Texto;
};

// One row for a bank and layout, which each of the parameterised tests below runs through. A
// layout that is read but not written has its row too, with empty `Tipos`, so that the return
// tests cover it.
struct TCaso {
    const char* Nome;
    TTipoCobranca Banco;
    TLayoutRemessa Layout;
    // CNAB 400 gives the first character of each line. CNAB 240 gives the record type, or the
    // letter of the segment for a detail.
    std::string Tipos;  ///< as `TiposDe` gives them for those titles; empty for a layout that the bank does not write
    // In 00000200000000000015055 the first six digits count two titles and the rest is 150,55 in
    // centavos, the sum of 100,00 and 50,55.
    std::vector<TTotal> Totais{};
};

// clang-format off
const TCaso Casos[] = {
    {"Brasil400", cobBancoDoBrasil, c400, "075759"},
    {"Brasil240", cobBancoDoBrasil, c240, "01PQRPQR59", {{2, 24, "00000000000000000000000"}, {1, 30, "      "}}},
    {"Caixa400", cobCaixaEconomica, c400, "01129"},
    {"Caixa240", cobCaixaEconomica, c240, "01PQRPQRS59", {{2, 24, "00000200000000000015055"}}},
    {"Itau400", cobItau, c400, "011259"},
    {"Itau240", cobItau, c240, "01PQRPQR59", {{2, 24, "00000600000000000015055"}}},
    {"Bradesco400", cobBradesco, c400, "01129"},
    {"Bradesco240", cobBradesco, c240, "01PQRPQR59", {{2, 24, "00000000000000000000000"}}},
    {"Santander400", cobSantander, c400, "0112229", {{1, 2, "0000070000000015055"}}},
    {"Santander240", cobSantander, c240, "01PQSPQRS59", {{2, 24, "      "}, {1, 30, "      "}}},
    {"Sicredi400", cobSicred, c400, "011269", {{1, 1, "9174812345 "}}},
    {"Sicredi240", cobSicred, c240, "01PQRPQR59", {{2, 24, "00000000000000000000000"}}},
    {"Sicoob400", cobBancoob, c400, "0119"},
    {"Sicoob240", cobBancoob, c240, "01PQRSPQRS59", {{2, 24, "00000200000000000015055"}}},
    {"Banrisul400", cobBanrisul, c400, "0119", {{1, 28, "0000000015055"}}},
    {"Banrisul240", cobBanrisul, c240, "01PQPQR59", {{2, 24, "00000200000000000015055"}, {2, 116, "00000000 "}}},
    {"Safra400", cobBancoSafra, c400, "0119", {{1, 369, "00000002000000000015055007"}}},
    {"Safra240", cobBancoSafra, c240, "01PQRPQR59", {{2, 24, "00000200000000000015055"}}},
    {"Banestes400", cobBanestes, c400, "0119"},
    {"Banestes240", cobBanestes, c240, "01PQRSPQRS59", {{2, 24, "00000200000000000015055"}, {1, 18, "000000000000000000"}}},
    {"HSBC400", cobHSBC, c400, "0119"},
    {"HSBC240", cobHSBC, c240, ""},
    {"Nordeste400", cobBancoDoNordeste, c400, "0119"},
    {"Nordeste240", cobBancoDoNordeste, c240, ""},
    {"Mercantil400", cobBancoMercantil, c400, "0119"},
    {"Mercantil240", cobBancoMercantil, c240, ""},
    {"BRB400", cobBRB, c400, "D009", {{4, 34, "000003"}, {1, 395, "000004"}}},
    {"BRB240", cobBRB, c240, ""},
};
// clang-format on

/// A plain title of 100,00, and one of 50,55 with all that a title may carry, in texts too long for any field.
void DoisTitulos(TMotorDeTeste& motor) {
    motor.Emite("1", 100);
    TTitulo& t = motor.Emite("2", 50.55_rs);
    // Line ends, a tab and characters of several bytes are mixed into a text longer than any
    // field. If one got through uncleaned or uncut, the line's width or the check for control
    // characters would fail.
    const std::string longo = "Ação\r\n*****\t€ 漢 " + std::string(200, 'x');
    t.ValorMoraJuros = 0.05_rs;
    t.PercentualMulta = 2;
    t.ValorDesconto = t.ValorAbatimento = 1;
    t.SetDataProtesto(t.Vencimento + 10);
    t.Textos->Mensagem = {longo, longo, longo};
    t.SeuNumero = t.NumeroDocumento = t.Sacado->NomeSacado = t.Sacado->Logradouro = t.Sacado->Cidade = t.Sacado->Email =
        longo;
    t.Sacado->SacadoAvalista = {pJuridica, longo, "11.222.333/0001-81", longo, "1", "", longo,
                                longo,     "RS",  "90010-000"};
}

class Bancos : public testing::TestWithParam<TCaso> {
protected:
    const TCaso& caso = GetParam();
    // Built from `caso`, which must therefore be declared first.
    TMotorDeTeste motor{caso.Banco, caso.Layout};
};

TEST_P(Bancos, BarcodeHas44DigitsAndItsCheckDigit) {
    // Thirty multiples of 37, from 37 to 1110, vary the digits enough to reach many remainders of
    // the check digit.
    for (int numero = 1; numero <= 30; ++numero) {
        std::string codigo = motor.Banco->MontaCodigoBarras(motor.Emite(std::to_string(numero * 37)));
        // After the bank and currency comes a check digit that is never 0, then the factor 1692
        // and 150,00 as 0000015000.
        ASSERT_THAT(codigo,
                    testing::MatchesRegex(ZerosAEsquerda(motor.Banco->Numero, 3) + "9[1-9]16920000015000[0-9]{25}"));
        const int digito = codigo[4] - '0';
        codigo.erase(4, 1);
        int soma = 0;
        // The check digit has been taken out, and the other 43 digits are weighted 2 to 9 from the
        // right, over and over. A remainder of 0 or 1 gives the digit 1, and otherwise it is 11
        // less the remainder, so 2 gives 9.
        for (int i = 0; i < 43; ++i) soma += (codigo[42 - i] - '0') * (2 + i % 8);
        EXPECT_EQ(digito, soma % 11 < 2 ? 1 : 11 - soma % 11);
    }
}

TEST_P(Bancos, RemittanceHasItsRecordsWidthsCountsAndTotals) {
    DoisTitulos(motor);
    // The row and the bank must agree on whether the layout can be written. If not, the remittance
    // has to be refused and there are no lines to check.
    ASSERT_EQ(motor.Banco->EscreveLayout(caso.Layout), !caso.Tipos.empty());
    if (caso.Tipos.empty()) {
        EXPECT_THAT(Recusa([&] { motor.Remessa(); }), HasSubstr("não disponível"));
        return;
    }
    const TLinhas linhas = motor.Remessa();
    ASSERT_EQ(TiposDe(linhas), caso.Tipos);
    const int total = static_cast<int>(linhas.size());
    const bool brb = caso.Banco == cobBRB;  // a short header, and details without a number
    for (int n = 1; n <= total; ++n) {
        const std::string& linha = linhas[n - 1];
        EXPECT_EQ(linha.size(), caso.Layout == c240 ? 240u : brb && n == 1 ? 39u : 400u) << "line " << n;
        EXPECT_TRUE(std::ranges::none_of(linha, [](unsigned char c) { return c < ' '; })) << "line " << n;
        // 30/12/1899, with two or four digits for the year, is day zero of a common way to count
        // dates. Finding it would mean that an empty date was written as a real one.
        EXPECT_THAT(linha, testing::Not(testing::ContainsRegex("3012(18)?99"))) << "line " << n;
        if (caso.Layout == c400 && !brb) Confere(linha, {{395, ZerosAEsquerda(n, 6)}});
        if (caso.Layout == c240 && linha[7] == '3') Confere(linha, {{9, ZerosAEsquerda(n - 2, 5)}});
    }
    if (caso.Layout == c240) {
        // The lot's trailer counts its own lines, without the first and last line of the file.
        // 01PQRPQR59 has ten lines and a lot of eight.
        Confere(linhas[total - 2], {{18, ZerosAEsquerda(total - 2, 6)}});
        // The file's trailer counts all lines. Banestes is left out because it has zeros there,
        // which its row checks.
        if (caso.Banco != cobBanestes) Confere(linhas[total - 1], {{24, ZerosAEsquerda(total, 6)}});
    }
    for (const TTotal& t : caso.Totais) Confere(linhas[total - t.LinhaDoFim], {{t.Posicao, t.Texto}});
}

TEST_P(Bancos, NeitherAWriteNorARefusalLeavesATrace) {
    DoisTitulos(motor);
    if (caso.Tipos.empty()) return;
    // Kept as the measure: the same list must give the same text after a refused write.
    const std::string primeira = motor.TextoRemessa(1);
    // The negative amount makes the write fail at the third title, after two sound ones. Taking it
    // off the list brings back the state of the first write.
    motor.Emite("3", -1);
    EXPECT_THAT(Recusa([&] { motor.TextoRemessa(1); }), HasSubstr("Título DOC1: Campo valor do documento"));
    motor.ListadeBoletos.pop_back();
    EXPECT_EQ(motor.TextoRemessa(1), primeira);
    // A bank may need its own codes for the kind of document and the instructions. These checks
    // show that such codes are not written back into the caller's title.
    EXPECT_EQ(motor.ListadeBoletos[0].EspecieDoc, "DM");
    EXPECT_EQ(motor.ListadeBoletos[0].Textos->Instrucao1, "");
}

TEST_P(Bancos, FineWithoutADateStartsTheDayAfterTheDueDate) {
    if (caso.Tipos.empty()) return;
    TTitulo& titulo = ComEncargos(motor.Emite());
    if (caso.Banco == cobBancoSafra) titulo.Textos->Instrucao1 = "16";  // without which its CNAB 400 has no fine
    const TLinhas semData = motor.Remessa();
    // The day after the due date of 15/01/2027. Naming it must not change a single line.
    titulo.DataMulta = {2027, 1, 16};
    EXPECT_EQ(semData, motor.Remessa());
}

TEST_P(Bancos, PostalCodeOfNineDigitsIsRefused) {
    if (caso.Tipos.empty()) return;
    motor.Emite().Sacado->CEP = "01310-1000";
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("CEP do sacado"));
}

TEST_P(Bancos, ReturnLeadsBackToTheTitlesIssued) {
    if (!motor.Banco->LeLayout(caso.Layout)) return;
    // Taken before any return is read, to be compared at the end with a barcode made after the
    // readings.
    const std::string barras = motor.Banco->MontaCodigoBarras(motor.Emite("120"));
    // The default receipt is 1234,56 plus 3,21 interest, or 1237,77. For the CNAB 400 of Banestes
    // the fee of 1,90 comes off, which leaves 1235,87.
    const TPagamentoDeTeste comJuros{.NossoNumero = "98765", .Valor = 1234.56_rs, .Juros = 3.21_rs, .Tarifa = 1.9_rs};
    const std::string bytes =
        MontaRetorno(ContaDeTeste(caso.Banco), caso.Layout,
                     {{.NossoNumero = "120"}, comJuros, {.NossoNumero = "7", .Ocorrencia = "Z9"}});
    motor.LerRetorno(bytes);
    ASSERT_EQ(motor.ListadeBoletos.size(), 3u);
    EXPECT_EQ(motor.ListadeBoletos[0].NumeroEmitido(), "120");
    const TTitulo& pago = motor.ListadeBoletos[1];
    EXPECT_EQ(pago.NumeroEmitido(), "98765");
    EXPECT_TRUE(pago.OcorrenciaOriginal.EhPagamento());
    EXPECT_EQ(pago.ValorDocumento, 1234.56_rs);
    const bool semATarifa = caso.Banco == cobBanestes && caso.Layout == c400;
    EXPECT_EQ(pago.ValorRecebido, semATarifa ? 1235.87_rs : 1237.77_rs);
    EXPECT_EQ(pago.ValorMoraJuros, 3.21_rs);
    EXPECT_EQ(pago.ValorDespesaCobranca, 1.9_rs);
    EXPECT_EQ(pago.DataOcorrencia, comJuros.Pagamento);
    const TOcorrencia& estranha = motor.ListadeBoletos[2].OcorrenciaOriginal;
    EXPECT_EQ(estranha.CodigoBanco(), "Z9");
    EXPECT_EQ(estranha.Descricao(), "Z9-Outras ocorrências");
    EXPECT_FALSE(estranha.EhPagamento());

    // An engine without a bank finds it in the file, and reading changes nothing in how slips are numbered.
    TMotorBoleto semBanco(motor.Agora);
    // Without this the engine would have no payee to compare the file with, as it starts with
    // neither bank nor account.
    semBanco.LeCedenteRetorno = true;
    semBanco.LerRetorno(bytes);
    EXPECT_EQ(semBanco.Banco.TipoCobranca(), caso.Banco);
    EXPECT_EQ(semBanco.ListadeBoletos.at(1).NumeroEmitido(), "98765");
    TMotorDeTeste outro(caso.Banco, caso.Layout);
    // The title comes from the engine that has read a return and the barcode from a fresh one, and
    // both must still agree with the first.
    EXPECT_EQ(outro.Banco->MontaCodigoBarras(motor.Emite("120")), barras);
}

/// Where a payment's other amounts begin; 0 for one that the bank does not report.
struct TColunasDeValor {
    int Abatimento, Desconto, IOF, OutrasDespesas, OutrosCreditos;
};

TColunasDeValor ColunasDeValor(const TCaso& caso) {
    // In CNAB 240 the five columns are the same for each bank. In CNAB 400 they differ, and a 0
    // makes the test expect an amount of zero.
    if (caso.Layout == c240) return {48, 33, 63, 108, 123};
    switch (caso.Banco) {
        case cobBanestes:
        case cobCaixaEconomica:
        case cobItau: return {228, 241, 215, 0, 280};
        case cobBanrisul:
        case cobSicred: return {228, 241, 0, 189, 280};
        case cobBancoDoNordeste: return {228, 241, 215, 189, 0};
        case cobHSBC: return {228, 241, 0, 0, 0};
        case cobBRB: return {232, 245, 219, 0, 284};
        default: return {228, 241, 215, 189, 280};
    }
}

TEST_P(Bancos, EachAmountOfAReturnComesFromItsOwnColumns) {
    const TColunasDeValor de = ColunasDeValor(caso);
    // Pairs each column with the member that must receive it, so one loop writes the fields and
    // another checks them.
    const std::pair<int, TMoeda TTitulo::*> valores[] = {{de.Abatimento, &TTitulo::ValorAbatimento},
                                                         {de.Desconto, &TTitulo::ValorDesconto},
                                                         {de.IOF, &TTitulo::ValorIOF},
                                                         {de.OutrasDespesas, &TTitulo::ValorOutrasDespesas},
                                                         {de.OutrosCreditos, &TTitulo::ValorOutrosCreditos}};
    const bool cnab400 = caso.Layout == c400;
    std::string bytes = MontaRetorno(ContaDeTeste(caso.Banco), caso.Layout, {{"1"}});
    // Each field holds the number of its first column, in centavos.
    const auto poe = [&](int coluna) {
        bytes = Alterado(bytes, cnab400 ? 2 : 4, coluna, ZerosAEsquerda(coluna, cnab400 ? 13 : 15));
    };
    for (const auto& [coluna, campo] : valores) {
        if (coluna > 0) poe(coluna);
    }
    // Makes the net credit 0,93 while the amount paid stays 150,00, so the check at the end can
    // tell which one the reader took.
    if (!cnab400) poe(93);  // the net credit
    motor.LerRetorno(bytes);
    const TTitulo& lido = motor.ListadeBoletos.at(0);
    for (const auto& [coluna, campo] : valores) EXPECT_EQ(lido.*campo, TMoeda::DeCentavos(coluna));
    if (cnab400) return;
    EXPECT_EQ(lido.ValorPago, 150);
    // The usual reader takes the gross amount as received, and the readers of these banks the net credit.
    const bool liquido = EstaNaLista(std::to_string(motor.Banco->Numero), "1 21 33 41 104 399 422 748 756");
    EXPECT_EQ(lido.ValorRecebido, liquido ? 0.93_rs : 150);
}

TEST_P(Bancos, APayeeWhoIsAPersonIsRecognisedAndTakenFromTheReturn) {
    TContaDeTeste conta = ContaDeTeste(caso.Banco);
    // A CPF has 11 digits and a CNPJ 14, so the file's payee is now of another kind and length. An
    // engine with the same CPF must accept the file.
    conta.CNPJCPF = "111.444.777-35";
    const std::string bytes = MontaRetorno(conta, caso.Layout, {{"120"}});
    EXPECT_EQ(Recusa([&] { TMotorDeTeste(conta).LerRetorno(bytes); }), "");
    // Without it this engine would compare its own CNPJ with the CPF in the file.
    motor.LeCedenteRetorno = true;  // and its payee is a company
    motor.LerRetorno(bytes);
    EXPECT_EQ(motor.ListadeBoletos.at(0).NumeroEmitido(), "120");
}

TEST(TodosOsBancos, HaveARowForEachLayoutAbove) {
    const TMotorBoleto motor({});
    // The namespace is written out because the fixture class above has the same name and would be
    // found first.
    for (const TBanco& banco : boleto::Bancos()) {
        const auto leiaute = banco.Cria(motor);
        for (const TLayoutRemessa layout : {c400, c240}) {
            // A layout that the bank neither writes nor reads needs no row. A new bank or layout
            // without one fails here instead of going untested.
            if (!leiaute->EscreveLayout(layout) && !leiaute->LeLayout(layout)) continue;
            EXPECT_TRUE(std::ranges::any_of(Casos, [&](const TCaso& caso) {
                return caso.Banco == banco.Tipo && caso.Layout == layout;
            })) << leiaute->Nome;
        }
    }
}

// The row's name becomes part of the test's name, so it must be unique and made of letters and
// digits.
INSTANTIATE_TEST_SUITE_P(Todos, Bancos, testing::ValuesIn(Casos), [](const auto& info) { return info.param.Nome; });

}  // namespace
}  // namespace torvic::boleto
