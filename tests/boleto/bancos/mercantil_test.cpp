#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

TEST(Mercantil, Slip) {
    TMotorDeTeste motor(cobBancoMercantil);
    TTitulo& titulo = motor.Emite("123");
    titulo.SetVencimento({2024, 3, 1});
    EXPECT_EQ(motor.Banco->MontaCodigoBarras(titulo), "38996964200000150001234220100012341234567890");
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(titulo), "22010001234");
    titulo.ValorDesconto = 1;
    motor.Cedente.CodigoCedente = "4567";
    EXPECT_EQ(motor.Banco->CampoLivreCodigoBarras(titulo), "1234220100012344567000002");
}

TEST(Mercantil, Cnab400) {
    TMotorDeTeste motor(cobBancoMercantil);
    TTitulo& t = ComEncargos(motor.Emite("123"));
    t.Textos->Instrucao1 = "9";
    Confere(motor.Remessa()[0], {{27, "1234011222333000181 "}, {382, "01600   00007"}});
    Confere(motor.Remessa()[1], {{1, "10920000000000250160127     1234567890000"},
                                 {60, "SEU123422010001234     0112223330001810000015000101DOC1 "},
                                 {140, "3890000001N2612269000"},
                                 {193, std::string(26, '0')},
                                 {327, "01310100"}});
    t.Carteira = "A";
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("Campo carteira"));
}

}  // namespace
}  // namespace torvic::boleto
