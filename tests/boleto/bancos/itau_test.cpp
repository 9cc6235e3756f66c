#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

TEST(Itau, Slip) {
    TMotorDeTeste motor(cobItau);
    const TTitulo& titulo = motor.Emite("12345678");
    EXPECT_EQ(motor.Banco->MontaCodigoBarras(titulo), "34197169200000150001091234567800057123458000");
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(titulo), "109/12345678-0");
    EXPECT_EQ(motor.Banco->CampoAgenciaCodigoCedente(titulo), "0057/12345-8");
    motor.Carteira = "112";  // leaves agency and account out of the digit
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(motor.Emite("1")), "112/00000001-1");
    motor.Carteira = "175";
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(motor.Emite("123")), "175/00000123-9");
}

TEST(Itau, Cnab400RegisteredAndDirect) {
    TMotorDeTeste motor(cobItau);
    TTitulo& t = motor.Emite("12345678");
    t.PercentualMulta = 2;
    t.SetDataProtesto(t.Vencimento + 2);
    t.Textos->Mensagem = {"não vai"};
    motor.Carteira = "172";
    TTitulo& direto = motor.Emite("5");
    direto.Textos->Mensagem = {"um", "dois"};
    direto.Sacado->SacadoAvalista.CNPJCPF = "111.444.777-35";
    const TLinhas linhas = motor.Remessa();
    ASSERT_EQ(TiposDe(linhas), "012669");
    Confere(linhas[0], {{27, "005700123458        TORVIC"}, {77, "341BANCO ITAU SA  261226                 "}});
    Confere(linhas[1], {{1, "10211222333000181005700123458    0000"},
                        {63, "123456780000000000000109 "},
                        {108, "I01DOC1      15012700000000150003410000001N2612263400"},
                        {315, "CENTRO      01310100SãO PAULO      SP"},
                        {386, "00000002 "}});
    Confere(linhas[2], {{1, "22160120270000000000200 "}});
    Confere(linhas[3], {{1, "6100570012345817200000005"},
                        {27, "0R$  0000000015000          15012701N26122601000011144477735JOS"},
                        {237, "PAGAR PREFERENCIALMENTE NAS AGENCIAS DO BANCO ITAU SA"},
                        {347, "01111444777350000 "}});
    Confere(linhas[4], {{1, "62UM "}, {72, "DOIS "}});
}

TEST(Itau, Cnab240) {
    TMotorDeTeste motor(cobItau, c240);
    TTitulo& t = motor.Emite("12345678");
    t.PercentualMulta = 2;
    t.DataBaixa = t.Vencimento + 10;
    t.TipoProtesto = tprNaoProtestar;
    t.SetDataProtesto(t.Vencimento + 5);
    motor.Emite("2").OcorrenciaOriginal.Tipo = toRemessaBaixar;
    const TLinhas linhas = motor.Remessa();
    ASSERT_EQ(TiposDe(linhas), "01PQRPQ59");
    Confere(linhas[0],
            {{33, "                    00057 000000012345 8"}, {164, "04000000 "}, {192, " "}, {225, " 000 "}});
    Confere(linhas[2], {{14, "P 0100057 000000012345 8109123456780        00000DOC1 "},
                        {101, "00000001N261220260"},
                        {221, "3001100000000000000 "}});
    Confere(linhas[3], {{129, "01310100"}});
    Confere(linhas[4], {{66, "216012027000000000000200"}});
    Confere(linhas[7], {{18, "00000700000500000000000030000"}});

    motor.Cedente.ContaDigito = "81";
    EXPECT_THAT(Recusa([&] { motor.Remessa(); }), HasSubstr("dígito da conta"));
}

TEST(Itau, Cnab400Return) {
    TMotorDeTeste motor(cobItau);
    std::string bytes =
        MontaRetorno(ContaDeTeste(cobItau), c400,
                     {{.NossoNumero = "1", .Ocorrencia = "03"}, {.NossoNumero = "2", .Ocorrencia = "57"}, {"3"}});
    bytes = Alterado(Alterado(Alterado(bytes, 2, 378, "00140048"), 3, 302, "1156"), 4, 393, "bl");
    motor.LerRetorno(bytes);
    const auto& titulos = motor.ListadeBoletos;
    EXPECT_THAT(titulos.at(0).Informe->MotivoRejeicaoComando, ElementsAre("14", "48"));
    EXPECT_THAT(titulos.at(0).Informe->DescricaoMotivoRejeicaoComando,
                ElementsAre(HasSubstr("JÁ REGISTRADO"), "48 - Outros Motivos"));
    EXPECT_THAT(titulos.at(1).Informe->DescricaoMotivoRejeicaoComando, ElementsAre("NÃO PROTESTAR"));
    EXPECT_EQ(titulos.at(2).Informe->DescricaoLiquidacao, "ITAÚ BANKLINE");
    EXPECT_EQ(titulos.at(2).Carteira, "109");
    EXPECT_THAT(Recusa([&] { motor.LerRetorno(Alterado(bytes, 1, 33, "54321")); }), HasSubstr("Conta: 54321"));
}

}  // namespace
}  // namespace torvic::boleto
