#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

TEST(BRB, Slip) {
    TMotorDeTeste motor(cobBRB);
    const TTitulo& titulo = motor.Emite("123");
    EXPECT_EQ(motor.Banco->MontaCodigoBarras(titulo), "07094169200000150000000120012345100012307054");
    EXPECT_EQ(motor.Banco->CampoAgenciaCodigoCedente(titulo), "000-012.001.234-5");
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(motor.Emite("15")), "100001507078");
    EXPECT_THAT(Recusa([&] { motor.Banco->MontaCodigoBarras(motor.Emite("1000000")); }), HasSubstr("nosso número"));
    motor.Cedente.Modalidade.clear();
    EXPECT_THAT(Recusa([&] { motor.Banco->MontaCodigoBarras(titulo); }), HasSubstr("Campo Modalidade não informado"));
}

TEST(BRB, Remittance) {
    TMotorDeTeste motor(cobBRB);
    ComEncargos(motor.Emite("123"));
    // The header has 39 characters, the detail and the trailer 400 each, and three line ends add
    // 6, which makes 845.
    EXPECT_EQ(motor.TextoRemessa(1).size(), 845u);
    EXPECT_EQ(motor.Remessa()[0], "DCB001075012001234520261226102030000002");
    Confere(motor.Remessa()[1], {{1, "01012001234511144477735   JOSÉ DA CONCEIÇÃO "},
                                 {112, "SP013101001SEU          1261220262100020700050 "},
                                 {188, "1501202700000000015000100012307054500000000000001100000000000700"},
                                 {252, "5305012027000000000003000100030000250TORVIC COMÉRCIO"}});

    TTitulo& t = motor.Emite("2");
    t.DataLimitePagamento = t.Vencimento;
    t.SetDataProtesto(t.Vencimento + 5);
    motor.Cedente.Modalidade = "3";
    // The last two digits, 05, are the days from the due date to the protest.
    Confere(motor.Remessa()[2], {{210, "000000000000"}, {276, "13000905"}});
}

}  // namespace
}  // namespace torvic::boleto
