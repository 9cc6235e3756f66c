/*
 * Pins the slips, remittances and returns of Banco do Brasil to literal text. `Emite` adds a title
 * to a test engine, the bank's layout turns it into a barcode, and `Remessa` writes the engine's
 * whole list as lines. Returns go the other way: `MontaRetorno` builds bytes, some tests overwrite
 * a few columns, and `LerRetorno` puts a new list in place of the old. Much of the expected text
 * hangs on the convênio's length and on the carteira, so the tests vary both.
 */
#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

TContaDeTeste Conta(std::string convenio, std::string carteira) {
    TContaDeTeste conta = ContaDeTeste(cobBancoDoBrasil);
    conta.Convenio = std::move(convenio);
    conta.Carteira = std::move(carteira);
    return conta;
}

// The convênio's length decides how the 25 digits of the free field are shared out. Four digits
// leave seven for the number, 1234 0000001, and six leave five, 123456 00001, both followed by
// agency, account and carteira. Seven digits come after six zeros and leave ten. A 17-digit number
// in carteira 16 takes the room of agency and account, and the field ends in 21.
TEST(Brasil, NumberAndFreeFieldFollowConvenioAndCarteira) {
    const struct {
        const char *Convenio, *Carteira, *Numero, *Impresso, *Livre;
    } casos[] = {
        {"1234", "18", "1", "12340000001-1", "1234000000112340001234518"},
        {"1234", "17", "7654321", "12347654321-0", "1234765432112340001234517"},
        {"123456", "18", "1", "12345600001-7", "1234560000112340001234518"},
        {"123456", "18", "5", "12345600005-X", "1234560000512340001234518"},
        {"123456", "11", "5", "12345600005-X", "1234560000512340001234511"},
        {"123456", "16", "12345678901234567", "12345678901234567", "1234561234567890123456721"},
        {"1234567", "17", "1", "12345670000000001", "0000001234567000000000117"},
    };
    for (const auto& caso : casos) {
        const TContaDeTeste conta = Conta(caso.Convenio, caso.Carteira);
        TMotorDeTeste motor(conta);
        const TTitulo& titulo = motor.Emite(caso.Numero);
        // Convênio and number are weighted 9 down to 2 from the right, over and over. 12345600005
        // sums to 142, which leaves 10 modulo 11 and prints as X.
        EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(titulo), caso.Impresso);
        // The free field starts after 19 digits: bank 3, currency 1, check digit 1, due date
        // factor 4 and amount 10.
        EXPECT_EQ(motor.Banco->MontaCodigoBarras(titulo).substr(19), caso.Livre);
        for (const TLayoutRemessa layout : {c400, c240}) {
            if (layout == c400 && conta.Carteira == "16") continue;
            for (const bool convenioDoArquivo : {false, true}) {
                TMotorDeTeste leitor(conta);
                leitor.LeCedenteRetorno = convenioDoArquivo;
                leitor.LerRetorno(MontaRetorno(conta, layout, {{caso.Numero}}));
                EXPECT_EQ(leitor.ListadeBoletos.at(0).NumeroEmitido(), caso.Numero) << caso.Impresso;
            }
        }
    }
    TMotorDeTeste motor(cobBancoDoBrasil);
    const TTitulo& titulo = motor.Emite();
    EXPECT_EQ(motor.Banco->MontaCodigoBarras(titulo), "00199169200000150000000001234567000000000117");
    EXPECT_EQ(motor.Banco->CampoAgenciaCodigoCedente(titulo), "1234-5/12345-6");
    EXPECT_EQ(motor.Banco->CampoCarteiraImpresso(titulo), "17/019");
}

