/*
 * Checks the slips, both remittance layouts and the returns of Caixa. The engine reads the payee's
 * code, the carteira and the layout version anew at each call, so the tests change them between
 * calls and use the same titles again. The length of the payee's code and the layout version go
 * together: seven digits need a newer version than the default.
 */
#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

TEST(Caixa, Slip) {
    TMotorDeTeste motor(cobCaixaEconomica);
    const auto livre = [&](const TTitulo& titulo) { return motor.Banco->MontaCodigoBarras(titulo).substr(19); };
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(motor.Emite("123")), "14000000000000123-1");
    EXPECT_EQ(motor.Banco->CampoAgenciaCodigoCedente(motor.Emite()), "1234/123456-0");
    motor.Carteira = "SR";
    TTitulo& doBanco = motor.Emite("456");
    doBanco.BancoEmiteBoleto = true;
    // After the payee's code and its check digit come 000, 2 for SR, 000, 1 because the bank
    // issues the slip, 000000456 and a last check digit. A slip that the payee issues has 4 in
    // place of that 1, as in the next one.
    EXPECT_EQ(livre(doBanco), "1234560000200010000004568");
    motor.Cedente.CodigoCedente = "654321";
    TTitulo& titulo = motor.Emite("12345");
    EXPECT_EQ(livre(titulo), "6543219000200040000123457");

    motor.Cedente.CodigoCedente = "1234567";
    EXPECT_THAT(Recusa([&] { livre(titulo); }), HasSubstr("código do cedente"));
    // Version 7 takes codes of seven digits, which fill the place of six digits and their check
    // digit. The title issued before the change gets the new code in its barcode.
    motor.Banco->LayoutVersaoArquivo = 7;
    EXPECT_THAT(livre(titulo), testing::StartsWith("123456700020004"));
    titulo.SetCarteira("CR");
    EXPECT_THAT(Recusa([&] { livre(titulo); }), HasSubstr("Carteira Inválida.\r\nUtilize \"RG\" ou \"SR\""));
}

TEST(Caixa, Cnab400) {
    TMotorDeTeste motor(cobCaixaEconomica);
    TTitulo& t = motor.Emite("123", 200);
    t.MultaEmValor = true;
    t.PercentualMulta = 5;
    t.ValorMoraJuros = t.ValorDesconto = 1;
    t.DataMoraJuros = t.Vencimento + 2;
    t.TipoDesconto = tdValorAntecipacaoDiaUtil;
    t.SetDataProtesto(t.Vencimento + 10);
    t.Textos->Mensagem = {"1", "2", "3", "4", "5", "seis", "sete"};
    TTitulo& doBanco = motor.Emite("9");
    doBanco.BancoEmiteBoleto = true;
    doBanco.OcorrenciaOriginal.Tipo = toRemessaAlterarVencimento;
    TLinhas linhas = motor.Remessa();
    Confere(linhas[0], {{27, "1234123456 "}, {77, "104C ECON FEDERAL 261226   "}, {390, "00007000001"}});
    // The interest starts on 17/01, the date set above, while the fine has no date of its own and
    // starts on 16/01, the day after the due date. The protest after 10 days shows as instruction
    // 01 and as the 10 at column 392.
    Confere(linhas[1], {{18, "12341234562000"},
                        {57, "14000000000000123    1701274"},
                        {140, "1040000001N2612260100"},
                        {174, "777777"},
                        {352, "1601270000000500"},
                        {390, "00101"}});
    Confere(linhas[2], {{18, "1234123456 "}, {343, "SEIS "}});
    // The bank numbers this slip, so 11 is followed by zeros and the 9 is not sent. Without a
    // protest the instruction is 02 and the days are 99.
    Confere(linhas[3], {{57, "11000000000000000"}, {107, "0105"}, {157, "0200"}, {392, "99"}});

    motor.Banco->LayoutVersaoArquivo = 7;
    linhas = motor.Remessa();
    Confere(linhas[0], {{31, "0123456"}, {101, "007"}});
    Confere(linhas[1], {{18, "0000123456"}});
    motor.Cedente.ResponEmissao = tbBancoReemite;
    EXPECT_THAT(Recusa([&] { motor.Remessa(); }), HasSubstr("emissão do boleto"));
}

