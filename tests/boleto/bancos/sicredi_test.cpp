#include <filesystem>

#include "boleto/apoio.h"

namespace torvic::boleto {
namespace {

TEST(Sicredi, Slip) {
    TMotorDeTeste motor(cobSicred);
    TTitulo& titulo = motor.Emite("1");
    EXPECT_EQ(motor.Banco->MontaCodigoBarras(titulo), "74894169200000150001126200001301006812345108");
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(titulo), "26/200001-3");
    EXPECT_EQ(motor.Banco->CampoAgenciaCodigoCedente(titulo), "0100.68.12345");
    titulo.DataDocumento = {2024, 5, 1};
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(titulo), "24/200001-8");

    motor.Cedente.ResponEmissao = tbBancoEmite;
    titulo.SetNossoNumero("0");
    EXPECT_EQ(motor.Banco->CampoNossoNumeroImpresso(titulo), "");
    EXPECT_THAT(Recusa([&] { motor.Banco->MontaCodigoBarras(titulo); }), HasSubstr("nosso número não informado"));
}

TEST(Sicredi, TenFileNamesADay) {
    std::string pasta = std::filesystem::temp_directory_path() / "torvic-sicredi-XXXXXX";
    TMotorDeTeste motor(cobSicred);
    motor.DirArqRemessa = mkdtemp(pasta.data());
    motor.Emite();
    for (const char* extensao : {"crm", "rm2", "rm3", "rm4", "rm5", "rm6", "rm7", "rm8", "rm9", "rm0"}) {
        EXPECT_EQ(motor.GravaArquivoRemessa(1), pasta + "/12345D26." + extensao);
    }
    motor.Cedente.CodigoCedente = "../12345";
    EXPECT_EQ(Recusa([&] { motor.Banco->NomeArquivoRemessa(); }), "Número máximo de 10 arquivos de remessa alcançado");
    std::filesystem::remove_all(pasta);
}

TEST(Sicredi, ProtestsFromTheThirdDay) {
    TMotorDeTeste motor(cobSicred);
    TTitulo& t = motor.Emite("1");
    t.SetDataProtesto(t.Vencimento + 3);
    Confere(motor.Remessa()[1], {{157, "0603"}});
}

TEST(Sicredi, Cnab400) {
    TMotorDeTeste motor(cobSicred);
    TTitulo& t = ComEncargos(motor.Emite("1"));
    t.EspecieDoc = "DSI";
    t.DataNegativacao = t.Vencimento + 2;
    t.OcorrenciaOriginal.Tipo = toRemessaOutrasOcorrencias;
    t.OcorrenciaOriginal.CampoAlterado = caCarteiraCobranca;
    t.Textos->Informativo = {"a", "b", "c", "d", "e", "f"};
    t.Sacado->SacadoAvalista = {pFisica, "João", "111.444.777-35", "Av", "1", "", "Sul", "Canoas", "RS", "90010-000"};
    t.ValorDesconto2 = 4;
    t.DataDesconto2 = {2027, 1, 6};
    TLinhas linhas = motor.Remessa();
    ASSERT_EQ(TiposDe(linhas), "01255679");
    Confere(linhas[0],
            {{27, "1234511222333000181 "}, {77, "748SICREDI        20261226        0000007"}, {391, "2.00"}});
    Confere(linhas[1], {{1, "1AAA            AAA "},
                        {48, "262000013      20261226FN B "},
                        {93, "0250            31SEU       1501270000000015000         JN26122606100000000000011050127"},
                        {193, "00000000000000000000000700100001114447773"},
                        {275, "RUA DAS FLORES,10,CENTRO,SAO PAULO,SP "},
                        {327, "013101000000011144477735   JOAO "}});
    Confere(linhas[2], {{13, "262000013UM "}, {342, "SEU "}});
    Confere(linhas[4], {{1, "5E12345SEU        A05E "}, {102, "06F "}, {266, "08 "}});
    Confere(linhas[5], {{1, "6      262000013SEU "}, {152, "90010000RS"}});
    Confere(linhas[6], {{55, "0601270000000000400"}});

    motor.Cedente.Modalidade = "3";
    linhas = motor.Remessa();
    Confere(linhas[1],
            {{1, "1C A"}, {57, " B             N  "}, {150, " 261226    "}, {335, "SAO PAULO "}, {360, "SP00000 "}});
    Confere(linhas[3], {{8, "0262000013 C01A "}});
}

