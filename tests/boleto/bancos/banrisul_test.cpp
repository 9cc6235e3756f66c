#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

TEST(Banrisul, Slip) {
    TMotorDeTeste motor(cobBanrisul);
    const TTitulo& titulo = motor.Emite("1");
    EXPECT_EQ(motor.Banco->MontaCodigoBarras(titulo), "04193169200000150002112341234567000000014095");
    // With 16 and 265 the first digit has to move, and with 265 it wraps.
    for (const std::string impresso : {"00000001.83", "12345678.25", "00000016.78", "00000265.06"}) {
        EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(motor.Emite(impresso.substr(0, 8))), impresso);
    }
    motor.Cedente.CodigoCedente = "123456789";
    motor.Cedente.ResponEmissao = tbBancoEmite;
    EXPECT_EQ(motor.Banco->CampoLivreCodigoBarras(titulo), "1112341234567000000014016");
    EXPECT_EQ(motor.Banco->CampoAgenciaCodigoCedente(titulo), "1234/123456.7.89");
}

TEST(Banrisul, Cnab400) {
    TMotorDeTeste motor(cobBanrisul);
    ComEncargos(motor.Emite("1"));
    motor.Emite("2").Textos->Instrucao1 = "09";
    const TLinhas linhas = motor.Remessa();
    Confere(linhas[0], {{1, "01REMESSA                 0012341234567 "}, {77, "041BANRISUL       261226 "}});
    Confere(linhas[1], {{63, "0000000183UM "},
                        {140, "041     08N26122609180000000000011050127000000000030000000000006000000000000700"},
                        {322, "0250201310100"},
                        {370, "10"}});
    Confere(linhas[2], {{157, "23  0" + std::string(57, ' ')}, {322, "   00"}, {370, "  "}});
}

TEST(Banrisul, Cnab240InBothVersions) {
    TMotorDeTeste motor(cobBanrisul, c240);
    ComEncargos(motor.Emite("1"));
    TTitulo& t = motor.Emite("2", 123.45_rs);
    t.PercentualMulta = 2;
    t.ValorDesconto = 10;
    t.TipoProtesto = tprNaoProtestar;
    t.Sacado = {.Pessoa = pOutras, .NomeSacado = "*****"};
    TLinhas linhas = motor.Remessa();
    Confere(linhas[1], {{9, "R0100020"}, {34, "1234123456789       01234 0000000123456  "}, {200, "00000000"}});
    Confere(linhas[2], {{38, "0000000183          11020DOC1 "},
                        {118, "117012027000000000000011105012027"},
                        {221, "1101030090000000000 "}});
    Confere(linhas[4], {{66, "116012027000000000000375"}, {180, std::string(28, '0') + " "}});
    Confere(linhas[5], {{142, "300000000000000000001000"}, {221, "000    09"}});
    Confere(linhas[6], {{18, "9000000000000000***** "}, {129, "00000000 "}});
    Confere(linhas[7], {{75, "000000000000246"}});

    motor.Banco->LayoutVersaoArquivo = 103;
    motor.Banco->LayoutVersaoLote = 60;
    linhas = motor.Remessa();
    Confere(linhas[1], {{9, "R01  060"}, {74, "Torvic"}, {200, "        "}});
    Confere(linhas[5], {{58, "11122"}, {221, "300    0900008050761"}});
    Confere(linhas[7], {{199, " 0000000000000000 000000000000  0 "}});
    Confere(linhas[8], {{115, "0 "}});
    t.Textos->Instrucao2 = "3";
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("Código de Baixa/Devolução informado incorretamente!"));
}

TEST(Banrisul, Returns) {
    TMotorDeTeste motor(cobBanrisul, c240);
    EXPECT_EQ(LeDetalhe(motor, "AB").OcorrenciaOriginal.Descricao(), "AB – Cobrança a Creditar (em trânsito)*");
    EXPECT_EQ(LeDetalhe(motor, "07").OcorrenciaOriginal.Descricao(), "07-Outras ocorrências");
    EXPECT_THAT(LeDetalhe(motor, "09", {{214, "AAX1"}}).Informe->DescricaoMotivoRejeicaoComando,
                ElementsAre("Baixa por pagamento", "00 - Outros Motivos"));
    EXPECT_THAT(RecusaDoRetorno(cobBanrisul, c240, 2, 71, "9"),
                HasSubstr("leitura do arquivo de retorno \"\" do(a) BANRISUL"));

    motor.LayoutRemessa = c400;
    EXPECT_THAT(LeDetalhe(motor, "03", {{383, "08  10"}}).Informe->MotivoRejeicaoComando, ElementsAre("08", "10"));
    EXPECT_THAT(LeDetalhe(motor, "02", {{383, "08  10"}}).Informe->MotivoRejeicaoComando, IsEmpty());
    EXPECT_EQ(LeDetalhe(motor, "06").NossoNumero, "0000000183");
    EXPECT_EQ(motor.Banco->MontaCodigoBarras(motor.Emite("1")), "04193169200000150002112341234567000000014095");
    EXPECT_EQ(RecusaDoRetorno(cobBanrisul, c400, 1, 31, "9"), "Agência\\Conta do arquivo inválido");
}

}  // namespace
}  // namespace torvic::boleto
