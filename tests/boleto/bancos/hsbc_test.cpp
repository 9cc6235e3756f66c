/*
 * Checks the slips, the CNAB 400 remittance and the returns of HSBC. Its two kinds of carteira
 * number titles differently: CSB, also written 1, puts a fixed range and a check digit around five
 * digits, while CNR takes longer numbers and puts the due date in the barcode. The tests switch
 * carteira and layout on a living engine to show that nothing is kept from the earlier choice.
 */
#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

TEST(HSBC, SlipsOfBothCarteirasFromOneEngine) {
    TMotorDeTeste motor(cobHSBC);
    for (const char* carteira : {"CSB", "1"}) {
        motor.Carteira = carteira;
        // The free field starts with the range 98765, the number as 00123 and its check digit 4.
        // Only five digits are left for the number, so `Emite` refuses 123456 at once.
        EXPECT_EQ(motor.Banco->MontaCodigoBarras(motor.Emite("123")), "39991169200000150009876500123400571234508001");
    }
    EXPECT_EQ(Recusa([&] { motor.Emite("123456"); }), "Tamanho Máximo do Nosso Número é: 5");

    motor.Carteira = "CNR";
    motor.Cedente.CodigoCedente = "1234567";
    TTitulo& t = motor.Emite("12345");
    t.SetVencimento({2024, 12, 31});
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(t), "0000000012345-547");
    // After the code and the 13-digit number comes 3664: day 366 of the year and 4, the last digit
    // of 2024. A leap year's last day tests the largest day number.
    EXPECT_EQ(motor.Banco->CampoLivreCodigoBarras(t), "1234567000000001234536642");
    t.SetCarteira("3");
    EXPECT_THAT(Recusa([&] { motor.Banco->MontaCodigoBarras(t); }), HasSubstr("Carteira Inválida."));
    motor.Carteira.clear();
    EXPECT_THAT(Recusa([&] { motor.Emite(); }), HasSubstr("carteira seja informada antes"));
}

TEST(HSBC, Cnab400) {
    TMotorDeTeste motor(cobHSBC);
    TTitulo& t = ComEncargos(motor.Emite("123"));
    Confere(motor.Remessa()[0], {{27, "000575500570123458  "}, {95, "26122601600BPI  LANCV08 "}});
    Confere(motor.Remessa()[1], {{18, "000575500570123458  SEU "},
                                 {63, "987650012340501270000000030005012700000000300101DOC1 "},
                                 {148, "DMN"},
                                 {327, "01310100"},
                                 {391, " 109"}});
    // The first instruction decides what the 13 characters at column 206 hold. 22 and 24 send the
    // fine as an amount, 2,5% of 150,00 or 3,75, while 15 and 73 send the rate as 0250. The 002 is
    // the two days from the due date to the interest date.
    const std::pair<const char*, const char*> multas[] = {{"", "0000000000000"},
                                                          {"15", "1701270250   "},
                                                          {"22", "0000000375002"},
                                                          {"24", "0000000375000"},
                                                          {"73", "      0250002"}};
    for (const auto& [instrucao, campo] : multas) {
        t.Textos->Instrucao1 = instrucao;
        Confere(motor.Remessa()[1], {{206, campo}});
    }
    t.DataMoraJuros = {};
    // Instruction 73 is still set from the last turn of the loop. Without an interest date the
    // days become 000.
    Confere(motor.Remessa()[1], {{206, "      0250000"}});
    t.OcorrenciaOriginal.Tipo = toRemessaConcederAbatimento;
    Confere(motor.Remessa()[1], {{109, "04"}, {206, "0000000000700"}});
    t.SetCarteira("CNR");
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("Campo carteira"));
}

TEST(HSBC, Returns) {
    TMotorDeTeste motor(cobHSBC);
    EXPECT_THAT(LeDetalhe(motor, "03").Informe->DescricaoMotivoRejeicaoComando, ElementsAre("Sem Motivo"));
    EXPECT_THAT(LeDetalhe(motor, "02").Informe->DescricaoMotivoRejeicaoComando, ElementsAre("00-Ocorrencia aceita"));
    EXPECT_EQ(LeDetalhe(motor, "99").OcorrenciaOriginal.Descricao(), "03-Entrada Rejeitada");
    EXPECT_EQ(RecusaDoRetorno(cobHSBC, c400, 1, 31, "9"),
              "Agencia do arquivo inválido\r\rInformado = 0057\rEsperado = 0059");

    TContaDeTeste semRegistro = ContaDeTeste(cobHSBC);
    // Under CNR the number comes back whole. For the other carteira, further down, 98765001234
    // loses its range and its check digit and gives 123.
    semRegistro.Carteira = "CNR";
    motor.LerRetorno(MontaRetorno(semRegistro, c400, {{"98765001234"}}));
    EXPECT_EQ(motor.ListadeBoletos.at(0).NumeroEmitido(), "98765001234");
    EXPECT_EQ(motor.ListadeBoletos.at(0).DataCredito, TData(2027, 1, 18));

    motor.LayoutRemessa = c240;
    motor.LeCedenteRetorno = true;
    // Zeros at column 97 name no receiving bank, and the reader then gives HSBC's own number, 399.
    const TTitulo& t = LeDetalhe(motor, "06", {{38, "0098765001234"}, {97, "000"}});
    EXPECT_EQ(t.NumeroEmitido(), "123");
    EXPECT_EQ(t.Liquidacao.Banco, 399);
}

}  // namespace
}  // namespace torvic::boleto