TEST(Sicredi, Cnab240) {
    TMotorDeTeste motor(cobSicred, c240);
    ComEncargos(motor.Emite("1"));
    TTitulo& t = motor.Emite("2");
    t.DataNegativacao = t.Vencimento + 5;
    const TLinhas linhas = motor.Remessa();
    Confere(linhas[2], {{18, "00100 0000000123456 2620000130000000000011122DOC1 "},
                        {106, " 99N26122026117012027000000000000011105012027"},
                        {221, "110106009"}});
    Confere(linhas[3], {{34, "JOSE DA CONCEICAO "}, {74, "RUA DAS FLORES, 10 "}});
    Confere(linhas[4], {{66, "216012027000000000000250"}, {100, "UM "}});
    Confere(linhas[5], {{221, "805"}});
    t.OcorrenciaOriginal.Tipo = toRemessaExcluirNegativacaoSerasaEBaixar;
    Confere(motor.Remessa()[5], {{16, "76"}, {221, "905"}});

    motor.Cedente.ResponEmissao = tbBancoPreEmite;
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("emissão do boleto"));
    motor.Cedente.ContaDigito = "61";
    EXPECT_THAT(RecusaDaRemessa(motor), HasSubstr("dígito da conta"));
}

TEST(Sicredi, Returns) {
    TMotorDeTeste motor(cobSicred);
    const TTitulo& t = LeDetalhe(motor, "03", {{175, "J"}, {319, "A100  Z900"}});
    EXPECT_EQ(t.NossoNumero, "262000013");
    EXPECT_EQ(t.EspecieDoc, "DSI");
    EXPECT_EQ(t.DataCredito, TData(2027, 1, 18));
    EXPECT_THAT(t.Informe->DescricaoMotivoRejeicaoComando,
                ElementsAre("A1-Praça do pagador não cadastrada", "Z9 - Outros Motivos"));
    EXPECT_THAT(LeDetalhe(motor, "06").Informe->DescricaoMotivoRejeicaoComando,
                ElementsAre("00-Ocorrência aceita, liquidação normal"));
    EXPECT_THAT(LeDetalhe(motor, "19", {{295, "A"}}).Informe->DescricaoMotivoRejeicaoComando,
                ElementsAre("A - Aceito"));
    EXPECT_THAT(LeDetalhe(motor, "81", {{319, "S2"}}).Informe->DescricaoMotivoRejeicaoComando,
                ElementsAre("S2 - Motivos não identificados"));
    EXPECT_EQ(RecusaDoRetorno(cobSicred, c400, 1, 27, "9"), "Agencia\\Conta do arquivo inválido");

    motor.LayoutRemessa = c240;
    motor.LeCedenteRetorno = true;
    EXPECT_EQ(LeDetalhe(motor, "06").NossoNumero, "026200001");
    EXPECT_EQ(LeDetalhe(motor, "06", {{133, "1000011144477735"}}).Sacado->CNPJCPF, "11144477735");
    EXPECT_EQ(LeDetalhe(motor, "10").OcorrenciaOriginal.Descricao(), "10-Outras ocorrências");
    EXPECT_THAT(LeDetalhe(motor, "26", {{214, "00A907"}}).Informe->DescricaoMotivoRejeicaoComando,
                ElementsAre("00 - Outros motivos", "", "07 - Agência/Conta/DV inválido"));
    motor.LerNossoNumeroCompleto = true;
    EXPECT_EQ(LeDetalhe(motor, "06").NumeroEmitido(), "1");
}

}  // namespace
}  // namespace torvic::boleto
