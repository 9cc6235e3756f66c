#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

TEST(Nordeste, Slip) {
    TMotorDeTeste motor(cobBancoDoNordeste);
    const TTitulo& titulo = motor.Emite("12345");
    EXPECT_EQ(motor.Banco->CampoLivreCodigoBarras(titulo), "1234001234560012345521000");
    EXPECT_EQ(motor.Banco->CampoAgenciaCodigoCedente(titulo), "1234 / 0012345-6");
    for (const std::string impresso : {"1234567-9", "0000006-0", "0000005-1"}) {
        EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(motor.Emite(impresso.substr(0, 7))), impresso);
    }
}

TEST(Nordeste, Cnab400) {
    TMotorDeTeste motor(cobBancoDoNordeste);
    ComEncargos(motor.Emite("12345"));
    TTitulo& simples = motor.Emite("2");
    const TLinhas linhas = motor.Remessa();
    Confere(linhas[0], {{27, "12340000123456 "}, {77, "004B. DO NORDESTE 261226"}});
    Confere(linhas[1], {{18, "1234000012345602    SEU "},
                        {63, "0012345500000000000000000000000000300        401DOC1 "},
                        {140, "0000000 01N2612260000"},
                        {315, "AP 2        01310100"},
                        {392, "100"}});
    Confere(linhas[2], {{392, "990"}});
    simples.NossoNumero.clear();
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("nosso número"));
}

TEST(Nordeste, TheDateOfCreditIsNotReadAsRejections) {
    TMotorDeTeste motor(cobBancoDoNordeste);
    const TTitulo& pago = LeDetalhe(motor, "16");
    EXPECT_EQ(pago.DataCredito, TData(2027, 1, 18));
    EXPECT_THAT(pago.Informe->DescricaoMotivoRejeicaoComando, IsEmpty());
    const TTitulo& recusado = LeDetalhe(motor, "51", {{280, "1"}, {296, "010000"}, {356, "1"}});
    EXPECT_THAT(recusado.Informe->DescricaoMotivoRejeicaoComando,
                ElementsAre("01-Falta valor do IOC.", "18-Vencimento Inválido.",
                            "77-Dias vencidos superior ao prazo de devolução."));
    EXPECT_EQ(recusado.OcorrenciaOriginal.Descricao(), "51-Entrada Rejeitada");
}

}  // namespace
}  // namespace torvic::boleto
