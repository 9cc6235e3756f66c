/*
 * Drives the panels that split titles, apportion them and take them into custody inside the
 * accounts form, mostly by keys and clicks, and then reads the stored rows to see what was
 * written. A test stores titles with Lanca, opens the form, marks titles where the panel needs
 * marks, and calls AbrePainel, which sets the panel and grid that later steps use. Answers to
 * dialogs are queued on robo before the action that raises them. The expected figures rest on a
 * fixed today of 15/03/2024 and a default title value of 100,00.
 */
#include "common/dialogs/f3_janela.h"
#include "common/sessao/listas.h"
#include "finance/distribuicao/distribuicao.h"
#include "finance/titulos/marcacao.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/painel.h"
#include "reports/visor/visores.h"
#include "support/espera_sem_saida.h"
#include "support/financeiro/contas.h"
#include "support/financeiro/titulos_gravados.h"
#include "support/impressao/impresso.h"

namespace torvic {
namespace {

using enum TTipoTitulo;
using testing::ElementsAre;

class Paineis : public TTesteDeContas {
protected:
    // OFICINA is tied to ALUGUEL in prisec, while LOJA has no tie and so accepts either chart. The
    // apportionment test depends on this difference, so a tie added for LOJA would change what "A"
    // completes to there.
    Paineis() {
        Sql("insert into formapag (descricao) values ('PROMISSORIA')");
        Sql("insert into ccustop (descricao,tipox) values ('LOJA','A'),('OFICINA','A')");
        Sql("insert into ccustos (descricao,tipox) values ('AGUA','A'),('ALUGUEL','A')");
        Sql("insert into prisec (principal,secundario) values ('OFICINA','ALUGUEL')");
    }

    /// Presses the button of the accounts form, which must open a panel.
    void AbrePainel(TComando comando) {
        Clica(form->Botao(comando));
        painel = form->PainelAberto();
        // Throws instead of using ASSERT, which would leave just this helper and let the test go
        // on with a null panel.
        if (!painel) throw std::runtime_error("no panel opened");
        grade = ControleDe<TGrade>(*painel);
    }
    QString Total(const QString& nome) { return TextoDoControle(ControleDe(*painel, nome)); }
    // The apportionment and custody panels are run through this same button text, so the helper
    // serves all three panels.
    QAbstractButton* Executar() { return BotaoDe(*painel, "Siga Distribuir (Alt +D)"); }

    /// Opens the split of three marked payables, which come to 185,00.
    void AbreDistribuicao(const QString& empresa = "MATRIZ") {
        // The paid title counts with the 55,00 really paid and not with its planned 50,00: 100 +
        // 55 + 30 = 185,00.
        const TTitulo titulos[] = {
            Lanca({.Tipo = Pagar,
                   .Empresa = empresa,
                   .Documento = "NF1",
                   .CustoPrincipal = "LOJA",
                   .FormaPagamento = "PROMISSORIA"}),
            Lanca(
                {.Tipo = Pago, .Empresa = empresa, .ValorPrevisto = 50, .DataPagamento = HojeDoTeste, .ValorReal = 55}),
            Lanca({.Tipo = Pagar, .Empresa = empresa, .DataVencimento = HojeDoTeste + 1, .ValorPrevisto = 30})};
        form = &Abre(Pagar);
        // With nothing marked yet, Alt+U brings up this message instead of a panel; the marks
        // follow after it.
        robo.Ok("selecione os eventos");
        Tecla(*form, Qt::ALT | Qt::Key_U);
        for (const TTitulo& titulo : titulos) MarcaTitulo(titulo.Recno);
        // The form lists payables to be paid, so the paid title of 55,00 is marked but not in
        // view. Answering no keeps it in the split, as the total of 185,00 shows.
        robo.Nao("o filtro esconde parte do que está marcado: 1 lançamento ( R$ 55,00 )");
        AbrePainel(TComando::Distribuir);
    }

