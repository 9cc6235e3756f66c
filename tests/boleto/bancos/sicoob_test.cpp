#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

TEST(Sicoob, Slip) {
    TMotorDeTeste motor(cobBancoob);
    TTitulo& titulo = motor.Emite("1");
    EXPECT_EQ(motor.Banco->MontaCodigoBarras(titulo).substr(19), "1432101012345600000018001");
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(titulo), "0000001-8");
    motor.Cedente.CodigoCedente = "1234567";
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(titulo), "0000001-0");
    EXPECT_EQ(motor.Banco->CampoAgenciaCodigoCedente(titulo), "4321/123456-7");
    titulo.SetCarteira("2");
    EXPECT_THAT(Recusa([&] { motor.Banco->MontaCodigoBarras(titulo); }), HasSubstr("Carteira Inválida."));
}

TEST(Sicoob, Cnab400) {
    TMotorDeTeste motor(cobBancoob);
    TTitulo& t = ComEncargos(motor.Emite("1"));
    const TLinhas linhas = motor.Remessa();
    Confere(linhas[0],
            {{12, "COBRANÇA       43215000123456 "}, {57, "TORVIC COMéRCIO LTDA756BANCOOBCED     2612260000007"}});
    Confere(linhas[1], {{18, "43215000123456000000SEU "},
                        {63, "0000000000180100 "},
                        {106, "20101DOC1 "},
                        {140, "756432150102612260000001100025000205012700000000003009"},
                        {312, "CENTRO         01310100"},
                        {352, "UMDOISTRES "},
                        {392, "10 "}});
    t.ValorMoraJuros = 100;
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("Campo juros"));
}

TEST(Sicoob, Cnab240) {
    TMotorDeTeste motor(cobBancoob, c240);
    ComEncargos(motor.Emite("1")).TipoMoraJuros = tmjTaxaMensal;
    TTitulo& t = motor.Emite("0");
    t.TipoProtesto = tprNegativar;
    t.DiasDeNegativacao = 5;
    t.Sacado->CNPJCPF = "11.222.333/0001-81";
    const TLinhas linhas = motor.Remessa();
    Confere(linhas[2], {{18, "0432150000000123456 000000001801014     10 22DOC1 "},
                        {106, " 02N26122026217012027000000000000011105012027"},
                        {221, "1100   09"}});
    Confere(linhas[4], {{66, "116012027000000000000375"}, {100, "um "}});
    Confere(linhas[5], {{18, "3umdoistres "}});
    Confere(linhas[6], {{38, "0000000000"}, {118, "000000000"}, {221, "805"}});
    Confere(linhas[7], {{18, "2011222333000181"}, {154, "0"}});
    motor.Cedente.ResponEmissao = tbBancoPreEmite;
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("emissão do boleto"));
}

TEST(Sicoob, Returns) {
    TMotorDeTeste motor(cobBancoob);
    EXPECT_EQ(LeDetalhe(motor, "06").DataCredito, TData(2027, 1, 18));

    motor.LayoutRemessa = c240;
    const TTitulo& t = LeDetalhe(motor, "17", {{214, "0400"}});
    EXPECT_EQ(t.OcorrenciaOriginal.CodigoBanco(), "17");
    EXPECT_EQ(t.OcorrenciaOriginal.Tipo, toRetornoLiquidadoAposBaixaOuNaoRegistro);
    EXPECT_EQ(t.Informe->CodigoLiquidacao, "04");
    EXPECT_THAT(t.Informe->DescricaoMotivoRejeicaoComando, ElementsAre("Compensação Eletrônica"));

    const std::string bytes = MontaRetorno(ContaDeTeste(cobBancoob), c240, {{"1"}});
    motor.LerRetorno(Alterado(Alterado(bytes, 4, 14, "W 03"), 4, 29, "08"));
    EXPECT_THAT(motor.ListadeBoletos.at(0).Informe->DescricaoMotivoRejeicaoComando,
                ElementsAre("Nosso Número Inválido"));
    EXPECT_EQ(RecusaDoRetorno(cobBancoob, c240, 1, 70, "9"),
              "Conta do arquivo 000000012349 inválida, config 0000000123456");
    EXPECT_EQ(RecusaDoRetorno(cobBancoob, c240, 1, 57, "9"), "Agencia do arquivo 04329 inválida, config 4321");
}

}  // namespace
}  // namespace torvic::boleto