TEST(Caixa, Cnab240) {
    TMotorDeTeste motor(cobCaixaEconomica, c240);
    motor.Homologacao = true;
    TTitulo& t = motor.Emite("123");
    t.SetDataProtesto(t.Vencimento + 10);
    t.Sacado->Email = "a@b.com";
    t.Textos->Mensagem = {"um", "dois"};
    motor.Emite("2").Textos->Mensagem = {"um", "dois", "três"};
    const TLinhas linhas = motor.Remessa();
    Confere(linhas[0], {{53, "01234512345600000000Torvic"}, {164, "05000000"}, {192, "REMESSA-TESTE "}});
    Confere(linhas[1], {{8, "1R0100030 2011222333000181123456000000000000000123451234560000000"}});
    Confere(linhas[2],
            {{18, "012345123456000000000001400000000000012311220DOC1"}, {107, "02N261220263"}, {221, "110200009"}});
    Confere(linhas[3], {{154, "0"}, {210, "   "}});
    Confere(linhas[4], {{180, "a@b.com "}});
    Confere(linhas[5], {{14, "S 01200um / dois "}, {161, "00 "}});
    Confere(linhas[9], {{14, "S 013três "}});
}

TEST(Caixa, Returns) {
    const TContaDeTeste& conta = ContaDeTeste(cobCaixaEconomica);
    TMotorDeTeste motor(conta);
    const auto& titulos = motor.ListadeBoletos;
    motor.LerRetorno(
        Alterado(MontaRetorno(conta, c400, {{"1"}, {.NossoNumero = "2", .Ocorrencia = "99"}}), 3, 80, "05"));
    EXPECT_EQ(titulos.at(0).OcorrenciaOriginal.Descricao(), "21-Liquidação");
    EXPECT_EQ(titulos.at(0).DataCredito, TData(2027, 1, 18));
    EXPECT_THAT(titulos.at(1).Informe->MotivoRejeicaoComando, ElementsAre("5"));
    EXPECT_THAT(titulos.at(1).Informe->DescricaoMotivoRejeicaoComando, ElementsAre("Código da Remessa Inválido"));

    const std::string bytes = MontaRetorno(conta, c240, {{"1"}, {.NossoNumero = "2", .Ocorrencia = "17"}, {"3"}});
    motor.LerRetorno(Alterado(Alterado(bytes, 8, 14, "W 03"), 8, 29, "48"));
    EXPECT_EQ(titulos.at(0).Informe->DescricaoLiquidacao, "Agências CAIXA");
    EXPECT_EQ(titulos.at(0).Liquidacao.FormaPagto, "Dinheiro");
    EXPECT_EQ(titulos.at(0).Liquidacao.Banco, 104);
    EXPECT_EQ(titulos.at(1).OcorrenciaOriginal.CodigoBanco(), "17");
    EXPECT_TRUE(titulos.at(1).OcorrenciaOriginal.EhPagamento());
    EXPECT_THAT(titulos.at(2).Informe->DescricaoMotivoRejeicaoComando, ElementsAre("48-CEP Inválido"));
    // The code begins at column 59, so 123456 becomes 923456, which is not this payee's.
    EXPECT_THAT(Recusa([&] { motor.LerRetorno(Alterado(bytes, 1, 59, "9")); }), HasSubstr("Conta: 923456"));

    // Remittances with a code of seven digits are of version 107, and so are their returns.
    motor.Cedente.CodigoCedente = "1234567";
    for (const char* versao : {"047", "107"}) {
        motor.LerRetorno(Alterado(Alterado(bytes, 1, 59, "1234567"), 1, 164, versao));
        EXPECT_EQ(titulos.size(), 3u);
    }
}

}  // namespace
}  // namespace torvic::boleto
