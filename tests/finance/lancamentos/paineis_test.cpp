#include "finance/contas/dados/exclusao.h"
#include "platform/system/segredo.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/painel.h"
#include "support/espera_sem_saida.h"
#include "support/financeiro/contas.h"
#include "support/financeiro/titulos_gravados.h"

namespace torvic {
namespace {

using enum TTipoTitulo;
using testing::ElementsAre;

class PainelDiferenca : public TTesteDeContas {
protected:
    PainelDiferenca() {
        Sql("insert into ccustop (descricao,tipox) values ('JUROS PAGOS','D'),('JUROS RECEBIDOS','R')");
        Sql("insert into ccustos (descricao,tipox) values ('MORA','A')");
    }

    /// Pays the current title today, saves it and agrees to post the difference.
    void Paga(const QString& valor) {
        ClicaCelula(&form->Grade(), form->RecPag().Posicao(), "cliente");
        PreencheCelula(&form->Grade(), "datapagamento", "15032024\n");
        PreencheCelula(&form->Grade(), "valorreal", valor + "\n");
        Salva();
    }
    void Salva() {
        robo.Sim("Deseja lançar esta diferença");
        Tecla(*form, Qt::ALT | Qt::Key_S);
        painel = form->PainelAberto();
        if (!painel) throw std::runtime_error("no panel opened");
        Digita(*form, "JU\nMO\n");
    }