TEST(Brasil, Refusals) {
    // Gives the text of the refusal, or an empty string when the barcode is made, as for the
    // 17-digit number that already starts with its convênio.
    const auto barras = [](const char* convenio, const char* carteira, const char* numero) {
        TMotorDeTeste motor(Conta(convenio, carteira));
        return Recusa([&] { motor.Banco->MontaCodigoBarras(motor.Emite(numero)); });
    };
    EXPECT_EQ(barras("", "", "1"), "Banco do Brasil requer que o Convênio do Cedente seja informado.");
    EXPECT_EQ(barras("1234", "", "1"), "Banco do Brasil requer que a carteira seja informada antes do Nosso Número.");
    EXPECT_THAT(barras("123456", "11", "100000"), HasSubstr("nosso número"));
    EXPECT_THAT(barras("1234567", "17", "10000000001"), HasSubstr("nosso número"));
    EXPECT_EQ(barras("1234567", "17", "12345670000000001"), "");
    EXPECT_THAT(barras("12345678", "17", "1"), HasSubstr("convênio"));

    TMotorDeTeste livre(Conta("123456", "16"));
    livre.Emite("1");
    EXPECT_THAT(Recusa([&] { livre.Remessa(); }), HasSubstr("17 dígitos"));
    TMotorDeTeste misto(cobBancoDoBrasil, c240);
    misto.Emite();
    // The lot header of CNAB 240 names one carteira for all its titles, so a second one is
    // refused. CNAB 400 allows the mix, as the next test does with 18 and 11.
    misto.Emite().SetCarteira("18");
    EXPECT_THAT(Recusa([&] { misto.Remessa(); }), HasSubstr("difere da carteira do arquivo"));
}

// A convênio of seven digits gives details of type 7 and stands at column 130 of the header. One
// of six gives type 1 and stands at column 41.
TEST(Brasil, Cnab400HasTwoShapes) {
    TMotorDeTeste motor(cobBancoDoBrasil);
    TTitulo& t = motor.Emite();
    t.PercentualMulta = 2;
    t.ValorDesconto = 1;
    t.DataBaixa = t.Vencimento + 60;
    t.Sacado->SacadoAvalista = {pJuridica, "Comércio de Peças São João", "11.222.333/0001-81"};
    TLinhas linhas = motor.Remessa();
    Confere(linhas[0],
            {{27, "12345000123456000000TORVIC"}, {77, "001BANCO DO BRASIL2612260000007 "}, {129, " 1234567 "}});
    Confere(linhas[1], {{1, "70211222333000181123450001234561234567 "},
                        {64, "123456700000000010000   A   0190000000     1701DOC1 "},
                        {140, "0010000 01N2612260700"},
                        {174, "777777"},
                        {275, "RUA DAS FLORES, 10, AP 2 "},
                        {352, "COMéRCIO DE PEçAS SãO CNPJ11222333000181   "}});
    // After 99 come 2 for a percentage, the day after the due date, the rate of 2,00 and 060, the
    // days from the due date to `DataBaixa`.
    Confere(linhas[2], {{1, "5992160127000000000200060 "}});

    // This instruction goes without the type 5 record, and the 60 days move to column 174 of the
    // detail.
    t.OcorrenciaOriginal.Tipo = toRemessaAlterarPrazoLimiteDeRecebimento;
    linhas = motor.Remessa();
    EXPECT_EQ(TiposDe(linhas), "079");
    Confere(linhas[1], {{109, "39"}, {157, "0000"}, {174, "060000"}});

    TMotorDeTeste curto(Conta("123456", "18"));
    curto.Emite();
    curto.Emite().SetCarteira("11");
    linhas = curto.Remessa();
    Confere(linhas[0], {{41, "123456"}});
    Confere(linhas[1], {{1, "1"}, {32, "123456"}, {63, "1234560000170000       0190000000000000"}});
    Confere(linhas[2], {{1, "5999000000000000000000   "}});
    Confere(linhas[3], {{63, "00000000000 "}});
}

// Four days have an instruction of their own, 04, and leave column 392 blank. Seven go as 06 with
// 07 in that column, but 10 days of `DiasDeNegativacao` take the place of the 07. An `Instrucao2`
// given by the caller stays, and the days are still written.
TEST(Brasil, Cnab400ProtestInstructions) {
    const struct {
        int Protesto, Negativacao;
        const char *Instrucao2, *Instrucoes, *Dias;
    } casos[] = {
        {4, 0, "", "0400", "  "}, {7, 0, "", "0600", "07"}, {5, 0, "88", "0088", "05"}, {7, 10, "", "0600", "10"}};
    for (const auto& caso : casos) {
        TMotorDeTeste motor(cobBancoDoBrasil);
        TTitulo& t = motor.Emite();
        t.SetDataProtesto(t.Vencimento + caso.Protesto);
        t.DiasDeNegativacao = caso.Negativacao;
        t.Textos->Instrucao2 = caso.Instrucao2;
        Confere(motor.Remessa()[1], {{157, caso.Instrucoes}, {392, caso.Dias}});
    }
}

