#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

TEST(Santander, Slip) {
    TMotorDeTeste motor(cobSantander);
    const TTitulo& titulo = motor.Emite("123456789012");
    EXPECT_EQ(motor.Banco->MontaCodigoBarras(titulo), "03397169200000150009123456712345678901230101");
    EXPECT_EQ(motor.Banco->CampoAgenciaCodigoCedente(titulo), "1234-5/1234567");
    motor.Carteira = "5";
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(motor.Emite("1")), "000000000001 9");
    EXPECT_EQ(motor.Banco->CampoCarteiraImpresso(motor.Emite("1")), "101");
    motor.Cedente.CodigoCedente = "12345678";
    EXPECT_THAT(Recusa([&] { motor.Banco->MontaCodigoBarras(titulo); }), HasSubstr("código do cedente"));
}

TEST(Santander, Cnab400) {
    TMotorDeTeste motor(cobSantander);
    motor.Cedente.CodigoTransmissao = "12345";
    ComEncargos(motor.Emite("1")).Textos->Instrucao1 = "02";
    const TLinhas linhas = motor.Remessa();
    Confere(linhas[0], {{27, "00000000000000012345"}, {77, "033SANTANDER      2612260000000000000000 "}});
    Confere(linhas[1], {{1, "1021122233300018112345000000000000000SEU "},
                        {63, "00000019000000 40250"},
                        {108, "501DOC1      15012700000000150000331234501N26122602060000000000011050127"},
                        {180, "000000000030000000000006000000000000700"},
                        {382, " I46      10 "}});
    Confere(linhas[3], {{18, "00000000000000012345          01DOIS "}, {383, "I46"}});

    motor.Cedente.ResponEmissao = tbBancoEmite;
    Confere(motor.Remessa()[1], {{108, "1"}, {143, "00000"}});
    motor.Emite("10000000");
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("nosso número"));
}

TEST(Santander, Cnab240) {
    TMotorDeTeste motor(cobSantander, c240);
    motor.Cedente.SetConta("1234");
    TTitulo& t = ComEncargos(motor.Emite("1"));
    t.TipoDiasProtesto = dcUteis;
    motor.Emite("2").OcorrenciaOriginal.Tipo = toRemessaBaixar;
    const TLinhas linhas = motor.Remessa();
    ASSERT_EQ(TiposDe(linhas), "01PQRSP59");
    Confere(linhas[0], {{17, "2011222333000181123400001234567 "}});
    Confere(linhas[2], {{14, "P 011234500000123460000012346  0000000000019121  DOC1 "},
                        {101, "00000 02N26122026117012027000000000000011105012027000000000000300"},
                        {221, "210203000 "}});
    Confere(linhas[4], {{66, "116012027000000000000375"}, {100, "um "}, {140, "dois "}});
    Confere(linhas[5], {{18, "2tres "}});
    Confere(linhas[6], {{14, "P 02"}, {118, "300000000"}, {221, "0002000"}});

    t.Textos->Instrucao2 = "4";
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("Código de Baixa/Devolução informado incorretamente!"));
    t.EspecieDoc = "NS";
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("Espécie de documento informada incorretamente!"));
    motor.Cedente.ContaDigito = "X";
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("dígito da conta"));
}

TEST(Santander, Returns) {
    TMotorDeTeste motor(cobSantander);
    const TTitulo& t =
        LeDetalhe(motor, "03", {{135, "02001   023"}, {174, "07"}, {202, "0000000000150"}, {267, "0000000000025"}});
    EXPECT_THAT(t.Informe->DescricaoMotivoRejeicaoComando,
                ElementsAre("001-NOSSO NUMERO NAO NUMERICO", "023 - Outros Motivos"));
    EXPECT_EQ(t.EspecieDoc, "LC");
    EXPECT_EQ(t.ValorMoraJuros, 1.75_rs);
    EXPECT_THAT(LeDetalhe(motor, "03", {{135, "00001"}}).Informe->MotivoRejeicaoComando, IsEmpty());
    EXPECT_EQ(LeDetalhe(motor, "53").OcorrenciaOriginal.Descricao(), "53-Título DDA Recusado Pela CIP");

    motor.LayoutRemessa = c240;
    EXPECT_EQ(LeDetalhe(motor, "06").NossoNumero, "0000000000019");
    EXPECT_THAT(LeDetalhe(motor, "06", {{209, "0004"}}).Informe->DescricaoMotivoRejeicaoComando,
                ElementsAre("04-Compensação eletrônica"));
    EXPECT_THAT(LeDetalhe(motor, "02", {{209, "0004"}}).Informe->MotivoRejeicaoComando, IsEmpty());
    EXPECT_EQ(LeDetalhe(motor, "51").OcorrenciaOriginal.Descricao(), "51-Título DDA Reconhecido Pelo Sacado");
    EXPECT_THAT(RecusaDoRetorno(cobSantander, c240, 1, 38, "9"), HasSubstr("não correspondem"));
}

}  // namespace
}  // namespace torvic::boleto
