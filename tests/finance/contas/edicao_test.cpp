/*
 * Drives the accounts form as a user would, by typing in grid cells and footer fields, clicking
 * commands and striking keys, and then checks what was stored, what the form still holds and where
 * the cursor stands. The usual path is to enter titles, open a form on them, edit, answer its
 * questions and read the table back by SQL. Answers are given to robo before the action that
 * brings up the question, and in the order in which the questions come. Rights, switches and
 * supporting rows are set before the form that depends on them is opened or used. Expected dates
 * rest on a fixed today, 15/03/2024, unless a test moves the clock.
 */
#include "finance/contas/edicao.h"
#include "core/estado/configuracoes.h"
#include "finance/lancamentos/diferenca.h"
#include "finance/titulos/marcacao.h"
#include "platform/texto.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/guarda.h"
#include "platform/widgets/painel.h"
#include "reports/textos.h"

namespace torvic {
namespace {

using enum TTipoTitulo;
using testing::ElementsAre;

TEST_F(Edicao, ADayTypedInTheColumnOfValuesIsNoValueUnasked) {
    Lanca();
    TCprContas& form = Abre();
    // Also with something else to save, what was typed is gone, and the cursor still there.
    for (const char* dia : {"0504", "050424", "05042024"}) {
        // toInt drops the leading zero, so the same day is asked about as the amount 504, 50424 or
        // 5042024, depending on how much of the year was typed.
        robo.Nao("R$ " + Formatada(QString(dia).toInt()) + ", parece a data 05/04/2024");
        Digita(form, "valorprevisto", dia);
        EXPECT_EQ(TextosDaColuna(&form.Grade(), "valorprevisto"), QStringList{"100,00"});
        Digita(form, "documento", "7");
    }
    // No day, or none near today.
    for (const char* valor : {"2203,50", "1500", "1210", "22032025", "220"}) Digita(form, "valorprevisto", valor);
    // 22/03 is a week after the test's today, so these digits need a yes, while 2203,50 above
    // passed because no date has cents. Only this last amount reaches the table.
    robo.Sim("R$ 2.203,00, parece a data");
    Digita(form, "valorprevisto", "2203");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select valorprevisto from recpag"), "2203");
}

TEST_F(Edicao, NothingIsPaidUnaskedIntoAnAccountThatWasClosed) {
    Lanca();
    // The account is closed after the title was entered in it, so the title names an account that
    // was valid once.
    Sql("update conta set ativa='N' where clienteconta='CAIXA'");
    TCprContas& form = AbreNoPrimeiro();
    robo.Nao("a conta [CAIXA] está inativa. O pagamento foi nela ?");
    Clica(form, "Realizado");
    // The no has to leave the payment out of the table. Only the second click, answered with yes,
    // may bring the count to 1.
    EXPECT_EQ(Valor("select count(*) from recpag where valorreal>0"), "0");
    robo.Sim("está inativa");
    Clica(form, "Realizado");
    EXPECT_EQ(Valor("select count(*) from recpag where valorreal>0"), "1");
}

TEST_F(Edicao, EachCheckRefusesTheSaveAndKeepsTheEdit) {
    Sql("insert into ccustos (descricao,tipox) values ('LUZ','D'),('SERVICO','R')");
    Sql("insert into ccustop (descricao,tipox) values ('LOJA','A'),('COMPRAS2','D')");
    // Only LOJA with LUZ is a permitted pair. SERVICO fits a receivable by itself, so its case
    // fails for the combination with LOJA and not for its kind.
    Sql("insert into prisec (principal,secundario) values ('LOJA','LUZ')");
    DefineDireito("AeiIncluirCliente", false);
    DefineDireito("CprIncluirFPagamento", false);
    DefineInterruptor("ClienteObrigatorioR");
    DefineInterruptor("HistoricoObrigatorioR");
    // A history is given from the start because the switch above makes a blank one a refusal of
    // its own. Each case is to fail for what it changes and for nothing else.
    Lanca({.Historico = "x"});
    TCprContas& form = AbreNoPrimeiro();

    // Each case holds the fields to set, in that order, and a part of the refusal to expect. Two
    // fields are set where one alone would meet another check: a paid date needs the blank account
    // beside it to reach the message on concluded events.
    const std::pair<std::vector<std::pair<QString, TValor>>, const char*> casos[] = {
        {{{"datadocumento", TData(1949, 1, 1)}}, "Ano [1949] da data de emissão incorreto"},
        {{{"tipolancamento", ""}}, "o tipo de Lançamento não pode ficar em Branco"},
        {{{"historico", ""}}, "Histórico em Branco"},
        {{{"clienteconta", "OUTRA"}}, "Conta Corrente não Cadastrada"},
        {{{"clienteconta", ""}, {"datapagamento", HojeDoTeste}}, "Conta Corrente de um evento concluído"},
        {{{"formapagamento", "ESCAMBO"}}, "Forma de Pagamento não Cadastrada"},
        {{{"custosecundario", "NADA"}}, "Plano de Contas não Cadastrado"},
        {{{"custosecundario", "LUZ"}}, "Plano de Contas ( LUZ ) esta cadastrado, porém para outro Contexto"},
        {{{"custosecundario", "SERVICO"}, {"custoprincipal", "LOJA"}}, "Centro de Resultado x Plano de Contas"},
        {{{"custoprincipal", "COMPRAS2"}}, "Centro de Resultado ( COMPRAS2 ) esta cadastrado"},
        {{{"datapagamento", HojeDoTeste}}, "Data Pagamento sem Valor Pago"},
        {{{"datavencimento", {}}}, "Data Vencimento em Branco"},
        {{{"valorprevisto", 0}}, "Valor Previsto Menor ou Igual a 0"},
        {{{"valorreal", 100}}, "Valor Pago sem Data Pagamento"},
        {{{"valorreal", -1}, {"datapagamento", HojeDoTeste}}, "Valores Negativos"},
        {{{"cliente", ""}}, "Nome do Cliente em Branco"},
        {{{"cliente", "AC%"}}, "Cliente [AC%] não Cadastrado"},
        {{{"empresa", "SUL"}}, "nome da empresa não cadastrado"},
        {{{"empresa", ""}}, "nome da empresa não cadastrado"},
    };
    for (const auto& [campos, recusa] : casos) {
        form.RecPag().Edita();
        // The pattern brings a question before its refusal, so this answer must be given before
        // the Ok below. Only the first field of a case is looked at, which is enough for the one
        // case with AC%.
        if (campos[0].second == TValor("AC%")) robo.Sim("Deseja passá-lo a");
        for (const auto& [campo, valor] : campos) form.RecPag()[campo] = valor;
        robo.Ok(recusa);
        Clica(form, "Salvar");
        EXPECT_TRUE(form.RecPag().EmEdicao()) << recusa;
        // A refusal may leave the list of the offending field open. Left there, it would take the
        // input meant for the next case.
        if (QWidget* lista = QApplication::activePopupWidget()) lista->close();
        // Giving up the edit brings the stored title back, so that no wrong value is carried into
        // the next case.
        form.RecPag().Cancela();
    }
    // One look at the end covers all cases: a save that got through in spite of its message would
    // have logged a change.
    EXPECT_THAT(LinhasDoLog("Alteração Arquivo"), ElementsAre());
}

TEST_F(Edicao, QuestionsMoveTheDueDateLowerTheValueAndLogARepeatedNumber) {
    DefineInterruptor("mudadiautil");
    DefineInterruptor("recebermensagemexisteboleto");
    // The same form of payment has a rate in each company. The title must take the 2.5 of MATRIZ,
    // which makes 195 of 200; the 9 of FILIAL would make 182.
    Sql("insert into formapag (empresa,descricao,administracao) values ('FILIAL','ELO',9),('MATRIZ','ELO',2.5)");
    Lanca({.NumeroDocumento = "101"});
    TCprContas& form = Abre();
    Clica(form, "Salvar");

    Clica(form, "Incluir");
    Digita(form, "datavencimento", "16032024");
    Digita(form, "valorprevisto", "200");
    form.RecPag()["formapagamento"] = "ELO";
    form.RecPag()["clienteconta"] = "CAIXA";
    form.RecPag()["numerodocumento"] = "101";
    // One save asks three things in a row: the repeated number, then the discount, then the
    // weekend. Each yes lets the save go on to the next question.
    robo.Sim("já existe no registro [1]").Sim("com 2,50% a menos, o lançamento fica em R$ 195,00").Sim("Sábado");
    Clica(form, "Salvar");

    // 200 less 2.5% is 195, and the full 200 stays in valororiginal. The due date moves from
    // Saturday 16 to Monday 18 March, while datacompetencia keeps the day that was typed.
    EXPECT_EQ(Valor("select concat_ws(' ',valorprevisto,valororiginal,datavencimento,datacompetencia) from recpag "
                    "where recno=2"),
              "195.0000 200.0000 2024-03-18 2024-03-16");
    EXPECT_EQ(LinhasDoLog("Duplicação Autorizada").size(), 1);
}

TEST_F(Edicao, RulesThatShareOutMoreThanAWholeTitleAreToldOfAndStopNoSave) {
    Sql("insert into ccustos (descricao,tipox) values ('LUZ','A')");
    // 80 and 40 make 120, more than the whole title, so these rules cannot be applied.
    Sql("insert into rateio (secundario,empresa,percentual) values ('LUZ','MATRIZ',80),('LUZ','MATRIZ',40)");
    Lanca();
    TCprContas& form = Abre();
    // Expected once for two saves: the first one brings in LUZ and is told of the sum, the second
    // changes only the document.
    robo.Ok("somam 120,00%");
    for (const auto& [campo, valor] : {std::pair{"custosecundario", "LUZ"}, {"documento", "B"}}) {
        form.RecPag().Edita();
        form.RecPag()[campo] = valor;
        Clica(form, "Salvar");
    }
    // Both edits are stored, and the type is still NORMAL, so the title was not shared out by the
    // faulty rules.
    EXPECT_EQ(Valor("select concat_ws('|',documento,custosecundario,tipolancamento) from recpag"), "B|LUZ|NORMAL");
}

TEST_F(Edicao, AnInvoicedTitleKeepsItsKindWhileItsSharesCountInItsPlace) {
    Sql("insert into ccustos (descricao,tipox) values ('LUZ','A')");
    // These shares make exactly 100, so the first save does split the title, unlike rules that add
    // up to more.
    Sql("insert into rateio (secundario,empresa,percentual) values ('LUZ','MATRIZ',60),('LUZ','MATRIZ',40)");
    Lanca({.DocumentoAuxiliar = "OS-1"});
    TCprContas& form = Abre();
    form.RecPag().Edita();
    form.RecPag()["custosecundario"] = "LUZ";
    Clica(form, "Salvar");
    // The invoice reference OS-1 ties the title to its shares, so an attempt to turn the title
    // itself into a share is refused with this message.
    robo.Ok("existe raterio [OS-1] relacionado");
    form.RecPag().Edita();
    Protege([&] { form.RecPag()["tipolancamento"] = "DISTRIBUIDO"; });
    Clica(form, "Salvar");
    // Ordered by recno, the title comes first, as DISTRIBUIDOR, followed by its two shares. The
    // attempted change of kind left no trace.
    EXPECT_EQ(Valor("select group_concat(tipolancamento order by recno) from recpag"),
              "DISTRIBUIDOR,DISTRIBUIDO,DISTRIBUIDO");
}

TEST_F(Edicao, AtTheTurnOfTheYearOnlyADueDateOfAFarOrForgottenYearIsAskedAbout) {
    // Four days before the new year, a due date in January lies in another year and is still quite
    // ordinary.
    FixaRelogio({2024, 12, 27});
    Lanca();
    TCprContas& form = Abre();
    const auto vence = [&](TData dia) {
        form.RecPag().Edita();
        form.RecPag()["datavencimento"] = dia;
        Clica(form, "Salvar");
    };
    // 10/01/2025 is two weeks ahead, so no answer is prepared: a question here would be one too
    // many.
    vence({2025, 1, 10});
    // The no takes the doubtful date away. The same save then finds the due date blank and
    // refuses, which is why two messages are expected for one click.
    robo.Nao("diferente do ano atual").Ok("Data Vencimento em Branco");
    vence({2205, 1, 10});
    // In both, the year was forgotten, or it is last year's.
    for (const TData dia : {TData(2024, 1, 10), TData(2024, 7, 15)}) {
        robo.Nao("o vencimento é " + Texto(dia)).Ok("Data Vencimento em Branco");
        vence(dia);
    }
    // The three dates refused since then changed nothing; the table still has the one from the
    // first save.
    EXPECT_EQ(Valor("select concat(datavencimento) from recpag"), "2025-01-10");

    // It may well be so old, and what was not typed now is not asked about.
    robo.Janela("há 322 dias", [](QWidget& pergunta) {
        // The wait shows that the question does not begin to take the shortcut after a moment.
        // Only the click answers it.
        QTest::qWait(900);
        BateTecla(pergunta, Qt::ALT | Qt::Key_S);
        ASSERT_TRUE(pergunta.isVisible()) << "after the last row it is to save, and nobody has read this yet";
        Clica(pergunta, "Sim");
    });
    // From 9 February to 27 December 2024 there are 322 days, the number that the question names.
    vence({2024, 2, 9});
    vence({2024, 1, 10});  // the next of several old debts
    form.RecPag().Edita();
    form.RecPag()["historico"] = "Acordo";
    Clica(form, "Salvar");
    // The title now carries the second old date, accepted without a question after the first yes,
    // and the history was saved on top of it.
    EXPECT_EQ(Valor("select historico from recpag where datavencimento='2024-01-10'"), "Acordo");
}

TEST_F(Edicao, WhatTheLeftRowLosesIsNotConfirmedByTheCommandThatIsToSaveIt) {
    Lanca({.Documento = "NF1"});
    Lanca({.Documento = "NF2"});
    TCprContas& form = Abre();
    // Each case clears one field and expects the question to name the value that would be lost.
    for (const auto& [campo, pergunta] :
         {std::pair{"documento", "fica sem o documento [NF1]"}, {"cliente", "deixa de ser de [ACME]"}}) {
        form.RecPag().Edita();
        form.RecPag()[campo] = "";
        robo.Janela(pergunta, [](QWidget& janela) {
            QTest::qWait(900);
            // Alt+S is struck with the save in mind but reaches the question, where it must not
            // count as a yes.
            BateTecla(janela, Qt::ALT | Qt::Key_S);
            ASSERT_TRUE(janela.isVisible()) << "nobody has read it yet";
            Clica(janela, "Não");
        });
        // Moving to the next row is what makes the form save the one being left, and so brings up
        // the question.
        Tecla(form, Qt::Key_Down);
        // After the no the row is still being edited. Without this the cleared field would go into
        // the second case.
        form.RecPag().Cancela();
    }
}

TEST_F(Edicao, NoToTheYearOfAPaymentLeavesItsDay) {
    // Three months before the test's today is 15/12/2023, a plausible day of payment that lies in
    // another year.
    const TData ha3Meses = HojeDoTeste.MaisMeses(-3);
    Lanca({.Tipo = Recebido, .DataPagamento = ha3Meses, .ValorReal = 100});
    TCprContas& form = Abre(Recebido);
    // The no belongs to the click on Conciliado and sends the cursor to the date. The yes belongs
    // to the save after it, which stores the same date.
    robo.Nao("Pagamento está diferente do ano atual").Sim("Pagamento está diferente do ano atual");
    Clica(form, "Conciliado");
    EXPECT_TRUE(form.Grade().NaColuna("datapagamento"));
    Clica(form, "Salvar");
    // The day is the one entered at first, and the mark from the interrupted click was kept and
    // saved with it.
    EXPECT_EQ(Valor("select concat(datapagamento,conciliado) from recpag"), "2023-12-15SIM");
}

/// An exchange keeps the version that was corrected last. The branch may have corrected the payment, and the head
/// office ticked it off and filed it later that day.
TEST_F(Edicao, WhoeverTicksOffAndFilesAPaymentCorrectsNothingForAnExchange) {
    Configuracoes.MatrizFtp = "MATRIZ";
    Sql("insert into ccustop (descricao,tipox) values ('RECEITAS','A')");
    const qint64 recno = Paga().Recno;
    // The stamp is set back to the day before, so that a step of one second can be told from a
    // stamp of today.
    Sql("update recpag set datahoraatualizado='2024-03-14 18:00'");
    TCprContas& form = Abre(Recebido);
    const auto gravado = [&] { return Valor({"select datahoraatualizado from recpag where recno=?", recno}); };
    form.RecPag().Edita();
    form.RecPag()["custoprincipal"] = "RECEITAS";
    form.RecPag()["conciliado"] = "SIM";
    form.RecPag()["nf"] = "77";
    Clica(form, "Salvar");
    // Filing moves the stamp by a single second instead of to today. A correction that the branch
    // made after 18:00:01 is then still the later one and wins the exchange.
    EXPECT_EQ(gravado(), "14/03/2024 18:00:01");
    robo.Sim("alterar um lançamento conciliado").Nao("Existe uma diferença");
    Digita(form, "valorreal", "120");
    Clica(form, "Salvar");
    // Another amount is a real correction, so it takes the day of the save, 15/03/2024, and
    // outranks what was stamped the day before.
    EXPECT_TRUE(gravado().startsWith("15/03/2024"));
}

/// Its deletion is then the later one for an exchange, also after a restored backup has brought the title back.
TEST_F(Edicao, ATitleThatIsEnteredAsPaidKnowsSinceWhenItIs) {
    TCprContas& form = Abre(Recebido);
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    form.RecPag()["valorprevisto"] = 100;
    form.RecPag()["datapagamento"] = HojeDoTeste;
    form.RecPag()["valorreal"] = 100;
    form.RecPag()["clienteconta"] = "CAIXA";
    Clica(form, "Salvar");
    // The column situacao holds a P followed by the moment of entry, the test's clock at 10:20:30.
    // The first date is the day of payment.
    EXPECT_EQ(Valor("select concat(datapagamento,' ',situacao) from recpag"), "2024-03-15 P2024-03-15 10:20:30");
}

/// The branch may have corrected the account to which the client is to pay.
TEST_F(Edicao, WhoeverNotesSomethingOnAnOpenTitleCorrectsNothingForAnExchange) {
    Configuracoes.MatrizFtp = "MATRIZ";
    Lanca();
    Sql("update recpag set datahoraatualizado='2024-03-14 18:00'");
    TCprContas& form = Abre();
    // Reading the stamp saves first, so each call stands for one more save and is expected to add
    // its own second.
    const auto gravado = [&] {
        Clica(form, "Salvar");
        return Valor("select datahoraatualizado from recpag");
    };
    form.RecPag().Edita();
    form.RecPag()["historico"] = "Promised for the 20th";
    form.RecPag()["loteconta"] = "7";
    EXPECT_EQ(gravado(), "14/03/2024 18:00:01");
    // Saved as it is, it must not take back what the branch has noted either.
    form.RecPag().Edita();
    // A save with no field changed also adds one second to the stamp, and not the time of today.
    EXPECT_EQ(gravado(), "14/03/2024 18:00:02");
}

/// By the names of accounts, which each end gives, the other one could not tell.
TEST_F(Edicao, WhoeverMovesATitleToAnotherAccountTellsTheExchange) {
    Configuracoes.MatrizFtp = "MATRIZ";
    Lanca();
    // The account is emptied first, so that giving CAIXA below is a change from one account to
    // another.
    Sql("update recpag set clienteconta=''");
    TCprContas& form = Abre();
    form.RecPag().Edita();
    form.RecPag()["clienteconta"] = "CAIXA";
    Clica(form, "Salvar");
    // The move is told as a row of its own with fato A, whose documento holds the name of the
    // changed column.
    EXPECT_EQ(Valor("select group_concat(documento) from fatotitulo where fato='A'"), "clienteconta");
}

/// The branch may have corrected the account that got the money.
TEST_F(Edicao, WhoeverFilesTheInterestOfAPaymentCorrectsNothingOfItForAnExchange) {
    Configuracoes.MatrizFtp = "MATRIZ";
    Sql("insert into ccustop (descricao,tipox) values ('RECEITAS','A')");
    // A paid title and the row of its difference, tied to it by the link, stand for one payment.
    const TTitulo pago = Paga({.TipoLancamento = Lancamento::Distribuidor});
    Paga({.TipoLancamento = Lancamento::Distribuido, .NovoVinculo = {TParentesco::Diferenca, pago.Identidade}});
    Sql("update recpag set datahoraatualizado='2024-03-14 18:00'");
    TCprContas& form = Abre(Recebido);
    // The edit has to fall on the row of the difference and not on the title it belongs to.
    form.RecPag().Localiza("tipolancamento", Lancamento::Distribuido);
    form.RecPag().Edita();
    form.RecPag()["custoprincipal"] = "RECEITAS";
    Clica(form, "Salvar");
    // Only the second row was edited, yet both stamps advance by one second, so neither outranks a
    // correction by the branch. The coalesce is needed because group_concat would leave out a row
    // with a null in it.
    EXPECT_EQ(Valor("select group_concat(coalesce(custoprincipal,''),datahoraatualizado order by recno) from recpag"),
              "2024-03-14 18:00:01,RECEITAS2024-03-14 18:00:01");
}

TEST_F(Edicao, ATitleOfADayOfIssueToComeIsAskedAboutIfItIsDueBeforeThatOrTheYearMayBeLastYears) {
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    form.RecPag()["valorprevisto"] = 100;
    // The due date is not given and stands at today, as the question shows. Issued 30 days later,
    // the title would be due before it exists.
    form.RecPag()["datadocumento"] = HojeDoTeste + 30;
    robo.Nao("o vencimento ficou em " + Texto(HojeDoTeste));
    Clica(form, "Salvar");
    EXPECT_TRUE(form.Grade().NaColuna("datadocumento"));
    // These are 21 June and 21 July. The due date now follows the issue, but both lie so far ahead
    // that last year may have been meant.
    form.RecPag()["datadocumento"] = HojeDoTeste + 98;
    form.RecPag()["datavencimento"] = HojeDoTeste + 128;
    robo.Nao("o vencimento ficou em " + Texto(HojeDoTeste + 128));
    Clica(form, "Salvar");
    // Both dates on 14 April: due on the day of issue and only a month ahead, so nothing is asked.
    for (const char* data : {"datadocumento", "datavencimento"}) form.RecPag()[data] = HojeDoTeste + 30;
    Clica(form, "Salvar");
    // The two saves answered with no entered nothing; the one title is from the last save.
    EXPECT_EQ(Valor("select count(*) from recpag"), "1");
}

TEST_F(Edicao, SimInTheReconciledColumnSettlesAnOpenTitleAndTakesNoPaymentBackAgain) {
    const qint64 recno = Lanca().Recno;
    const auto guardado = [recno] {
        return Valor(
            {"select concat_ws(' ',tipo,valorreal,datapagamento,conciliado) from recpag where recno=?", recno});
    };
    TCprContas& form = AbreNoPrimeiro();
    const auto escolheSim = [&] {
        form.RecPag().Edita();
        form.RecPag()["conciliado"] = "SIM";
        Clica(form, "Salvar");
    };
    // The account is removed behind the form's back, so the list has to be refreshed before the
    // form knows of it. A settled title needs an account, and the first SIM must fail for that.
    Sql("update recpag set clienteconta=''");
    Clica(form, "Atualizar");
    robo.Ok("Conta Corrente de um evento concluído");
    escolheSim();
    if (QWidget* lista = QApplication::activePopupWidget()) lista->close();
    // The refused save must not leave the amount in the title either, or it would look paid on the
    // screen.
    EXPECT_EQ(form.TituloAtual().ValorReal, 0);
    // The edit with its SIM is still open, so the missing account is all that has to be added
    // before saving again.
    form.RecPag()["clienteconta"] = "CAIXA";
    Clica(form, "Salvar");
    EXPECT_EQ(guardado(), "4 100.0000 2024-03-15 SIM");

    // Typing in a reconciled title is confirmed once. Reopening it is asked about at each save,
    // first answered with no, then with yes.
    robo.Sim("alterar um lançamento conciliado").Nao("volta a ficar em aberto").Sim("volta a ficar em aberto");
    Digita(form, "valorreal", "0");
    Clica(form, "Salvar");
    EXPECT_EQ(guardado(), "4 100.0000 2024-03-15 SIM");
    Clica(form, "Salvar");
    // The title is of type 2 again and the mark is gone. concat_ws skips nulls, so the cleared
    // date of payment leaves three parts where there were four.
    EXPECT_EQ(guardado(), "2 0.0000 NÃO");
}

TEST_F(Edicao, EscNeitherDropsAPaymentUnaskedNorLeavesItInTheWrongTitle) {
    Lanca({.Documento = "NF1"});
    Lanca({.Documento = "NF2"});
    Sql("update recpag set clienteconta='' where documento='NF1'");
    TCprContas& form = AbreNoPrimeiro();
    // Without an account the payment cannot be saved and waits in the open edit, which is the
    // state that Esc must not throw away.
    robo.Ok("Conta Corrente de um evento concluído");
    Clica(form, "Realizado");
    if (QWidget* lista = QApplication::activePopupWidget()) lista->close();
    form.RecPag()["clienteconta"] = "CAIXA";
    form.Foca();
    // The no keeps the payment when Esc is struck. The yes confirms, by document and amount, that
    // the save puts it in NF1.
    robo.Nao("descarta o que não foi gravado").Sim("documento [NF1], de 100,00");
    Tecla(form, Qt::Key_Escape);
    Tecla(form, Qt::CTRL | Qt::Key_S);
    EXPECT_EQ(Valor("select concat_ws(' ',valorreal,clienteconta) from recpag where documento='NF1'"),
              "100.0000 CAIXA");

    // Struck twice, it closes the question, too.
    Escolhe(form, "documento", "NF2");
    Digita(form, "datapagamento", "15/03/2024");
    // With a no to both questions the payment is neither dropped by Esc nor accepted for NF2,
    // which must then still be open after the click on another cell.
    robo.Nao("descarta o que não foi gravado").Nao("documento [NF2], de 100,00");
    Tecla(form, Qt::Key_Escape);
    ClicaCelula(&form.Grade(), 0, "cliente");
    EXPECT_EQ(Valor("select tipo from recpag where documento='NF2'"), "2");

    // Any other edit is given up by Esc alone.
    Digita(form, "documento", "NF9");
    Tecla(form, Qt::Key_Escape);
    EXPECT_FALSE(form.RecPag().EmEdicao());
}

TEST_F(Edicao, ADueDateMovedOffTheWeekendTakesTheRowsOfTheDifferenceAlong) {
    DefineInterruptor("mudadiautil");
    // 100 was paid on 80 expected, which leaves a difference of 20 to be entered as rows of their
    // own. 16/03/2024 is a Saturday.
    const TTitulo recebido = Paga({.DataVencimento = {2024, 3, 16}, .ValorPrevisto = 80});
    LancaDiferenca(recebido.Recno, LancamentoDaDiferenca(Recebido, recebido, {.Tipo = Recebido, .Conta = "CAIXA"}));
    // A D here is what a no to the question about a difference leaves behind, so the save asks
    // only about the weekend.
    Sql("update recpag set numeroprotocolo='D'");
    TCprContas& form = Abre(Recebido);
    ASSERT_TRUE(form.RecPag().Localiza("tipolancamento", "DISTRIBUIDOR"));
    robo.Sim("Sábado");
    Clica(form, "Salvar");
    // With distinct, a single date comes back only if the title and the rows of its difference
    // have all moved to Monday.
    EXPECT_EQ(Valor("select group_concat(distinct datavencimento) from recpag"), "2024-03-18");
    EXPECT_TRUE(form.windowTitle().contains("R$ 100,00")) << form.windowTitle().toStdString();
}

TEST_F(Edicao, EscTakesBackWhatWasLookedUpOrRefusedInACellWithWhatItBrought) {
    Sql("update conta set layoutcnab='400'");
    Lanca({.ValorPrevisto = 95});
    Lanca({.DataVencimento = HojeDoTeste + 1});
    TCprContas& form = AbreNoPrimeiro();
    // The text is typed without Enter, so the command is what takes it out of the cell. Going down
    // and up again leaves the row, which would save anything that Esc had failed to take back.
    const auto desiste = [&](const char* campo, const char* texto, QKeyCombination comando) {
        PreencheCelula(&form.Grade(), campo, texto);
        Tecla(form, comando);
        Tecla(form, Qt::Key_Escape);
        Tecla(form, Qt::Key_Down);
        Tecla(form, Qt::Key_Up);
    };
    // 100 typed against 95 expected makes the 5,00. Voltar returns to the cell without settling
    // the question.
    robo.Responde("diferença de ( 5,00 )", "Voltar");
    desiste("valorreal", "100", Qt::ALT | Qt::Key_S);
    robo.Janela("Contas bancárias", [](QWidget&) {});
    desiste("loteconta", "CO", Qt::Key_F3);
    // Besides the typed amount and code, the date of payment is checked, since it came along with
    // the amount and must go with it.
    EXPECT_EQ(Valor("select count(*) from recpag where datapagamento>0 or valorreal>0 or loteconta<>''"), "0");
}

TEST_F(Edicao, ADifferenceIsAskedAboutOnceAndOnlyInCentavos) {
    const qint64 recno = Lanca({.ValorPrevisto = 95}).Recno;
    Lanca({.DataVencimento = HojeDoTeste + 1, .ValorPrevisto = 123.456_rs});
    TCprContas& form = AbreNoPrimeiro();
    Digita(form, "valorreal", "100");
    // One answer for two saves: the no is remembered in the title, as the D in numeroprotocolo
    // shows, and the second save does not ask again.
    robo.Nao("diferença de ( 5,00 )");
    Clica(form, "Salvar");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor({"select concat(tipo,numeroprotocolo,datapagamento) from recpag where recno=?", recno}),
              "4D2024-03-15");
    // The slip of a finger can be corrected, and then there is no difference left.
    Digita(form, "valorreal", "95");
    // 95 is exactly what was expected, so the D is cleared along with the difference.
    Clica(form, "Salvar");
    EXPECT_EQ(Valor({"select concat(valorreal,numeroprotocolo) from recpag where recno=?", recno}), "95.0000");