    const TSql colunas = "documento,tipo,valorprevisto,valorreal,tipolancamento,numeroprotocolo,custoprincipal";
    TCprContas* form = nullptr;
    TPainelFlutuante* painel = nullptr;
};

TEST_F(PainelDiferenca, WhatIsMissingBecomesAnOpenTitle) {
    MostraFilial();
    Lanca({.Empresa = "FILIAL", .Documento = "NF1", .DocumentoAuxiliar = "OS-1"});
    form = &Abre();
    Paga("90");
    EXPECT_TRUE(TextoDaJanela(*painel).contains("R$ 10,00"));
    EXPECT_FALSE(BotaoDe(*painel, "Recebido")->isEnabled());
    robo.Ok("a data de Vencimento está Incorreta").Nao("data de vencimento está diferente do ano atual");
    Clica(*painel, "Siga");
    Digita(*form, "10062204\n");
    EXPECT_TRUE(painel->Aberto());
    Digita(*form, "10062024");
    SalvaPng(*form, "contas_diferenca");
    Digita(*form, "\n");

    // It stays with its order, which would be invoiced again.
    EXPECT_THAT(ColunasDosTitulos(colunas + ",datavencimento,documentoauxiliar,empresa"),
                ElementsAre("NF1|4|100|90|NORMAL|D||15/03/2024|OS-1|FILIAL",
                            "NF1-D|2|10||NORMAL||JUROS RECEBIDOS|10/06/2024|OS-1|FILIAL"));
    EXPECT_FALSE(painel->Aberto());
    EXPECT_TRUE(form->RecPag().Localiza("documento", "NF1-D"));
}

TEST_F(PainelDiferenca, ALateDateIsReleasedOnce) {
    const QString senha = CodificaSenha("ABC");
    Sql({"insert into vendedor (id_vendedor,apelido,tipousuario,direitosenha) values (50,'BETO','SUPERVISOR',?)",
         senha});
    GravaDireito(50, "cprpagamentoretroativoreceber", true);
    DefineDireito("cprpagamentoretroativoreceber", false);
    Lanca();
    form = &AbreNoPrimeiro();
    PreencheCelula(&form->Grade(), "datapagamento", "01032024\n");
    PreencheCelula(&form->Grade(), "valorreal", "90\n");
    robo.Janela("Data Retroativa", [](QWidget& janela) {
        ControleDe<TCombo>(janela)->DefineTexto("BETO");
        Preenche(ControleDe(janela, "Senha"), "abc\n");
    });
    Salva();
    ControleDe<TEditData>(*painel, "DfDataVencimento")->DefineData(HojeDoTeste + 30);
    Clica(*painel, "Siga");
    EXPECT_THAT(ColunasDosTitulos("valorprevisto,datapagamento"), ElementsAre("100|01/03/2024", "10|"));
}

TEST_F(PainelDiferenca, TheCentreOffersOnlyItsChartAccountsSoThatWhatRemainsCanBePaid) {
    Sql("insert into ccustos (descricao,tipox) values ('MOEDA','A')");
    Sql("insert into prisec (principal,secundario) values ('JUROS RECEBIDOS','MORA')");
    Lanca({.Documento = "NF1"});
    form = &Abre();
    Paga("90");
    ControleDe<TEditData>(*painel, "DfDataVencimento")->DefineData(HojeDoTeste + 30);
    Clica(*painel, "Siga");
    Escolhe(*form, "documento", "NF1-D");
    Clica(*form, "Realizado");
    EXPECT_THAT(ColunasDosTitulos("valorreal,custosecundario"), ElementsAre("90|", "10|MORA"));
}

TEST_F(PainelDiferenca, WhatRemainsIsOfItsTitlesCentreWhenNoneIsChosen) {
    Sql("insert into prisec (principal,secundario) values ('VENDAS','SERVICOS PRESTADOS')");
    Lanca({.CustoPrincipal = "VENDAS", .CustoSecundario = "SERVICOS PRESTADOS"});
    form = &Abre();
    Paga("90");
    for (const char* campo : {"DfPrincipal", "DfSecundario"}) DefineTextoDoControle(ControleDe(*painel, campo), "");
    ControleDe<TEditData>(*painel, "DfDataVencimento")->DefineData(HojeDoTeste + 30);
    Clica(*painel, "Siga");
    EXPECT_THAT(ColunasDosTitulos("valorprevisto,custoprincipal,custosecundario"),
                ElementsAre("100|VENDAS|SERVICOS PRESTADOS", "10|VENDAS|SERVICOS PRESTADOS"));
}

TEST_F(PainelDiferenca, TheNextOneDoesNotBeginAtTheCentreOfTheOneBefore) {
    for (const char* documento : {"NF1", "NF2"}) Lanca({.Documento = documento});
    form = &Abre();
    Paga("90");
    ControleDe<TEditData>(*painel, "DfDataVencimento")->DefineData(HojeDoTeste + 30);
    Clica(*painel, "Siga");
    Escolhe(*form, "documento", "NF2");
    form->RecPag()["datapagamento"].Digita("15/03/2024");
    form->RecPag()["valorreal"].Digita("90");
    robo.Sim("Deseja lançar esta diferença");
    Tecla(*form, Qt::ALT | Qt::Key_S);
    for (const char* campo : {"DfPrincipal", "DfSecundario"})
        EXPECT_EQ(TextoDoControle(ControleDe(*painel, campo)), "") << campo;
}

TEST_F(PainelDiferenca, WhatIsPaidBackIsOfNoCentreOfIncomeThoughItWasChosenFirst) {
    Lanca({.Documento = "NF1"});
    form = &AbreNoPrimeiro();
    Paga("120");
    Clica(*painel, "A Pagar");
    ControleDe<TEditData>(*painel, "DfDataVencimento")->DefineData(HojeDoTeste);
    robo.Ok("[JUROS RECEBIDOS] não serve");
    Clica(*painel, "Siga");
    Digita(*form, "JU\n");
    robo.Ok("Diferença lançada em Contas a Pagar");
    Clica(*painel, "Siga");
    // It would be refused there otherwise.
    Clica(AbreNoPrimeiro(Pagar), "Realizado");
    EXPECT_THAT(ColunasDosTitulos("tipo,valorreal,custoprincipal"), ElementsAre("4|120|", "3|20|JUROS PAGOS"));
}

TEST_F(PainelDiferenca, EachDifferenceGoesToTheAccountOfItsOwnTitle) {
    Sql("insert into conta (clienteconta,ativa,tipo) values ('COFRE','S','C')");
    for (const char* conta : {"COFRE", "CAIXA"}) Lanca({.ClienteConta = conta});
    form = &Abre();
    for (const char* conta : {"COFRE", "CAIXA"}) {
        form->RecPag().Localiza("clienteconta", conta);
        Paga("110");
        Clica(*painel, "Siga");
    }
    EXPECT_EQ(Valor("select group_concat(clienteconta order by recno) from recpag where vinculo='D'"),
              "COFRE,COFRE,CAIXA,CAIXA");
}

TEST_F(PainelDiferenca, APaymentGoesToTheAccountChosenForItsInterestOnlyWithAYes) {
    Sql("insert into conta (clienteconta,ativa,tipo) values ('COFRE','S','C')");
    for (const char* documento : {"NF1", "NF2"}) {
        Lanca({.Documento = documento});
        form = &Abre();
        form->RecPag().Localiza("documento", documento);
        Paga("110");
        for (TCombo* combo : painel->findChildren<TCombo*>())
            if (combo->Texto() == "CAIXA") combo->DefineTexto("COFRE");
        if (documento == QLatin1StringView("NF1"))
            robo.Sim("R$ 110,00, entra em [CAIXA]");
        else
            robo.Nao("Deseja passar tudo a [COFRE]");
        Clica(*painel, "Siga");
    }
    EXPECT_EQ(ColunasDosTitulos("clienteconta", "tipolancamento='DISTRIBUIDOR'"), (QStringList{"COFRE", "CAIXA"}));
}

TEST_F(PainelDiferenca, AnEscMeantForAPanelThatClosedByItselfDoesNotLeaveTheForm) {
    Lanca();
    form = &Abre();
    Paga("110");
    Sql("update recpag set valorprevisto=90");
    robo.Ok("recarregue a lista");
    Clica(*painel, "Siga");
    EXPECT_FALSE(painel->Aberto());
    for (const bool fica : {true, false}) {
        Tecla(*form, Qt::Key_Escape);
        EXPECT_EQ(form->isVisible(), fica);
    }
}

TEST_F(PainelDiferenca, AFailureOrAnEscLeavesTheTitleUnsavedAndUnmarked) {
    Lanca({.Documento = "NF1"});
    form = &Abre();
    Paga("110");
    {
        const TInsercaoRecusada recusa(10);
        robo.Ok("recusa");
        Clica(*painel, "Siga");
    }
    robo.Ok("o lançamento da diferença foi abortado");
    Tecla(*form, Qt::Key_Escape);
    robo.Janela("Deseja lançar esta diferença", [](QWidget& pergunta) { Tecla(pergunta, Qt::Key_Escape); });
    Tecla(*form, Qt::ALT | Qt::Key_S);
    EXPECT_THAT(ColunasDosTitulos(colunas), ElementsAre("NF1|2|100||NORMAL||"));
    EXPECT_FALSE(form->TituloAtual().EhDistribuidor());

    Salva();
    Clica(*painel, "Siga");
    EXPECT_THAT(ColunasDosTitulos(colunas),
                ElementsAre("NF1|4|100|110|DISTRIBUIDOR|D|", "NF1-D|4|100|100|DISTRIBUIDO||",
                            "NF1-D|4|10|10|DISTRIBUIDO||JUROS RECEBIDOS"));
}

TEST_F(PainelDiferenca, ANewTitleIsSavedWithItsDifference) {
    form = &Abre(Pagar);
    Tecla(*form, Qt::Key_Insert);
    TDataset& titulo = form->RecPag();
    titulo["documento"] = "NF2";
    titulo["cliente"] = "FORNEC";
    titulo["clienteconta"] = "CAIXA";
    titulo["valorprevisto"] = 100;
    Paga("110");
    EXPECT_FALSE(BotaoDe(*painel, "A Pagar")->isEnabled());
    Clica(*painel, "Siga");
    EXPECT_THAT(ColunasDosTitulos(colunas + ",valororiginal,id_recpag"),
                ElementsAre("NF2|3|100|110|DISTRIBUIDOR|D||100|1", "NF2-D|3|100|100|DISTRIBUIDO|||100|2",
                            "NF2-D|3|10|10|DISTRIBUIDO||JUROS PAGOS|10|3"));

    // Its rows go with it; those of another instalment of the document stay.
    Sql("insert into recpag (empresa,cliente,documento,tipo,tipolancamento,valorprevisto,valorreal,datavencimento) "
        "select "
        "empresa,cliente,documento,tipo,tipolancamento,valorprevisto,valorreal,'2024-12-01' from recpag");
    EXPECT_EQ(ExcluiComDependentes(LeTitulos({.Tabela = "recpag", .Condicao = "id_recpag=1"}).at(0)), 3);
    EXPECT_THAT(ColunasDosTitulos("datavencimento"), testing::Each("01/12/2024"));
}

TEST_F(PainelDiferenca, WhatRemainsIsThatOfTheValuesWithWhichACardsTitleIsSaved) {
    Sql("update formapag set administracao=4 where descricao='VISA'");
    form = &Abre();
    Tecla(*form, Qt::Key_Insert);
    TDataset& titulo = form->RecPag();
    for (const auto& [campo, texto] : {std::pair{"cliente", "ACME"},
                                       {"clienteconta", "CAIXA"},
                                       {"formapagamento", "VISA"},
                                       {"valorprevisto", "100"}})
        titulo[campo].Digita(texto);
    Paga("60");
    ControleDe<TEditData>(*painel, "DfDataVencimento")->DefineData(HojeDoTeste + 30);
    robo.Sim("o lançamento fica em R$ 96,00");
    Clica(*painel, "Siga");
    const TSql valores = "valorprevisto,valorreal,valorcomtaxa";
    EXPECT_THAT(ColunasDosTitulos(valores), ElementsAre("96|57,6|100", "38,4||40"));

    // Also when the difference is no title of its own.
    Sql("delete from recpag");
    Lanca({.ValorPrevisto = 96, .FormaPagamento = "VISA", .ValorComTaxa = 100});
    form = &Abre();
    form->RecPag()["valorprevisto"].Digita("192");
    robo.Nao("são o que o cliente paga");
    Paga("210");
    Clica(*painel, "Siga");
    EXPECT_EQ(ColunasDosTitulos(valores).front(), "192|210|200");

    // Its price is corrected by what the client pays, and what he paid more is settled at once.
    Sql("delete from recpag");
    Lanca({.ValorPrevisto = 96, .FormaPagamento = "VISA", .ValorComTaxa = 100});
    form = &Abre();
    form->RecPag()["valorprevisto"].Digita("200");
    robo.Sim("são o que o cliente paga");
    Paga("210");
    Clica(*painel, "Recebido");
    Clica(*painel, "Siga");
    EXPECT_EQ(ColunasDosTitulos(valores).front(), "192|210|200");

    // A client who does not pay by card after all owes what its operator would have kept, and gets the less back.
    for (const auto& [pago, tipo, resto] : {std::tuple{"60", "A Receber", "40||"}, {"120", "A Pagar", "20||"}}) {
        Sql("delete from recpag");
        Lanca({.ValorPrevisto = 96, .FormaPagamento = "VISA", .ValorComTaxa = 100});
        form = &Abre();
        form->RecPag()["formapagamento"].Digita("DINHEIRO");
        Paga(pago);
        Clica(*painel, tipo);
        if (tipo == QString("A Pagar")) DefineTextoDoControle(ControleDe(*painel, "DfPrincipal"), "JUROS PAGOS");
        ControleDe<TEditData>(*painel, "DfDataVencimento")->DefineData(HojeDoTeste + 30);
        robo.Sim("passa de R$ 96,00 a R$ 100,00");
        if (tipo == QString("A Pagar")) robo.Ok("Diferença lançada em Contas a Pagar");
        Clica(*painel, "Siga");
        EXPECT_THAT(ColunasDosTitulos(valores), ElementsAre("100|" + QString(pago) + "|0", resto));
    }
}

TEST_F(PainelDiferenca, ADiscountKeepsTheProtocolAndAnAutomaticApportionment) {
    const TTitulo titulo = Lanca({.Documento = "NF3", .CustoSecundario = "MORA"});
    Sql("update recpag set numeroprotocolo='555'");
    Sql("insert into rateio (secundario,percentual,empresa) values ('MORA',100,'MATRIZ')");
    form = &Abre({.Registro = titulo.Recno, .TipoSelecionado = TTipoTitulo::Receber});
    form->RecPag().Edita();
    form->Grava();
    ASSERT_TRUE(Guardado(titulo.Recno).NoGrupo("RTA"));

    Paga("90");
    Clica(*painel, "Pago");
    robo.Ok("Diferença lançada em Contas Pagas");
    Clica(*painel, "Siga");
    // Nor does a later save count it twice.
    ASSERT_TRUE(form->RecPag().Localiza("documento", "NF3"));
    form->RecPag().Edita();
    form->Grava();
    EXPECT_THAT(ColunasDosTitulos(colunas), ElementsAre("NF3|4|100|90|DISTRIBUIDOR|555|", "NF3-D|3|10|10|NORMAL||",
                                                        "RTA-00001/a0-001/001|4|100|100|DISTRIBUIDO||"));
}

using PainelClonar = TTesteDeContas;

/// Whoever gave it up saw the panel stand there as if nothing had been stored.
TEST_F(PainelClonar, OnceTheyAreStoredTheWaitForTheNewListCannotBeGivenUp) {
    Lanca({.Documento = "NF1"});
    TCprContas& form = Abre();
    Clica(form, "Clonar");
    Digita(form, "1");
    TConexao colega(TcDb->Rede.Parametros);
    const TEsperaSemSaida espera([&] { colega.Desconecta(); });
    const TInscricao gravou = TitulosMudaram.Inscreve([&] { colega.Executa("lock tables recpag write"); });
    Clica(*form.PainelAberto(), "Siga");
    EXPECT_EQ(ColunasDosTitulos("documento").size(), 2);
    EXPECT_FALSE(form.PainelAberto());
}

TEST_F(PainelClonar, ChecksTheTitleAndTheFieldsAndListsTheClones) {
    TCprContas& form = Abre();
    robo.Ok("não existem registros para clonar");
    Tecla(form, Qt::ALT | Qt::Key_N);

    Lanca({.Documento = "12345678901234567"});
    form.Recarrega();
    robo.Nao("Documento maior que 18 caracteres");
    Tecla(form, Qt::ALT | Qt::Key_N);
    EXPECT_EQ(form.PainelAberto(), nullptr);

    Sql("update recpag set documento='NF1'");
    form.Recarrega();
    // Given up by mistake, a new title leaves the cursor on another one.
    Tecla(form, Qt::Key_Insert);
    Clica(form, "Cancelar");
    Tecla(form, Qt::ALT | Qt::Key_N);
    EXPECT_THAT(TextoDaJanela(*form.PainelAberto()).toStdString(),
                testing::HasSubstr("ACME\nNF1, de R$ 100,00, vencimento 15/03/2024"));
    robo.Ok("O Valor da quantidade a Clonar").Ok("Valor Previsto Menor ou Igual a 0");
    Clica(form, "Siga");
    Digita(form, "2\n-100");
    Clica(form, "Siga");
    Preenche(ControleDe(form, "EdJuros"), "15");
    robo.Nao("confirma os juros de 15% ?");
    Clica(form, "Siga");
    Preenche(ControleDe(form, "EdJuros"), "1.5");
    Preenche(ControleDe(form, "EdCloneHistorico"), "Reajuste");
    Preenche(ControleDe(form, "Dias"), "10");
    SalvaPng(form, "contas_clonar");
    Preenche(ControleDe(form, "EdQtde"), "200");
    robo.Nao("o último vencimento fica em 05/09/2029");
    Clica(form, "Siga");
    Preenche(ControleDe(form, "EdQtde"), "2");
    const char* const opcoes[] = {"Incrementar Data de Emissão", "Incrementar Número Chq / Banco / Agência / Cartão"};
    for (const char* opcao : opcoes) Clica(form, opcao);
    Clica(form, "Siga");
    EXPECT_THAT(TextosDaColuna(&form.Grade(), "datavencimento"), ElementsAre("15/03/2024", "25/03/2024", "04/04/2024"));
    EXPECT_THAT(TextosDaColuna(&form.Grade(), "valorprevisto"), ElementsAre("100,00", "101,50", "103,02"));

    // The list of 50 titles seldom shows them.
    form.RecPag().Primeiro();
    Tecla(form, Qt::ALT | Qt::Key_N);
    for (const char* doAnterior : {"EdJuros", "EdCloneHistorico", "Dias"})
        EXPECT_EQ(TextoDoControle(ControleDe(form, doAnterior)), "") << doAnterior;
    for (const char* opcao : opcoes) EXPECT_FALSE(BotaoDe(form, opcao)->isChecked()) << opcao;
    Preenche(ControleDe(form, "EdQtde"), "3");
    Preenche(ControleDe(form, "Dias"), "10");
    robo.Nao("[ACME] já tem os clones deste documento, até o vencimento de 04/04/2024");
    Clica(form, "Siga");
    EXPECT_EQ(Valor("select count(*) from recpag"), "3");
    Tecla(form, Qt::Key_Escape);

    form.RecPag().Ultimo();
    robo.Ok("não é possível fazer clone de um clone");
    Tecla(form, Qt::ALT | Qt::Key_N);

    // Another workstation corrects the value while the panel is open.
    form.RecPag().Primeiro();
    Tecla(form, Qt::ALT | Qt::Key_N);
    Sql("update recpag set valorprevisto=50 where recno=1");
    Digita(form, "1");
    Preenche(ControleDe(form, "Dias"), "10");
    robo.Sim("já tem os clones").Ok("foi alterado ou excluído em outra estação");
    Clica(form, "Siga");
    EXPECT_EQ(Valor("select count(*) from recpag"), "3");
    Tecla(form, Qt::Key_Escape);

    Sql("update recpag set tipolancamento='DISTRIBUIDOR',documentoauxiliar='RT-1',datavencimento='2023-12-20' where "
        "recno=1");
    form.Recarrega();
    Tecla(form, Qt::ALT | Qt::Key_N);
    EXPECT_THAT(TextoDaJanela(*form.PainelAberto()).toStdString(), testing::HasSubstr("faça o de cada um."));
    Digita(form, "12");
    robo.Nao("os clones começam em 20/01/2024, e já nascem vencidos: 2.");
    Clica(form, "Siga");
    EXPECT_EQ(Valor("select count(*) from recpag"), "3");
}

}  // namespace
}  // namespace torvic