    // The fixture does not own these pointers. form must be set before AbrePainel, which
    // dereferences it, and a newly opened form needs a new AbrePainel call before painel and grade
    // are used again.
    TCprContas* form = nullptr;
    TPainelFlutuante* painel = nullptr;
    TGrade* grade = nullptr;
};

TEST_F(Paineis, ASplitIsTypedRunAndUndoneFromTheKeyboard) {
    MostraFilial();
    AbreDistribuicao("FILIAL");
    EXPECT_EQ(Total("LBDistribuir"), "185,00");
    // Party, due date, value, payment date and value, form; centre, chart, account, history and cheque.
    Digita(*form, "\n10042024\n120.5\n\n\n\n\nALU\n\nprimeiro\nCH-1\n");
    // 185,00 less 120,50 leaves 64,50. Of that, 55,00 is already paid, so the next row is offered
    // with the unpaid 9,50 first.
    EXPECT_EQ(Total("LBRestante"), "64,50");
    EXPECT_THAT(TextosDaColuna(grade, "valorprevisto"), ElementsAre("120,50", "9,50"));

    // One cent short on purpose: 120,50 + 64,49 = 184,99, and the split cannot be run until the
    // parts reach 185,00 exactly.
    PreencheCelula(grade, "valorprevisto", "64,49\n14032024\n");
    SalvaPng(*form, "contas_distribuir");
    Tecla(*form, Qt::ALT | Qt::Key_S);
    EXPECT_FALSE(Executar()->isEnabled());
    PreencheCelula(grade, "valorprevisto", "64,50\n");
    // Nothing is left to split, so Insert adds no third row. The paid value has followed the
    // retyped planned value to 64,50.
    Tecla(*form, Qt::Key_Insert);
    EXPECT_THAT(TextosDaColuna(grade, "valorreal"), ElementsAre("", "64,50"));

    robo.Ok("Todos os Valores Foram Distribuidos. Número DT-00000001/a0");
    Tecla(*form, Qt::ALT | Qt::Key_D);
    EXPECT_THAT(ColunasDosTitulos("tipo,empresa,cliente,datavencimento,valorprevisto,datapagamento,custoprincipal,"
                                  "custosecundario,clienteconta,historico,numerodocumento",
                                  "tipolancamento='DISTRIBUIDOR'"),
                ElementsAre("1|FILIAL|FORNEC|10/04/2024|120,5||LOJA|ALUGUEL|CAIXA|primeiro|CH-1",
                            "3|FILIAL|FORNEC|15/03/2024|64,5|14/03/2024|LOJA||CAIXA||"));
    EXPECT_TRUE(SemMarcas());
    EXPECT_FALSE(painel->Aberto());

    // Without the right to undo, the button on a split title keeps its plain split caption; with
    // the right, the same button becomes the undo.
    DefineDireito("cprdesfazerdistribuir", false);
    EXPECT_EQ(Abre(Pago).Botao(TComando::Distribuir)->toolTip(), "Distribuir valores (Alt + U)");
    DefineDireito("cprdesfazerdistribuir", true);
    form = &Abre(Pago);
    ASSERT_TRUE(form->RecPag().Localiza("documento", "NF1"));
    // Of the 64,50 paid in it, 55,00 had been paid before.
    robo.Sim("Deseja desfazer distribuição").Sim("se desfaz o pagamento de R$ 9,50 lançado nela");
    Clica(*form, "Desfazer distribuir valores (Alt + U)");
    // The undo removes both parts and gives the three source titles back their former types,
    // including the one that was paid before the split.
    EXPECT_THAT(ColunasDosTitulos("tipo,tipolancamento"), ElementsAre("1|NORMAL", "3|NORMAL", "1|NORMAL"));
}

TEST_F(Paineis, WhatWasGivenUpOfASplitIsNoDifferenceOfItsSource) {
    const TTitulo origem = Lanca({.FormaPagamento = "PROMISSORIA"});
    TTitulo parte = origem, excluida = origem;
    parte.ValorPrevisto = 90;
    excluida.ValorPrevisto = excluida.ValorReal = 10;
    excluida.DataPagamento = HojeDoTeste;
    // The split is stored directly, without the panel: 90 still owed and 10 already paid, together
    // the 100 of the source.
    DistribuiValores({&origem, 1}, origem, {parte, excluida});
    form = &Abre(Recebido);
    ASSERT_TRUE(form->RecPag().Localiza("valorprevisto", 10));
    // Whoever means to undo the split that way would lose the debt.
    robo.Sim("escolha o título original no Tipo Recebido e clique em Distribuir");
    Clica(form->Botao(TComando::Excluir));
    // Deleting the paid part of 10 lowers the source from 100 to the 90 of the part that remains.
    EXPECT_EQ(Guardado(origem.Recno).ValorReal, 90);

    ASSERT_TRUE(form->RecPag().Localiza("recno", origem.Recno));
    // The source now holds 90 against a planned 100, yet the one question queued for this edit is
    // about reconciliation, not about that difference.
    robo.Sim("alterar um lançamento conciliado");
    form->RecPag()["custoprincipal"].Digita("LOJA");
    Clica(form->Botao(TComando::Gravar));
    EXPECT_EQ(Guardado(origem.Recno).CustoPrincipal, "LOJA");
}

/// Whoever gave it up saw the panel stand there as if nothing had been split.
TEST_F(Paineis, OnceASplitIsStoredTheWaitForAColleagueCannotBeGivenUp) {
    const TTitulo titulo = Lanca({.FormaPagamento = "PROMISSORIA"});
    form = &Abre();
    MarcaTitulo(titulo.Recno);
    AbrePainel(TComando::Distribuir);
    Clica(*painel, "Salvar");
    // The order of these declarations matters, as locals are destroyed in reverse: the connection
    // has to outlive the lock taken on it, and the lock's holder has to outlive the callback that
    // resets it.
    TConexao outra(TcDb->Rede.Parametros);
    std::optional<TTrava> colega;
    const TEsperaSemSaida espera([&] { colega.reset(); });
    // The colleague's lock is taken when the change of titles is announced, so that the wait falls
    // after the split is stored. Once a wait has been seen, a further announcement does not take
    // the lock again.
    const TInscricao gravou = TitulosMudaram.Inscreve([&] {
        if (!espera.Houve()) colega.emplace(outra, TravaDosTitulos);
    });
    robo.Ok("Todos os Valores Foram Distribuidos");
    Clica(Executar());
    EXPECT_FALSE(form->PainelAberto());
}

TEST_F(Paineis, APartPaidWithoutTheCardIsShownAtWhatItsClientOwes) {
    // The client owes 100, of which 97 is planned after the card's fee. A part moved from VISA to
    // PROMISSORIA has no such fee, so it is raised to 100 once the user agrees.
    const TTitulo venda = Lanca({.ValorPrevisto = 97, .FormaPagamento = "VISA", .ValorComTaxa = 100});
    form = &Abre();
    MarcaTitulo(venda.Recno);
    AbrePainel(TComando::Distribuir);
    PreencheCelula(grade, "formapagamento", "promissoria\n");
    Clica(*painel, "Salvar");
    // Refusing the new value leaves the panel open with its row, so the same button can be pressed
    // again and answered with yes.
    robo.Nao("ACME com [PROMISSORIA]: de R$ 97,00 a R$ 100,00");
    Clica(Executar());
    EXPECT_TRUE(painel->Aberto());
    robo.Sim("de R$ 97,00 a R$ 100,00").Ok("Todos os Valores Foram Distribuidos");
    Clica(Executar());
    EXPECT_THAT(ColunasDosTitulos("valorprevisto", "tipolancamento='DISTRIBUIDOR'"), ElementsAre("100"));
}

TEST_F(Paineis, APartIsPaidIntoAnAccount) {
    const TTitulo titulo = Lanca({.FormaPagamento = "PROMISSORIA"});
    // Clears the account that the title was stored with, so the part starts without one. The
    // payment date then makes the account compulsory, and the cursor is sent to it.
    Sql("update recpag set clienteconta=''");
    form = &Abre();
    MarcaTitulo(titulo.Recno);
    AbrePainel(TComando::Distribuir);
    PreencheCelula(grade, "datapagamento", "14032024\n");
    robo.Ok("Conta Corrente de um evento concluído não pode ficar em Branco");
    Clica(*painel, "Salvar");
    EXPECT_EQ(form->ControleAtivo(), ControleDe(*painel, "DistribuirConta"));
}

TEST_F(Paineis, APartThatGoesToAnotherCompanyIsOwedToThatOnesAccountUnlessItWasPaid) {
    MostraFilial();
    Sql("insert into conta (clienteconta,empresa,nomecedente) values ('BB','MATRIZ','SETE'),('ITAU','FILIAL','SUL')");
    // An unpaid part sent to FILIAL takes that company's account, ITAU. A paid part keeps BB, the
    // account that the money went through.
    for (const auto& [paga, conta] : {std::pair{false, "ITAU"}, {true, "BB"}}) {
        const TTitulo titulo = Lanca({.Tipo = paga ? Recebido : Receber,
                                      .DataPagamento = paga ? HojeDoTeste : TData(),
                                      .ValorReal = paga ? 100 : 0,
                                      .FormaPagamento = "PROMISSORIA",
                                      .ClienteConta = "BB"});
        form = &Abre(titulo.Tipo);
        MarcaTitulo(titulo.Recno);
        AbrePainel(TComando::Distribuir);
        // The first round edits the row before it is saved and the second edits it afterwards; the
        // account must follow the company in both. Going back to MATRIZ has to restore BB.
        for (const char* estado : {"new", "saved"}) {
            PreencheCelula(grade, "empresa", "FILIAL\n");
            EXPECT_EQ(grade->Dataset()->Campo("clienteconta").Texto(), conta) << estado;
            PreencheCelula(grade, "empresa", "MATRIZ\n");
            EXPECT_EQ(grade->Dataset()->Campo("clienteconta").Texto(), "BB") << estado;
            Clica(*painel, "Salvar");
        }
    }
}

TEST_F(Paineis, EnterLeadsToTheChequeOfAPartWithoutResultCentre) {
    const TTitulo titulo = Lanca({.FormaPagamento = "PROMISSORIA"});
    form = &Abre();
    MarcaTitulo(titulo.Recno);
    AbrePainel(TComando::Distribuir);
    // Ten fields come before the cheque: party, due date, value, payment date, paid value, form,
    // centre, chart, account and history. Ten Enters therefore reach it even with the centre left
    // empty.
    Digita(*form, QString(10, '\n') + "CH-1\n");
    robo.Ok("Todos os Valores Foram Distribuidos");
    Tecla(*form, Qt::ALT | Qt::Key_D);
    // The source has turned into a received title, type 4, so type 2 selects just the new part.
    EXPECT_THAT(ColunasDosTitulos("custoprincipal,numerodocumento", "tipo='2'"), ElementsAre("|CH-1"));
}

TEST_F(Paineis, AFailedSplitStaysOpenAndAnAbandonedOneKeepsTheMarks) {
    AbreDistribuicao();
    // The unpaid remainder is offered first, with no paid value, and the 55,00 already paid comes
    // as the second row.
    for (const char* paga : {"", "55,00"}) {
        EXPECT_EQ(TextosDaColuna(grade, "valorreal").last(), paga);
        Clica(*painel, "Salvar");
        Tecla(*form, Qt::Key_Insert);
    }
    {
        // The inner scope ends the refusal before the Escape steps, which are to test abandoning
        // the panel and not the failed insert.
        const TInsercaoRecusada recusa(130);
        robo.Ok("recusa");
        Clica(Executar());
    }
    robo.Nao("deseja abandonar a distribuição de valores");
    Tecla(*form, Qt::Key_Escape);
    EXPECT_TRUE(painel->Aberto());
    robo.Sim("deseja abandonar a distribuição de valores");
    Tecla(*form, Qt::Key_Escape);

    EXPECT_FALSE(painel->Aberto());
    EXPECT_EQ(form->ControleAtivo(), &form->Grade());
    // Neither the failed run nor the abandoned panel may leave traces: the marks survive, so the
    // user can start again, and the titles stay NORMAL.
    EXPECT_EQ(TitulosMarcados().size(), 3u);
    EXPECT_THAT(ColunasDosTitulos("tipolancamento"), ElementsAre("NORMAL", "NORMAL", "NORMAL"));
}

TEST_F(Paineis, TheListIsReadAgainOnceThePanelOfATitleChangedElsewhereIsClosed) {
    const TTitulo titulo = Lanca({.Tipo = Pagar});
    form = &Abre(Pagar);
    // Needs no mark, since an apportionment works on the current title of the list.
    AbrePainel(TComando::Rateio);
    Clica(*painel, "Salvar");
    Sql("update recpag set cliente='ACME'");
    robo.Ok("recarregue a lista");
    Clica(Executar());
    // While the panel is open the list keeps the old party, even after the run was refused because
    // the stored row had changed. Closing the panel is what reads it again.
    EXPECT_EQ(form->TituloAtual().Cliente, "FORNEC");
    robo.Sim("deseja abandonar");
    Tecla(*form, Qt::Key_Escape);
    EXPECT_EQ(form->TituloAtual().Cliente, "ACME");
    EXPECT_EQ(Guardado(titulo.Recno).TipoLancamento, Lancamento::Normal);
}

TEST_F(Paineis, APaymentOfLongAgoIsNotMadeWithoutItsRight) {
    // The payment date below, 01/03/2024, lies two weeks before today. Without this right the
    // whole split is refused and not one title changes.
    DefineDireito("cprpagamentoretroativopagar", false);
    AbreDistribuicao();
    PreencheCelula(grade, "datapagamento", "01032024\n");
    for (int i = 0; i < 2; ++i) {
        Clica(*painel, "Salvar");
        Tecla(*form, Qt::Key_Insert);
    }
    robo.Ok("nenhum usuário tem direito a liberar [Data Retroativa]");
    Clica(Executar());
    EXPECT_THAT(ColunasDosTitulos("tipolancamento"), ElementsAre("NORMAL", "NORMAL", "NORMAL"));
}

TEST_F(Paineis, ARowIsCheckedBeforeItCounts) {
    DefineInterruptor("clienteobrigatoriop");
    // JOSE is stored as a seller and not as a supplier, yet the cases below accept him as the
    // party of a payable.
    Sql("insert into vendedor (nome) values ('JOSE')");
    // With this switch off, Alt+E at the end of the test removes the row without a question to
    // answer.
    DefineInterruptor("confirmaexclusao", false);
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    Sql("insert into fornec (fantasia,empresa) values ('OCULTO','FILIAL')");
    // The visible companies are rebuilt after the rows above and before the form opens. With
    // FILIAL out of view, its supplier OCULTO and the company itself are refused below.
    MontaEmpresasVisiveis();
    AbreDistribuicao();
    const struct {
        // Apontado is the column where the cursor must end up, by default the one that was wrong.
        // A paid value without a date points to the missing date instead, and a date with just 30
        // paid points to the paid value.
        const char *Campo, *Errado, *Mensagem, *Certo, *Apontado = Campo;
    } casos[] = {
        {"cliente", "acme", "Fornecedor ( ACME ) não Encontrado", "jose"},
        {"cliente", "oculto", "[OCULTO] é de outra empresa", "jose"},
        {"valorprevisto", "0", "Valor Previsto zerado", "1"},
        {"valorprevisto", "-1", "não pode ser negativo", "1234,5"},
        {"datavencimento", "\b", "Data Vencimento em Branco", "10042024"},
        {"valorreal", "30", "Valor Pago sem Data Pagamento", "0", "datapagamento"},
        {"datapagamento", "14032024\n30", "lance o restante em outra linha", "\b", "valorreal"},
        {"empresa", "\b", "nome da empresa não cadastrado", "matriz"},
        // She would lose sight of that part of the money.
        {"empresa", "filial", "nome da empresa não cadastrado", "matriz"},
        {"formapagamento", "x", "Forma de Pagamento não Cadastrada", "promissoria"},
    };
    for (const auto& caso : casos) {
        PreencheCelula(grade, caso.Campo, caso.Errado);
        robo.Ok(caso.Mensagem);
        // Leaving the last field posts the row, and must let the user back to what is wrong.
        grade->SelecionaColuna(0);
        Preenche(ControleDe(*painel, "Chq / Crt / Bol / Banco / Agência"), "1\n");
        EXPECT_TRUE(form->ControleAtivo() == grade && grade->NaColuna(caso.Apontado)) << caso.Mensagem;
        PreencheCelula(grade, caso.Campo, caso.Certo);
        grade->SelecionaColuna(0);
    }
    const struct {
        const char *Campo, *Errada, *Pergunta, *Certa;
    } datas[] = {{"datavencimento", "10042204\n", "diferente do ano atual", "10042024\n"},
                 {"datapagamento", "10042204\n", "diferente do ano atual", "\b\n"},
                 {"datapagamento", "10042024\n", "maior que a data de hoje", "\b\n"}};
    // These are questions and not refusals, so a no must stop the save and return the cursor to
    // the date in doubt.
    for (const auto& data : datas) {
        PreencheCelula(grade, data.Campo, data.Errada);
        robo.Nao(data.Pergunta);
        Clica(*painel, "Salvar");
        EXPECT_TRUE(form->ControleAtivo() == grade && grade->NaColuna(data.Campo)) << data.Pergunta;
        PreencheCelula(grade, data.Campo, data.Certa);
    }
    // The first message answers the typing of 31 February, the second the later save. The Escape
    // between them drops the bad date and leaves the panel open.
    robo.Ok("Data Invalida").Ok("Valor distribuído maior que o a distribuir");
    PreencheCelula(grade, "datapagamento", "31022024\n");
    EXPECT_TRUE(grade->NaColuna("datapagamento"));
    Tecla(*form, Qt::Key_Escape);
    Clica(*painel, "Salvar");
    // 185,00 less 1.234,50 gives -1.049,50.
    EXPECT_EQ(Total("LBRestante"), "-1.049,50");
    EXPECT_TRUE(form->ControleAtivo() == grade && grade->NaColuna("valorprevisto")) << "the right value is typed next";
    Tecla(*form, Qt::Key_Insert);
    EXPECT_TRUE(grade->NaColuna("valorprevisto")) << "no part of a negative value follows";

    Tecla(*form, Qt::ALT | Qt::Key_E);
    EXPECT_EQ(Total("LBRestante"), "185,00");
    EXPECT_EQ(ColunasDosTitulos("recno").size(), 3);
}

TEST_F(Paineis, ASplitStaysWithTheMarkedPartyAndItsUndoAsksAboutSlips) {
    // BETA stands in the same list without a mark. The part has to take its party from the marked
    // title, not from this one.
    Lanca({.Cliente = "BETA"});
    const TTitulo marcado = Lanca({.FormaPagamento = "PROMISSORIA"});
    form = &Abre();
    MarcaTitulo(marcado.Recno);
    AbrePainel(TComando::Distribuir);
    Clica(*painel, "Salvar");
    robo.Ok("Foram Distribuidos");
    Clica(Executar());
    Sql("update recpag set numerodocumento='101' where tipolancamento='DISTRIBUIDOR'");

    // Number 101 on a PROMISSORIA part is read as a slip, which the client may still hold, so the
    // undo asks once more. A no at that second question leaves source and part as they were.
    robo.Sim("Deseja desfazer distribuição").Nao("Têm número de boleto: DT-");
    Clica(Abre(Recebido).Botao(TComando::Distribuir));
    EXPECT_THAT(ColunasDosTitulos("cliente,tipo"), ElementsAre("BETA|2", "ACME|4", "ACME|2"));

    Sql("update recpag set formapagamento='CHEQUE' where tipolancamento='DISTRIBUIDOR'");
    robo.Sim("Deseja desfazer distribuição");
    Clica(Abre(Recebido).Botao(TComando::Distribuir));
    EXPECT_THAT(ColunasDosTitulos("cliente,tipo"), ElementsAre("BETA|2", "ACME|2")) << "the number is a cheque's";
}

TEST_F(Paineis, ASplitAndACustodyWarnThatASlipIsOut) {
    const TTitulo titulo = Lanca({.Documento = "NF7", .FormaPagamento = "PROMISSORIA"});
    // Here the slip is known from a recorded event of the title, with number 101, and not from its
    // document number field.
    Sql({"insert into fatotitulo (id_titulo,fato,numero) values (?,'E','101')", titulo.Identidade});
    form = &Abre();
    MarcaTitulo(titulo.Recno);
    const QString aviso = "Têm número de boleto: NF7 (101). O cliente ainda pode pagar";
    AbrePainel(TComando::Distribuir);
    Clica(*painel, "Salvar");
    robo.Nao(aviso);
    Clica(Executar());

    form = &Abre();
    AbrePainel(TComando::Custodia);
    ControleDe<TCombo>(*painel, "Conta:")->DefineTexto("CAIXA");
    ControleDe<TCombo>(*painel, "Forma:")->DefineTexto("PROMISSORIA");
    Preenche(ControleDe(*painel, "Taxa % juros Mês:"), "2");
    Clica(*painel, "Simular Custódia");
    robo.Nao(aviso);
    Clica(Executar());
    // Both refusals must leave the single title still receivable, with no part or custody stored.
    EXPECT_THAT(ColunasDosTitulos("tipo"), ElementsAre("2"));
}

TEST_F(Paineis, AnApportionmentOffersOnlyTheChartsOfEachCentre) {
    Sql("insert into cliente (fantasia) values ('BETA')");
    Lanca({.Documento = "NF9", .ValorPrevisto = 1000});
    form = &Abre();
    AbrePainel(TComando::Rateio);
    robo.Janela("Relação de Clientes", [](QWidget& janela) {
        EXPECT_EQ(dynamic_cast<TF3AjudaSql&>(janela).Query.Total(), 3) << "the other company's ACME would not be meant";
        Digita(janela, "BE\n");
    });
    Tecla(*form, Qt::Key_F3);
    Digita(*form, "60");
    // No lookup is queued for this F3 in the value column, and the digits around it must still
    // join into 600.
    Tecla(*form, Qt::Key_F3);  // struck with a digit
    Digita(*form, "0\nLO\nA\nparte\n");
    // The second row takes the offered party and the remaining 400. "A" gives AGUA under LOJA, but
    // ALUGUEL under OFICINA, the one chart tied to that centre.
    Digita(*form, "\n\nOF\nA\n");
    SalvaPng(*form, "contas_rateio");
    Digita(*form, "\n");

    robo.Ok("Todos os valores foram ratiados. Número RT-00000001/a0");
    Clica(Executar());
    // Unlike a split, the parts are stored as received, type 4, while the source stays among the
    // receivables and is not in this result.
    EXPECT_THAT(ColunasDosTitulos("cliente,valorreal,custoprincipal,custosecundario,historico", "tipo='4'"),
                ElementsAre("BETA|600|LOJA|AGUA|parte", "ACME|400|OFICINA|ALUGUEL|"));

    form = &Abre(Recebido);
    robo.Ok("Só é possível ratiar lançamentos do tipo Normal");
    Clica(*form, "Rateio");
    // The source was stored first and so has the lowest recno; the undo is offered on it, while a
    // part cannot be apportioned again.
    form = &Abre(
        {.Registro = Valor("select min(recno) from recpag").toLongLong(), .TipoSelecionado = TTipoTitulo::Receber});
    robo.Sim("Deseja desfazer rateio");
    Clica(*form, "Desfazer Rateio");
    EXPECT_THAT(ColunasDosTitulos("documento,tipolancamento"), ElementsAre("NF9|NORMAL"));
    EXPECT_EQ(form->Botao(TComando::Rateio)->toolTip(), "Rateio");
}

TEST_F(Paineis, ACustodyRunsOnlyAsSimulated) {
    Lanca({.Documento = "ANTES"});
    Lanca({.Documento = "CH1", .DataVencimento = HojeDoTeste + 30, .ValorPrevisto = 1000, .NumeroDocumento = "000123"});
    Lanca({.Documento = "CH2", .DataVencimento = HojeDoTeste + 60, .ValorPrevisto = 500});
    form = &Abre();
    // With nothing marked, custody takes the titles from the current one down. ANTES stands above
    // it and stays out: 1.000 + 500 = 1.500,00.
    form->RecPag().VaiPara(1);
    AbrePainel(TComando::Custodia);
    EXPECT_EQ(Total("CustodiaTotal"), "1.500,00");
    robo.Ok("só podem ser alterados na Origem").Ok("Taxa de Juros diária");
    Digita(*form, "9");
    Clica(*painel, "Simular Custódia");

    ControleDe<TCombo>(*painel, "Conta:")->DefineTexto("CAIXA");
    ControleDe<TCombo>(*painel, "Forma:")->DefineTexto("PROMISSORIA");
    QWidget* taxa = ControleDe(*painel, "Taxa % juros Mês:");
    // Interest grows with the days to the due date: 50% a month over 60 days is 100%, so nothing
    // of CH2 would be left. CH1, with 30 days, would still keep half.
    Preenche(taxa, "50");
    robo.Ok("nada resta a receber do documento [CH2]");
    Clica(*painel, "Simular Custódia");
    Preenche(taxa, "2");
    Preenche(ControleDe(*painel, "Data:"), "14042024");
    robo.Nao("maior que a data de hoje");
    Clica(*painel, "Simular Custódia");
    EXPECT_FALSE(Executar()->isEnabled());
    Preenche(ControleDe(*painel, "Data:"), "15032024");
    Clica(*painel, "Simular Custódia");
    EXPECT_TRUE(Executar()->isEnabled());
    // Any run must match the last simulation, so changing the rate disables the button until the
    // figures are worked out again.
    Preenche(taxa, "3");
    EXPECT_FALSE(Executar()->isEnabled());
    Clica(*painel, "Simular Custódia");
    // Simple interest at 3% a month: 1.000 loses 30 in 30 days and 500 loses 30 in 60 days, which
    // makes a loss of 60,00.
    EXPECT_THAT(TextosDaColuna(grade, "valorreal"), ElementsAre("970,00", "470,00"));
    EXPECT_EQ(Total("CustodiaPerda"), "60,00");
    SalvaPng(*form, "contas_custodia");

    Clica(*painel, "Preview");
    auto* visor = FormAberto<TPreImprimeNovo>();
    ASSERT_NE(visor, nullptr);
    const std::string impresso = TextoDoDocumento(visor->Documento()).toStdString();
    for (const char* linha :
         {"Taxa:3,00%  Conta:CAIXA Forma Pagamento:PROMISSORIA Perda:60,00",
          "CH1 | 000123 | 14/04/2024 | 1.000,00 | 15/03/2024 | 970,00", "Total: | 1.500,00 | 1.440,00"}) {
        EXPECT_THAT(impresso, testing::HasSubstr(linha));
    }
    SalvaPng(*visor, "contas_custodia_listagem");
    visor->close();

    robo.Nao("Custódia de 2 lançamentos ( R$ 1.500,00 ), com R$ 1.440,00 líquidos");
    Clica(Executar());
    // Left open overnight, it would credit the day before, with that day's interest.
    FixaRelogio(HojeDoTeste + 1);
    robo.Ok("eram de 15/03/2024");
    Clica(Executar());
    EXPECT_FALSE(Executar()->isEnabled());
    // The clock now stands at 16/03, but the date is put back to 15/03, so the terms are again 30
    // and 60 days and the results 970 and 470.
    Preenche(ControleDe(*painel, "Data:"), "15032024");
    Clica(*painel, "Simular Custódia");
    Sql("update conta set empresa='FILIAL' where clienteconta='CAIXA'");
    Sql("update recpag set clienteconta='BANCO' where documento='CH2'");
    // The count is 1 because CH1 already belongs to CAIXA; CH2, just moved to BANCO, is the one
    // that changes account.
    robo.Sim("São de outra empresa, e passam a essa conta: 1.").Ok("Todos os valores foram custódiados.");
    Clica(Executar());
    EXPECT_THAT(ColunasDosTitulos("tipo,valorreal,formapagamento"),
                ElementsAre("2||", "4|970|PROMISSORIA", "4|470|PROMISSORIA"));
    // ANTES alone is left in the total, yet the current title is still CH1, where the custody
    // began, and not the neighbour that remains.
    EXPECT_TRUE(form->windowTitle().contains("1 Eventos ( R$ 100,00 )"));
    EXPECT_EQ(form->TituloAtual().Documento, "CH1");
}

/// The seller got the commission of the sale that stood below.
TEST_F(Paineis, WhatFollowsASplitIsForItsTitleAndNotForTheNextOne) {
    const TTitulo venda = Lanca({.Documento = "NF1", .FormaPagamento = "PROMISSORIA"});
    Lanca({.Documento = "NF2", .DataVencimento = HojeDoTeste + 1});
    form = &AbreNoPrimeiro();
    MarcaTitulo(venda.Recno);
    AbrePainel(TComando::Distribuir);
    // The new due date puts the part behind NF2, due on 16/03, so a position kept by row number
    // would land on the wrong title.
    PreencheCelula(grade, "datavencimento", "10042024\n");
    Clica(*painel, "Salvar");
    robo.Ok("Todos os Valores Foram Distribuidos");
    Clica(Executar());
    // Lets events that are still pending run first, as they could move the current title after the
    // click has returned.
    QCoreApplication::processEvents();
    EXPECT_EQ(form->TituloAtual().Documento, "NF1");
}

TEST_F(Paineis, ACustodyChecksEveryTitleThatItTakes) {
    const TTitulo cheque = Lanca({.Tipo = Recebido, .Documento = "CH1", .DataPagamento = HojeDoTeste, .ValorReal = 90});
    const TTitulo conciliado = Lanca({.Tipo = Recebido, .Conciliado = true});
    const TTitulo deOutraLista = Lanca();
    form = &AbreNoPrimeiro(Recebido);
    // The first click finds no marks, which received titles need for custody. The second, after
    // both are marked, is refused because of the reconciled one.
    robo.Ok("marque com duplo click").Ok("Custódia de lançamentos Conciliados");
    Clica(*form, "Custódia");
    MarcaTitulo(cheque.Recno);
    MarcaTitulo(conciliado.Recno);
    Clica(*form, "Custódia");
    EXPECT_EQ(form->PainelAberto(), nullptr);

    DesmarcaTitulo(conciliado.Recno);
    MarcaTitulo(deOutraLista.Recno);
    // CH1 is already paid, so its recorded payment of 90,00 would be overwritten, and the user has
    // to agree to that first.
    robo.Sim("substituirá a data, o valor e a conta do pagamento de 1 lançamento ( R$ 90,00 )");
    AbrePainel(TComando::Custodia);
    // The third title is marked but belongs to the receivables, so it does not enter a custody
    // opened from the received list.
    EXPECT_THAT(TextosDaColuna(grade, "documento"), ElementsAre("CH1"));

    Lanca({.Documento = "CH2"});
    form = &AbreNoPrimeiro();
    Clica(*form, "Realizado");
    AbrePainel(TComando::Custodia);
    EXPECT_THAT(TextosDaColuna(grade, "documento"), ElementsAre("CH2"));
}

}  // namespace
}  // namespace torvic
