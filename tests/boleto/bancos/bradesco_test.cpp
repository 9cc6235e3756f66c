#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

TEST(Bradesco, Slip) {
    TMotorDeTeste motor(cobBradesco);
    const TTitulo& titulo = motor.Emite("2");
    const std::string barras = motor.Banco->MontaCodigoBarras(titulo);
    EXPECT_EQ(barras, "23792169200000150001234090000000000200123450");
    EXPECT_EQ(motor.Banco->MontaLinhaDigitavel(barras), "23791.23405 90000.000001 02001.234505 2 16920000015000");
    EXPECT_EQ(motor.Banco->CampoAgenciaCodigoCedente(titulo), "1234-5/0012345-6");
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(titulo), "09/00000000002-P");
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(motor.Emite("1")), "09/00000000001-1");
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(motor.Emite("7")), "09/00000000007-0");
}

TEST(Bradesco, Cnab400) {
    TMotorDeTeste motor(cobBradesco);
    TTitulo& t = motor.Emite("2", 200);
    t.MultaEmValor = true;
    t.PercentualMulta = 5;
    t.ValorMoraJuros = 0.335_rs;
    t.ValorDesconto = 10;
    t.DataDesconto = {2027, 1, 10};
    t.SetDataProtesto(t.Vencimento + 15);
    t.Textos->Mensagem = {"primeira", "ação", "terceira"};
    const TLinhas linhas = motor.Remessa();
    ASSERT_EQ(TiposDe(linhas), "0129");
    Confere(linhas[0], {{1, "01REMESSA01COBRANCA       00000000000000004567TORVIC COMéRCIO LTDA "},
                        {77, "237BRADESCO       261226        MX0000007 "}});
    Confere(linhas[1], {{21, "00090123400123456"},
                        {63, "0002025000000000002P00000000002 "},
                        {106, "2  01DOC1      150127000000002000000000000"},
                        {148, "01N26122606150000000000034100127000000000100000"},
                        {219, "0100011144477735JOSé DA CONCEIçãO "},
                        {275, "RUA DAS FLORES 10 AP 2 "},
                        {327, "01310100PRIMEIRA "}});
    Confere(linhas[2], {{1, "2ACAO "}, {82, "TERCEIRA "}, {367, "009012340012345600000000002P000003"}});
}

TEST(Bradesco, OnlyABankThatPrintsTheSlipMayNumberIt) {
    TMotorDeTeste motor(cobBradesco);
    motor.Emite().NossoNumero.clear();
    EXPECT_THAT(Recusa([&] { motor.Remessa(); }), HasSubstr("Título DOC1: Campo nosso número não informado"));
    motor.Cedente.ResponEmissao = tbBancoEmite;
    motor.Emite("2");
    Confere(motor.Remessa()[1], {{71, "000000000000"}});
    Confere(motor.Remessa()[2], {{71, "00000000002P"}, {93, "1"}});
}

TEST(Bradesco, Cnab240) {
    TMotorDeTeste motor(cobBradesco, c240);
    motor.Cedente.ContaDigito = "6X";
    TTitulo& t = motor.Emite("2", 200);
    t.MultaEmValor = true;
    t.PercentualMulta = 5;
    t.SetDataProtesto(t.Vencimento + 5);
    t.DataBaixa = t.Vencimento + 30;
    motor.Emite("3").OcorrenciaOriginal.Tipo = toRemessaCancelarInstrucaoProtesto;
    EXPECT_EQ(motor.TextoRemessa(7).size(), 2420u);
    const TLinhas linhas = motor.Remessa();
    Confere(linhas[0], {{1, "23700000         211222333000181"},
                        {53, "0123450000000123456XTorvic Comércio Ltda "},
                        {143, "12612202610203000000708406250"},
                        {192, "REMESSA-PRODUCAO "}});
    Confere(linhas[1], {{1, "23700011R01  042 2011222333000181"}, {184, "000000072612202600000000 "}});
    Confere(linhas[2], {{1, "2370001300001P 010123450000000123456 0090000000000000002P11122DOC1 "},
                        {78, "1501202700000000002000000000002N261220263"},
                        {196, "DOC1 "},
                        {221, "105103009"}});
    Confere(linhas[3], {{18, "1000011144477735José da Conceição "}, {129, "01310100São Paulo      SP0"}});
    Confere(linhas[4], {{66, "216012027000000000000250"}, {231, "3"}});
    Confere(linhas[5], {{14, "P 11"}, {221, "300200009"}});
}

TEST(Bradesco, ReturnCodesDependOnTheLayout) {
    const struct {
        TLayoutRemessa Layout;
        const char *Codigo, *Descricao;
        bool Pagamento;
    } casos[] = {
        {c400, "15", "15-Liquidação em Cartório", true},
        {c240, "15", "15-Franco de Pagamento", false},
        {c240, "20", "46-Instrução para Cancelar Protesto Confirmada", false},
        {c400, "02", "02-Entrada Confirmada", false},
        {c400, "99", "99-Outras ocorrências", false},
    };
    for (const auto& caso : casos) {
        TMotorDeTeste motor(cobBradesco);
        motor.LerRetorno(
            MontaRetorno(ContaDeTeste(cobBradesco), caso.Layout, {{.NossoNumero = "1", .Ocorrencia = caso.Codigo}}));
        const TOcorrencia& ocorrencia = motor.ListadeBoletos.at(0).OcorrenciaOriginal;
        EXPECT_EQ(ocorrencia.CodigoBanco(), caso.Codigo);
        EXPECT_EQ(ocorrencia.Descricao(), caso.Descricao);
        EXPECT_EQ(ocorrencia.EhPagamento(), caso.Pagamento);
    }
}

}  // namespace
}  // namespace torvic::boleto