TEST(Brasil, Cnab240) {
    TMotorDeTeste motor(cobBancoDoBrasil, c240);
    TTitulo& t = motor.Emite();
    t.TipoProtesto = tprNegativar;
    t.DiasDeNegativacao = 15;
    t.ValorMoraJuros = t.ValorDesconto = t.ValorDesconto2 = t.PercentualMulta = 1;
    t.MultaEmValor = true;
    t.DataDesconto2 = {2027, 1, 5};
    motor.Cedente.ResponEmissao = tbBancoEmite;
    // With number 0 and the bank issuing the slip, the number goes out as zeros. The discounted
    // title also changes the digit at column 58 from 7 to 4.
    motor.Emite("0").CaracTitulo = tcDescontada;
    TLinhas linhas = motor.Remessa();
    Confere(linhas[0],
            {{33, "001234567001417019  0123450000000123456 TORVIC COMERCIO"}, {164, "030"}, {223, "CSP000"}});
    Confere(linhas[1], {{14, "020"}, {34, "001234567001417019  "}});
    Confere(linhas[2],
            {{38, "12345670000000001   71111"}, {101, "00000 02N261220261"}, {142, "3"}, {221, "8150   09"}});
    Confere(linhas[4], {{18, "3050120270000000000001003000000000"}, {66, "116012027000000000000100"}});
    Confere(linhas[5], {{38, "000000000000000000004"}, {221, "300"}});

    motor.Banco->LayoutVersaoArquivo = 84;
    linhas = motor.Remessa();
    Confere(linhas[0], {{164, "084"}, {223, "      "}});
    Confere(linhas[1], {{14, "043"}});
}

TEST(Brasil, AShortNumberMustHaveItsCheckDigit) {
    // The column is that of the number's last digit. 12345600012 sums to 123 and has check digit
    // 2, while 12345600013 sums to 132 and would need 0, so the old check digit gives the change
    // away.
    for (const auto& [layout, linha, coluna] : {std::tuple{c400, 2, 73}, {c240, 3, 48}}) {
        const std::string bytes = MontaRetorno(Conta("123456", "17"), layout, {{.NossoNumero = "12"}});
        TMotorDeTeste motor(Conta("123456", "17"));
        motor.LerRetorno(bytes);
        EXPECT_EQ(motor.ListadeBoletos.at(0).NumeroEmitido(), "12");
        EXPECT_THAT(Recusa([&] { motor.LerRetorno(Alterado(bytes, linha, coluna, "3")); }), HasSubstr("12345600013"));
    }
}

TEST(Brasil, ReturnReasons) {
    TMotorDeTeste motor(cobBancoDoBrasil);
    // Writes the reasons over a sound return, in the detail of CNAB 400 or the first segment of
    // CNAB 240, and reads it with the shared engine. The checks on `motor` further down therefore
    // see the latest call.
    const auto le = [&](TLayoutRemessa layout, const char* ocorrencia, int posicao, const char* motivos) {
        const std::string bytes =
            MontaRetorno(ContaDeTeste(cobBancoDoBrasil), layout, {{.NossoNumero = "1", .Ocorrencia = ocorrencia}});
        motor.LerRetorno(Alterado(bytes, layout == c400 ? 2 : 3, posicao, motivos));
        return motor.ListadeBoletos.at(0).Informe->DescricaoMotivoRejeicaoComando;
    };
    // Reasons are read two characters at a time, and the blank pair in the middle is passed over.
    EXPECT_THAT(le(c240, "03", 214, "A4  06"), ElementsAre("Pagador DDA", "06-CPF/CNPJ do beneficiário inválido"));
    EXPECT_THAT(le(c240, "09", 214, "011400"),
                ElementsAre("01-Por saldo", "14-Protestado", "00-Solicitada pelo cliente"));
    EXPECT_THAT(le(c400, "03", 87, "67"), ElementsAre("66-Título/carne rejeitado"));
    EXPECT_THAT(le(c400, "06", 87, "02"), ElementsAre("02-Liquidação parcial"));
    EXPECT_EQ(motor.ListadeBoletos[0].Informe->CodigoLiquidacao, "06");
    EXPECT_EQ(motor.ListadeBoletos[0].DataCredito, TData(2027, 1, 18));
    EXPECT_THAT(le(c400, "97", 87, "02"), IsEmpty());
    EXPECT_EQ(motor.ListadeBoletos[0].OcorrenciaOriginal.Descricao(), "24-Sustar Protesto");
}

}  // namespace
}  // namespace torvic::boleto
