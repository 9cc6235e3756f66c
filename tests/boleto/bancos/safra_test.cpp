#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

TEST(Safra, Slip) {
    TMotorDeTeste motor(cobBancoSafra);
    const TTitulo& titulo = motor.Emite("1");
    EXPECT_EQ(motor.Banco->MontaCodigoBarras(titulo), "42298169200000150007012341234567850000000012");
    EXPECT_EQ(motor.Banco->CampoAgenciaCodigoCedente(titulo), "01234 / 123456785");
    EXPECT_EQ(motor.Banco->CalculoDigitoNossoNumero(motor.Emite("14")), "1");
    EXPECT_EQ(motor.Banco->CalculoDigitoNossoNumero(motor.Emite("6")), "0");
}

TEST(Safra, Cnab400) {
    TMotorDeTeste motor(cobBancoSafra);
    TTitulo& t = ComEncargos(motor.Emite("1"));
    t.Textos->Instrucao1 = "16";
    t.Textos->Instrucao3 = "5";
    Confere(motor.Remessa()[1], {{18, "01234123456785      seu "},
                                 {63, "000000001 "},
                                 {102, "000 05101DOC1 "},
                                 {140, "4220000001N2612261610"},
                                 {206, "1601270250000"},
                                 {389, "422007"}});
    t.OcorrenciaOriginal.Tipo = toRemessaConcederAbatimento;
    Confere(motor.Remessa()[1], {{109, "04"}, {206, "0000000000700"}});
    Confere(motor.TextoRemessa(999), {{27, "01234123456785 "}, {392, "999"}});
    Confere(motor.TextoRemessa(1000), {{392, "001"}});
    t.Carteira.clear();
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("Campo carteira"));
}

TEST(Safra, FineAskedForByTheSecondInstruction) {
    TMotorDeTeste motor(cobBancoSafra);
    ComEncargos(motor.Emite("1")).Textos->Instrucao2 = "16";
    Confere(motor.Remessa()[1], {{206, "1601270250000"}});
}

TEST(Safra, Cnab240) {
    TMotorDeTeste motor(cobBancoSafra, c240);
    motor.Cedente.CaracTitulo = tcCaucionada;
    TTitulo& t = ComEncargos(motor.Emite("1"));
    t.Textos->Instrucao1 = "9";
    motor.Emite("2").OcorrenciaOriginal.Tipo = toRemessaBaixar;
    const TLinhas linhas = motor.Remessa();
    ASSERT_EQ(TiposDe(linhas), "01PQRP59");
    Confere(linhas[2], {{38, "000000001           12132DOC1 "},
                        {101, "01234 02N26122026117012027000000000000011105012027"},
                        {221, "910 03009"}});
    Confere(linhas[3], {{154, "0"}, {210, "422000000001 "}});
    Confere(linhas[4], {{66, "116012027000000000000375"}});
    Confere(linhas[5], {{118, "300000000"}, {221, "300"}});
    Confere(linhas[6], {{24, std::string(46, '0') + "00000200000000000030000"}});

    t.Sacado->Pessoa = pNenhum;
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("tipo de pessoa do sacado"));
    t.TipoDesconto = tdValorAntecipacaoDiaUtil;
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("tipo de desconto"));
    motor.Cedente.CaracTitulo = tcVendor;
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("tipo de cobrança"));
}

TEST(Safra, Returns) {
    TMotorDeTeste motor(cobBancoSafra);
    EXPECT_THAT(LeDetalhe(motor, "03", {{105, "001"}}).Informe->DescricaoMotivoRejeicaoComando,
                ElementsAre("001-MOEDA INVÁLIDA"));
    EXPECT_THAT(LeDetalhe(motor, "02", {{105, "001"}}).Informe->MotivoRejeicaoComando, IsEmpty());
    EXPECT_TRUE(LeDetalhe(motor, "41").OcorrenciaOriginal.EhPagamento());
    EXPECT_EQ(RecusaDoRetorno(cobBancoSafra, c400, 1, 27, "9"), "Código da Empresa do arquivo inválido");
}

}  // namespace
}  // namespace torvic::boleto