    // A settled title stays on the list, but not in the selection that other commands take.
    Clica(form, "Atualizar");
    EXPECT_EQ(form.RecPag().Total(), 2);
    // Two titles are on the list, but the selection leaves out the one just settled and has one.
    EXPECT_EQ(LeTitulos(form.Lista()).size(), 1u);

    ClicaCelula(&form.Grade(), 1, "cliente");
    // 123.456 expected and 123,46 paid are the same amount in centavos, so no question about a
    // difference is prepared.
    Digita(form, "valorreal", "123,46");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select count(*) from recpag where tipo='4'"), "2");
}

TEST_F(Edicao, ValuesStayWhileOtherTitlesRestOnThem) {
    const TTitulo pago = Paga({.ValorPrevisto = 110});
    // Of 110 expected 100 were paid, and the remaining 10 are an open title linked to the payment
    // as its balance.
    Lanca({.ValorPrevisto = 10, .NovoVinculo = {TParentesco::Saldo, pago.Identidade}});
    TCprContas& recebidos = Abre(Recebido);
    const auto apagaPagamento = [&] {
        ClicaCelula(&recebidos.Grade(), 0, "datapagamento");
        Tecla(recebidos, Qt::Key_Delete);
        Tecla(recebidos, Qt::Key_Return);
    };
    // Clearing the date is refused while the balance is open. Excluir then asks first whether to
    // drop that edit, and only then about the deletion, which is declined.
    robo.Ok("exclua antes o que ficou em aberto:\n[").Sim("descarta").Nao("Deseja excluir este registro");
    apagaPagamento();
    Clica(recebidos, "Excluir");
    // That was paid too, and stays.
    Sql("update recpag set tipo='4',datapagamento='2024-03-15',valorreal=10 where vinculo='S'");
    robo.Ok("Para desfazer a baixa, exclua-o").Sim("descarta").Nao("Deseja excluir este registro");
    apagaPagamento();
    Clica(recebidos, "Excluir");

    for (const auto& [tipo, botao] : {std::pair{Receber, "Perdido"}, {Pagar, "Não pagar"}}) {
        const TTitulo pai = Lanca({.Tipo = tipo, .TipoLancamento = "DISTRIBUIDOR", .DocumentoAuxiliar = "RT-1"});
        TCprContas& form = Abre({.Registro = pai.Recno, .TipoSelecionado = tipo});
        // One refusal is for the button, the other for the new amount: either would leave the
        // shares without the title they were made from.
        robo.Ok("necessário desfazer o rateio").Ok("necessário desfazer o rateio");
        Clica(form, botao);
        Digita(form, "valorprevisto", "300");
        EXPECT_TRUE(form.TituloAtual().MesmaSituacao(pai));
    }
}

TEST_F(Edicao, TheRowsThatStandForATitleHaveNoDifferenceOfTheirOwn) {
    // One row is itself a difference, the other a share with 110 expected and 100 paid. The first
    // refuses a new amount, the second is reconciled without any question about the missing 10.
    Paga({.NovoVinculo = {TParentesco::Diferenca, 1}});
    Paga({.ValorPrevisto = 110, .NovoVinculo = {TParentesco::Rateio, 1}});
    TCprContas& form = Abre(Recebido);
    robo.Ok("já foi lançado a difrença");
    Digita(form, "valorreal", "80");
    Clica(form, "Cancelar");
    form.RecPag().Ultimo();
    Clica(form, "Conciliado");
    EXPECT_TRUE(form.TituloAtual().Conciliado);
}

TEST_F(Edicao, ATitleJustSettledIsUnderTheRightsOfTheReceived) {
    // Both rights concern received titles only. The form is opened on an open one, so they begin
    // to matter when Realizado settles it.
    for (const char* chave : {"CprExcluirRecebido", "CprMudaValorRecebido"}) DefineDireito(chave, false);
    Lanca();
    TCprContas& form = AbreNoPrimeiro();
    Clica(form, "Realizado");
    // The new amount is refused at once. Excluir then asks to drop the edit before it is refused
    // for want of the right.
    robo.Ok("Valor de um evento já Recebido").Sim("descarta").Ok("não pode Excluir esse lançamento");
    Digita(form, "valorreal", "1");
    Clica(form, "Excluir");
    EXPECT_EQ(Valor("select valorreal from recpag"), "100");
}

TEST_F(Edicao, APayableJustPaidKeepsItsPaymentAndOneGivenUpLeavesTheList) {
    DefineDireito("CprAlterarPago", false);
    Lanca({.Tipo = Pagar});
    Lanca({.Tipo = Pagar});
    TCprContas& form = AbreNoPrimeiro(Pagar);
    Clica(form, "Realizado");
    // The first two refusals protect the payment of the first title from the button and from a
    // typed 0. The yes is for the second title, which is still unpaid.
    robo.Ok("já foi baixado").Ok("Valor de um Evento já Pago").Sim("não serão pagas");
    Clica(form, "Não pagar");
    Digita(form, "valorreal", "0");
    form.RecPag().Proximo();
    Clica(form, "Não pagar");
    // The title given up has left the list, while the paid one stays on it.
    EXPECT_EQ(form.RecPag().Total(), 1);
    EXPECT_EQ(Valor("select group_concat(tipo order by recno) from recpag"), "3,7");
    EXPECT_EQ(Valor("select sum(valorreal) from recpag"), "100");

    // A payment that was typed, but not saved yet, is one too.
    Lanca({.Tipo = Pagar});
    TCprContas& outra = AbreNoPrimeiro(Pagar);
    Digita(outra, "valorreal", "100");
    robo.Ok("já foi baixado");
    Clica(outra, "Não pagar");
    // The new title ends as type 3, like the first one that was paid, and not as the 7 of a title
    // given up.
    EXPECT_EQ(Valor("select group_concat(tipo order by recno) from recpag"), "3,7,3");
}

TEST_F(Edicao, EnterThroughTheFooterKeepsWhatItsListsDoNotOffer) {
    // The closed account is also the beginning of an active one's name. Completion on Enter could
    // replace it without a word.
    Sql("insert into conta (clienteconta,ativa) values ('COBRANCA','N'),('COBRANCA NOVA','S')");
    Sql("insert into formapag (descricao,ativo) values ('VALE','N')");
    Lanca({.FormaPagamento = "VALE", .ClienteConta = "COBRANCA"});
    TCprContas& form = Abre();
    Foco(ControleDe(form, "EformaPagamento"));
    // Two Enters pass through the form of payment and the account to the history. The call is
    // qualified because the fixture's own Digita hides the free function here.
    torvic::Digita(form, "\n\n");
    EXPECT_EQ(form.ControleAtivo(), ControleDe(form, "EHistorico"));
    EXPECT_FALSE(form.RecPag().EmEdicao());
}

TEST_F(Edicao, TheFootersListsOfferNothingOfAnotherCompany) {
    // COFRE A would be the first match for the typed letters but belongs to FILIAL, so the list of
    // a MATRIZ title must complete to COFRE B.
    Sql("insert into conta (empresa,clienteconta,ativa) values ('FILIAL','COFRE A','S'),('MATRIZ','COFRE B','S')");
    Lanca();
    TCprContas& form = Abre();
    Foco(ControleDe(form, "EContaCorrente"));
    torvic::Digita(form, "COFRE\n");
    EXPECT_EQ(form.RecPag()["clienteconta"].Texto(), "COFRE B");
}

TEST_F(Edicao, AFootersCaptionOpensItsTableOnWhatTheTitleNames) {
    TAberturaTabela aberta;
    // The global hook that opens tables is replaced by one that only records the request, and is
    // put back when the test ends, even if an assertion ends it early.
    const QScopedValueRollback<decltype(Navegacao.AbrirTabelaPorNome)> editor(
        Navegacao.AbrirTabelaPorNome, [&](const TAberturaTabela& pedido) { aberta = pedido; });
    Lanca({.ClienteConta = "COBRANCA"});
    QTest::mouseClick(RotuloDe(ControleDe(Abre(), "EContaCorrente")), Qt::LeftButton);
    // The request may arrive after the click has returned, so it is waited for before its fields
    // are read.
    ASSERT_TRUE(EsperaAte([&] { return !aberta.Tabela.isEmpty(); }));
    EXPECT_EQ(aberta.Posicao + " of " + aberta.Empresa, "COBRANCA of MATRIZ");
}

TEST_F(Edicao, AWordMeantForTheListTakesNoTitleOutOfTheIncomeStatementUnasked) {
    const TTitulo titulo = Lanca();
    for (const bool confirma : {false, true}) {
        TCprContas& form = Abre();
        Foco(ControleDe(form, "ECheque"));
        // The Enter leaves the field at once, and the word meant for the list lands in the next
        // one, the type of the title.
        torvic::Digita(form, "\ndistribuidor");
        confirma ? robo.Sim("deixa de contar") : robo.Nao("deixa de contar");
        Clica(form, "Atualizar");
        // With the no the type stays NORMAL even though Atualizar was clicked; with the yes the
        // typed word becomes the type.
        EXPECT_EQ(Guardado(titulo.Recno).TipoLancamento, confirma ? "DISTRIBUIDOR" : "NORMAL");
    }
}

TEST_F(Edicao, TheSecondLineOfANoteTakesNoSlipsNumberUnasked) {
    const TTitulo titulo = Lanca({.NumeroDocumento = "101"});
    TCprContas& form = Abre();
    for (const bool confirma : {false, true}) {
        Foco(ControleDe(form, "EHistorico"));
        // Enter ends the note instead of starting a second line, so dia 10 goes into the field of
        // the slip's number and would replace 101.
        torvic::Digita(form, "Vai pagar\ndia 10");
        confirma ? robo.Sim("[101] deste lançamento dá lugar a [dia 10]") : robo.Nao("dá lugar a [dia 10]");
        Clica(form, "Salvar");
        EXPECT_EQ(Guardado(titulo.Recno).NumeroDocumento, confirma ? "dia 10" : "101");
    }
}

TEST_F(Edicao, TheDateOfAPaymentTypedOverTheSameOneIsNotTakenForAnotherPayment) {
    Lanca();
    TCprContas& form = AbreNoPrimeiro();
    Digita(form, "datapagamento", "15/03/2024");
    // The amount and date in the edit are from the same user a moment ago, so typing the date
    // again raises no message until the payment has been saved.
    Digita(form, "datapagamento", "15/03/2024");  // not saved yet
    Clica(form, "Salvar");
    robo.Ok("já estava pago: 100,00 em 15/03/2024, por ANA");
    Digita(form, "datapagamento", "15/03/2024");
}

TEST_F(Edicao, ARefusedReconciliationLeavesNoEditToWhoMayNotEdit) {
    DefineDireito("CprAlterarRecebido", false);
    DefineDireito("AeiIncluirCliente", false);
    // This client is not registered and may not be added, so the reconciliation fails on the check
    // of the client.
    Paga({.Cliente = "SUMIU"});
    Paga({.ValorPrevisto = 95});
    TCprContas& form = Abre(Recebido);
    robo.Ok("não Cadastrado");
    Clica(form, "Conciliado");
    // Whoever may not edit received titles could not go on with an edit left open by the refusal,
    // so it has to be closed with it.
    EXPECT_FALSE(form.RecPag().EmEdicao());

    form.RecPag().Ultimo();
    // The yes opens a panel for the difference. Closing the panel without finishing breaks the
    // reconciliation off, and here too no edit may remain.
    robo.Sim("diferença de ( 5,00 )").Ok("foi abortado");
    Clica(form, "Conciliado");
    if (QWidget* lista = QApplication::activePopupWidget()) lista->close();
    form.PainelAberto()->Fecha();
    EXPECT_FALSE(form.RecPag().EmEdicao());
}

TEST_F(Edicao, AMarkTakenBackBeforeItIsSavedLeavesTheTitlePaidOnlyIfItWas) {
    // Marks a fresh open title as reconciled, applies one way of taking the mark back, saves and
    // returns what was stored as type, amount, date and mark.
    const auto marcaE = [&](const std::function<void(TCprContas&)>& desfaz) {
        Lanca();
        TCprContas& form = Abre();
        DuploClique(&form.Grade(), 0, "conciliado");
        desfaz(form);
        Clica(form, "Salvar");
        const QString ficou = ColunasDosTitulos("tipo,valorreal,datapagamento,conciliado").join(' ');
        // Each call enters its own title and works on row 0, so the one just tried must not stay
        // in the list.
        Sql("delete from recpag where recno>0");
        return ficou;
    };
    const auto digita = [](const char* campo, const char* texto) {
        return [=](TCprContas& form) { PreencheCelula(&form.Grade(), campo, texto); };
    };
    const auto outroClique = [](TCprContas& form) { DuploClique(&form.Grade(), 0, "conciliado"); };
    // The mark filled in a payment of today. When it is taken back, only the user can tell whether
    // that payment was real, hence the question.
    const auto responde = [&](bool pago) {
        const QString pergunta = "o Pagamento deste lançamento com 15/03/2024. Ele já foi pago ?";
        pago ? robo.Sim(pergunta) : robo.Nao(pergunta);
    };
    // A no puts the title back to open with amount and date empty; a yes keeps the 100 of
    // 15/03/2024 and drops only the mark. Both ways of unmarking must end alike.
    for (const auto& [pago, ficou] : {std::pair{false, "2|||NÃO"}, {true, "4|100|15/03/2024|NÃO"}}) {
        responde(pago);
        EXPECT_EQ(marcaE(outroClique), ficou);
        responde(pago);
        EXPECT_EQ(marcaE(digita("conciliado", "NÃO\n")), ficou);
    }
    // Deleting the date or typing an amount of 0 says by itself that nothing was paid, so these
    // two reopen the title without a question.
    EXPECT_EQ(marcaE(digita("datapagamento", "\b\n")), "2|||NÃO");
    EXPECT_EQ(marcaE(digita("valorreal", "0\n")), "2|0||NÃO");
    // It was paid on another day, and is only not reconciled yet.
    EXPECT_EQ(marcaE([&](TCprContas& form) {
                  digita("datapagamento", "14032024\n")(form);
                  outroClique(form);
              }),
              "4|100|14/03/2024|NÃO");
}

TEST_F(Edicao, APanelThatLocksTheTitlesClosesTheFilter) {
    Lanca();
    TCprContas& form = Abre();
    Clica(form, "Filtro");
    // The pointer is kept from before the click, as the panel open afterwards may be another one.
    const TPainelFlutuante* filtro = form.PainelAberto();
    Clica(form.Botao(TComando::Clonar));
    EXPECT_FALSE(filtro->Aberto());
}

TEST_F(Edicao, RightsGuardValuesFieldsAndReconciliation) {
    for (const char* chave : {"CprMudaValorRecebido", "CprConciliarRecebido", "cpraltdocreceber", "CprIncluirReceber"})
        DefineDireito(chave, false);
    const TTitulo pago = Paga();
    Lanca({.Documento = "NF1"});
    TCprContas& recebidos = Abre(Recebido);
    // In the order of the three attempts below: the amount, the date erased with a backspace, and
    // the mark. None may leave an edit open.
    robo.Ok("Valor de um evento já Recebido").Ok("Valor de um evento já Recebido").Ok("não tem direito a conciliar");
    Digita(recebidos, "valorreal", "1");
    Digita(recebidos, "datapagamento", "\b");
    DuploClique(&recebidos.Grade(), 0, "conciliado");
    EXPECT_FALSE(recebidos.RecPag().EmEdicao());
    EXPECT_TRUE(Guardado(pago.Recno).MesmaSituacao(pago));

    TCprContas& abertos = Abre();
    // This form shows the open titles, where the denied right is the one to the document, so the
    // cell stays as it was.
    robo.Ok("Campos em Cinza");
    PreencheCelula(&abertos.Grade(), "documento", "X");
    EXPECT_EQ(abertos.TituloAtual().Documento, "NF1");
    // Told nothing, whoever asks for a new title types it over the chosen one.
    robo.Ok("não pode incluir").Ok("não pode incluir");
    // Insert and Ctrl+N each have to give the message, or what is typed next would go into the
    // chosen title.
    Tecla(abertos, Qt::Key_Insert);
    Tecla(abertos, Qt::CTRL | Qt::Key_N);

    // The rule refuses by itself, whatever the button allows.
    DefineDireito("CprExcluirReceber", false);
    robo.Ok("não pode Excluir esse lançamento");
    // The deletion is asked of the data directly and not through the button, so the right has to
    // be checked there as well.
    Protege([&] { abertos.RecPag().Exclui(); });
    EXPECT_EQ(Valor("select count(*) from recpag"), "2");
}

TEST_F(Edicao, AValueThatTheUserMayNotChangeStaysWhileTheTitleIsGivenUp) {
    DefineDireito("CprMudaValorReceber", false);
    // A title given up still falls under the right to the amounts of receivables, the one denied
    // here.
    Lanca({.Tipo = Perdido});
    TCprContas& perdidos = Abre(Perdido);
    robo.Ok("Valor a Receber");
    Digita(perdidos, "valorprevisto", "1");
    EXPECT_EQ(Valor("select valorprevisto from recpag"), "100");
}

TEST_F(Edicao, ADocumentTiedToASaleStays) {
    Sql("insert into venda (numero,tipo) values ('VN-1','1')");
    // The document is the number of the sale, VN-1, with a suffix, and that is how the title is
    // recognised as belonging to it.
    Lanca({.Documento = "VN-1-F02"});
    TCprContas& form = Abre();
    robo.Ok("Vinculado a uma Movimentação de Estoque");
    Digita(form, "documento", "X");
    EXPECT_EQ(form.TituloAtual().Documento, "VN-1-F02");

    // With the sale at type C the tie no longer holds, and the same change of document goes
    // through.
    Sql("update venda set tipo='C'");
    Digita(form, "documento", "X");
    EXPECT_EQ(form.TituloAtual().Documento, "X");
}

TEST_F(Edicao, ADateTypedInTheReconciledColumnIsNotDroppedWithoutAWord) {
    Lanca();
    TCprContas& form = AbreNoPrimeiro();
    // Where Enter left the cursor after the amount of the last payment.
    form.Grade().SelecionaColuna("conciliado");
    torvic::Digita(form, "01032024");
    // The refusal comes with the save, and the cursor stays in the column so that what was typed
    // there can be put right.
    robo.Ok("não é SIM nem NÃO");
    Clica(form, "Salvar");
    EXPECT_TRUE(form.Grade().NaColuna("conciliado"));
    Tecla(form, Qt::Key_Escape);
    // A single S is enough for SIM, which also settles the open title.
    torvic::Digita(form, "S\n");
    Clica(form, "Salvar");
    EXPECT_TRUE(form.TituloAtual().Pago());
}

TEST_F(Edicao, AFunctionKeyStruckWithADigitCutsNothingOffTheValue) {
    Lanca();
    TCprContas& form = Abre();
    form.Grade().SelecionaColuna("valorprevisto");
    torvic::Digita(form, "12");
    // F3 to F6 are struck in the middle of the number. If one of them ended or emptied the cell,
    // 12 or 34,56 would be left instead of 1234,56.
    for (const Qt::Key vizinha : {Qt::Key_F3, Qt::Key_F4, Qt::Key_F5, Qt::Key_F6}) Tecla(form, vizinha);
    torvic::Digita(form, "34,56\n");
    EXPECT_EQ(form.TituloAtual().ValorPrevisto, 1234.56_rs);
}

TEST_F(Edicao, ADocumentThatIsNotToBeDoubledStaysInItsCellToBeCorrected) {
    Lanca({.Documento = "NF2"});
    Lanca({.Documento = "NF3"});
    TCprContas& form = Abre();
    form.RecPag().Localiza("documento", "NF2");
    Digita(form, "documento", "NF2");  // its own number is nobody else's
    robo.Janela("Número de Documento já existe", [](QWidget& pergunta) {
        QTest::qWait(900);
        // Enter struck out of habit after the wait must not accept the repeated document.
        BateTecla(pergunta, Qt::Key_Return);
        EXPECT_TRUE(pergunta.isVisible()) << "the due date, typed next, would become the document";
    });
    Digita(form, "documento", "NF3");
    // The refused number is still in the open cell editor, so the next text replaces it there and
    // does not start in another column.
    EXPECT_EQ(ControleDe<QLineEdit>(form.Grade())->text(), "NF3");
    torvic::Digita(form, "NF4\n");
    EXPECT_EQ(form.TituloAtual().Documento, "NF4");
}

TEST_F(Edicao, ClosingAfterASaveSortsTheTypesOutAndDropsTheMarks) {
    Lanca();
    Sql("insert into recpag (tipo) values ('K')");
    // Nothing was saved in this form, so closing it leaves the unknown type K alone.
    Abre().close();
    EXPECT_EQ(Valor("select max(tipo) from recpag"), "K");

    TCprContas& form = Abre();
    Clica(form, "Salvar");
    DuploClique(&form.Grade(), 0, "documento");
    Tecla(form, Qt::Key_Escape);
    // After a save, closing turns the K into 1 and leaves type 2 as it was. The mark made by the
    // double click is gone from anexado; the coalesce keeps rows with a null there in the result.
    EXPECT_EQ(Valor("select group_concat(tipo,coalesce(anexado,'') order by recno) from recpag"), "2,1");
    EXPECT_TRUE(SemMarcas());
}

TEST_F(Edicao, AnIncrementalHistoryIsOnlyAddedTo) {
    DefineInterruptor("financeirohistoricoincremental");
    Lanca({.Historico = "primeiro"});
    TCprContas& form = Abre();
    Foco(ControleDe(form, "EHistorico"));
    robo.Janela<TFrmComplementarMemo>([](TFrmComplementarMemo& janela) {
        Preenche(janela.MemoDestino, "segundo");
        Clica(janela, "Siga");
    });
    // The first character typed in the history opens a window for the addition instead of going
    // into the old text.
    torvic::Digita(form, "x");
    // The addition stands above the older text, with anything in between, line breaks included.
    EXPECT_THAT(form.TituloAtual().Historico.toStdString(), testing::ContainsRegex("segundo(.|\n)*primeiro"));
}

}  // namespace
}  // namespace torvic
