#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

TEST(Banestes, Slip) {
    TMotorDeTeste motor(cobBanestes);
    const TTitulo& titulo = motor.Emite("123");
    EXPECT_EQ(motor.Banco->CampoLivreCodigoBarras(titulo), "0000012300012345678402178");
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(titulo), "00000123-60");
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(motor.Emite("1")), "00000001-91");
    EXPECT_EQ(motor.Banco->CampoAgenciaCodigoCedente(titulo), "123/00012345678");
    motor.Cedente.Modalidade = "04";
    EXPECT_THAT(Recusa([&] { motor.Banco->MontaCodigoBarras(titulo); }), HasSubstr("modalidade"));
}

TEST(Banestes, Cnab400) {
    TMotorDeTeste motor(cobBanestes);
    motor.Cedente.TipoInscricao = pFisica;
    motor.Cedente.SetCNPJCPF("111.444.777-35");
    motor.Cedente.ContaDigito = "9";
    ComEncargos(motor.Emite("123"));
    Confere(motor.Remessa()[1], {{1, "1010001114447773500123456789 "},
                                 {63, "00000123601000000250      00000"},
                                 {108, "101DOC1      15012700000000150000210050101N261226P6100000000000011050127"},
                                 {275, "RUA DAS FLORES10 "},
                                 {327, "01310100"},
                                 {352, "UM "}});
    motor.Cedente.ResponEmissao = tbBancoPreEmite;
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("emissão do boleto"));
}

TEST(Banestes, Cnab240) {
    TMotorDeTeste motor(cobBanestes, c240);
    TTitulo& t = ComEncargos(motor.Emite("123"));
    t.SetCodigoMoraJuros("1");
    t.TipoProtesto = tprProtestarCorridos;
    motor.Carteira = "13";
    TTitulo& isento = motor.Emite("2", 20);
    isento.SetCodigoMoraJuros("3");
    isento.PercentualMulta = 2;
    motor.Carteira = "1";
    motor.Emite("3", 10);
    const TLinhas linhas = motor.Remessa();
    Confere(linhas[2], {{18, "00000 0000123456780 0000012360          11 22DOC1 "},
                        {118, "117012027000000000000011105012027"},
                        {221, "110103009"}});
    Confere(linhas[4], {{66, "116012027000000000000375"}});
    Confere(linhas[5], {{18, "3um "}, {99, "tres "}});
    Confere(linhas[6], {{58, "3"}, {118, "300000000"}});
    Confere(linhas[8], {{66, "216012027000000000000200"}});
    Confere(linhas[14],
            {{24, "00000100000000000015000"}, {76, "0000010000000000000200000000000100000000000001000000 "}});
}

TEST(Banestes, Returns) {
    TMotorDeTeste motor(cobBanestes);
    const TTitulo& t = LeDetalhe(motor, "03", {{174, "39"}, {319, "03  0048  "}});
    EXPECT_THAT(t.Informe->MotivoRejeicaoComando, ElementsAre("03", "00", "00", "48", "00"));
    EXPECT_THAT(t.Informe->DescricaoMotivoRejeicaoComando, ElementsAre("CODIGO DE SEGMENTO INVALIDO", "CEP INVALIDO"));
    EXPECT_EQ(t.EspecieDoc, "DV");
    EXPECT_EQ(t.DataCredito, t.DataOcorrencia);
    EXPECT_EQ(RecusaDoRetorno(cobBanestes, c400, 1, 37, "9"), "Agencia\\Conta do arquivo inválido");

    motor.LayoutRemessa = c240;
    const TTitulo& u = LeDetalhe(motor, "03", {{74, "00000000"}, {214, "  05  4832"}});
    EXPECT_THAT(u.Informe->MotivoRejeicaoComando, ElementsAre("05", "48"));
    EXPECT_EQ(u.EspecieDoc, "BDP");
    EXPECT_EQ(u.Vencimento, motor.DataArquivo);
    EXPECT_EQ(RecusaDoRetorno(cobBanestes, c240, 1, 70, "9"), "Conta do arquivo inválida.");
    EXPECT_EQ(RecusaDoRetorno(cobBanestes, c240, 2, 9, "R"), " não é um arquivo de retorno.");
}

}  // namespace
}  // namespace torvic::boleto
