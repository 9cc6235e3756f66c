/*
 * Each test enters titles through the fixture, opens the form and drives it by keys, clicks and
 * typed text, then compares the form or the recpag table with what the user meant. The shared
 * question is which title a command falls on: one the user chose is settled at once, while one
 * that merely came under the cursor brings up a confirmation. Expected dialogs are given to robo
 * before the gesture that raises them, matched by a piece of their text. Several tests switch on
 * financeirorefreshautomatico, under which a settled title leaves the list and the rows below move
 * up.
 */
#include <QScrollBar>

#include "finance/contas/edicao.h"
#include "platform/texto.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/guarda.h"

namespace torvic {
namespace {

using enum TTipoTitulo;

TEST_F(Edicao, TheLetterThatOpenedTheListSettlesItsFirstTitleOnlyWithAYes) {
    Lanca({.Documento = "1"});
    Lanca({.Documento = "2"});
    TCprContas& form = Abre();
    // Nobody has moved the cursor yet, so the first title is only where the list happened to open.
    // The question has to name it, and the No must leave the table without a settled row (tipo 4).
    robo.Nao("documento [1]");
    Tecla(form, Qt::ALT | Qt::Key_R);
    EXPECT_EQ(Valor("select count(*) from recpag where tipo='4'"), "0");
    // The arrow key counts as a choice, so the same letter now settles title 2 with no answer
    // scripted for it.
    Tecla(form, Qt::Key_Down);
    Tecla(form, Qt::ALT | Qt::Key_R);
    EXPECT_EQ(Valor("select group_concat(documento) from recpag where tipo='4'"), "2");
}

TEST_F(Edicao, TheSameLetterOrClickAgainSettlesTheTitleThatFollowsOnlyWithAYes) {
    DefineInterruptor("financeirorefreshautomatico");
    for (const char* documento : {"1", "2", "3"}) Lanca({.Documento = documento});
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Down);
    // Pass one settles 2, which leaves the list; the repeated letter then meets 3 and is refused,
    // and Up goes to 1. Pass two settles 1 and is refused on 3 again. Four commands therefore
    // settle two titles.
    for (const Qt::Key letra : {Qt::Key_R, Qt::Key_C}) {
        Tecla(form, Qt::ALT | letra);
        robo.Nao("Confirma a baixa");
        Tecla(form, Qt::ALT | letra);
        Tecla(form, Qt::Key_Up);
    }
    EXPECT_EQ(Valor("select count(*) from recpag where tipo='4'"), "2");

    for (const char* documento : {"4", "5"}) Lanca({.Documento = documento});
    form.Recarrega();
    // The list now holds 3, 4 and 5. The click chooses 3, which the first Realizado settles; both
    // later clicks fall on its successor and are refused, which brings the total from 2 to 3.
    ClicaCelula(&form.Grade(), 0, "cliente");
    Clica(form, "Realizado");
    for (const char* botao : {"Realizado", "Conciliado"}) {
        robo.Nao("Confirma a baixa");
        Clica(form, botao);
    }
    EXPECT_EQ(Valor("select count(*) from recpag where tipo='4'"), "3");
}

TEST_F(Edicao, TheTitleAtHandStaysThereWhoeverSettledItUntilTheNextFilter) {
    for (const char* documento : {"1", "2", "3"}) Lanca({.Documento = documento});
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Down);
    // The title is settled behind the form's back, as another user or process would do it.
    // Reloading must keep it at hand although it no longer belongs among the open ones, and a
    // second settlement is answered with the amount already paid.
    BaixaTitulo(form.TituloAtual(), HojeDoTeste, 70);
    form.Recarrega();
    // A commission, a clone or a receipt that follows is for it.
    EXPECT_EQ(form.TituloAtual().Documento, "2");
    robo.Ok("já foi pago: 70,00");
    Tecla(form, Qt::ALT | Qt::Key_R);
    // Moving off title 2 ends its stay: the next reload drops it, and only 1 and 3 remain.
    Tecla(form, Qt::Key_Down);
    form.Recarrega();
    EXPECT_EQ(TextosDaColuna(&form.Grade(), "documento"), (QStringList{"1", "3"}));

    BaixaTitulo(form.TituloAtual(), HojeDoTeste, 70);
    form.Recarrega();
    // The database row is reopened while the form still shows title 3 as paid. The command has to
    // notice the difference, ask for a reload and settle nothing.
    Sql("update recpag set tipo='2',datapagamento=null,valorreal=null where documento='3'");
    robo.Ok("recarregue a lista");
    Tecla(form, Qt::ALT | Qt::Key_R);
    // Events still queued by the command run here, so that the check below sees the title as it
    // stands after them.
    QCoreApplication::processEvents();
    EXPECT_FALSE(form.TituloAtual().Pago()) << "whoever entered it has taken it back";
}

TEST_F(Edicao, ATitleThatTookThePlaceOfTheChosenOneIsSettledOnlyWithAYes) {
    for (const char* documento : {"1", "2", "3"}) Lanca({.Documento = documento});
    TCprContas& form = Abre();
    Tecla(form, Qt::Key_Down);
    // The chosen row vanishes from the table, and the reload leaves the cursor on 3, which nobody
    // picked. The question names document 3 so that the user can see the change before anything is
    // paid.
    Sql("delete from recpag where documento='2'");
    form.Recarrega();
    robo.Nao("documento [3]");
    Tecla(form, Qt::ALT | Qt::Key_R);
    EXPECT_EQ(Valor("select count(*) from recpag where valorreal>0"), "0");

    // One that the same click has saved is the one meant.
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    form.RecPag()["clienteconta"] = "CAIXA";
    Digita(form, "valorprevisto", "90");
    // Saving the new title and settling it are separate commands, yet no question may come between
    // them: the title just entered counts as chosen. The count goes from 0 to 1.
    Clica(form, "Atualizar");
    Tecla(form, Qt::ALT | Qt::Key_R);
    EXPECT_EQ(Valor("select count(*) from recpag where valorreal>0"), "1");
}

TEST_F(Edicao, NothingButTheUserChoosesTheTitleThatIsSettledUnasked) {
    Sql("insert into cliente (fantasia,empresa) values ('ACRE','MATRIZ')");
    MostraFilial();
    // The mix gives each filter below something to narrow: two clients whose names begin with AC,
    // a second company, and two ACME titles due 30 days later, which are all that the filter on
    // that later date leaves. Even a list of one client's titles must not pass for a choice.
    for (const char* cliente : {"ACME", "ACRE", "ACME", "ACRE"}) Lanca({.Cliente = cliente});
    Lanca({.Empresa = "FILIAL", .Cliente = "ACME"});
    for (int i = 0; i < 2; ++i) Lanca({.Cliente = "ACME", .DataVencimento = HojeDoTeste + 30});
    const auto filtra = [](TCprContas& form, const char* campo, const QString& texto) {
        Clica(form, "Filtro");
        Preenche(ControleDe(form, campo), texto);
        Clica(form, "Filtrar");
    };
    // Each entry is a gesture that reloads, reorders or narrows the list, or abandons or removes a
    // title, without picking the one that ends up under the cursor. The entries that click row 0
    // first show that an earlier choice does not carry over to what follows.
    const std::pair<const char*, std::function<void(TCprContas&)>> gestos[] = {
        {"refresh", [](TCprContas& form) { form.Recarrega(); }},
        {"sort", [](TCprContas& form) { ClicaTitulo(&form.Grade(), "documento"); }},
        {"group", [](TCprContas& form) { Clica(form, "Agrupar"); }},
        {"save", [](TCprContas& form) { Clica(form, "Salvar"); }},
        {"no new title",
         [](TCprContas& form) {
             ClicaCelula(&form.Grade(), 0, "cliente");
             Tecla(form, Qt::Key_Insert);
             Clica(form, "Cancelar");
         }},
        {"delete",
         [](TCprContas& form) {
             ClicaCelula(&form.Grade(), 0, "cliente");
             Clica(form, "Excluir");
         }},
        {"type",
         [](TCprContas& form) {
             for (const char* tipo : {"4", "2"}) {
                 ControleDe<TCombo>(form, "CbTipoConta")->DefineTexto(tipo);
                 ControleDe<TCombo>(form, "CbTipoConta")->AoAlterar();
             }
         }},
        {"due date", [&](TCprContas& form) { filtra(form, "InicioPrevisto", Texto(HojeDoTeste)); }},
        {"due date of one client's",
         [&](TCprContas& form) { filtra(form, "InicioPrevisto", Texto(HojeDoTeste + 30)); }},
        {"part of a name", [&](TCprContas& form) { filtra(form, "ClienteFilter", "AC"); }},
        {"namesakes", [&](TCprContas& form) { filtra(form, "ClienteFilter", "ACME"); }},
    };
    for (const auto& [gesto, faz] : gestos) {
        SCOPED_TRACE(gesto);
        TCprContas& form = Abre();
        faz(form);
        // Two refusals are needed because payment is tried in two ways: by the button, and by
        // typing a payment date into the cell. Neither may settle anything, nor leave the record
        // in edit mode.
        robo.Nao("Confirma a baixa").Nao("Confirma a baixa");
        Clica(form, "Realizado");
        PreencheCelula(&form.Grade(), "datapagamento", "15032024\n");
        Clica(form, "Salvar");
        EXPECT_EQ(Valor("select count(*) from recpag where tipo='4'"), "0");
        EXPECT_FALSE(form.RecPag().EmEdicao()) << "or whoever clicks on the right one is asked about this one again";
        // All rows are reopened, so that a gesture that fails its check does not spoil the ones
        // after it.
        Sql("update recpag set tipo='2',datapagamento=null,valorreal=0");
    }
}

TEST_F(Edicao, TheNextTitleIsTheOneMeantAlsoWhenThePaidOneLeavesTheList) {
    DefineInterruptor("financeirorefreshautomatico");
    for (const char* documento : {"1", "2", "3", "4", "5", "6"}) Lanca({.Documento = documento});
    TCprContas& form = AbreNoPrimeiro();
    const QString hoje = Texto(HojeDoTeste);
    form.Grade().SelecionaColuna("datapagamento");
    // Leaving the row saves the date, and the paid title drops out. Down from 1 must still land on
    // 2, and from 2 on 3; counting rows after the removal would skip one title each time.
    for (const char* seguinte : {"2", "3"}) {
        torvic::Digita(form, hoje);
        Tecla(form, Qt::Key_Down);
        EXPECT_EQ(form.TituloAtual().Documento, seguinte);
    }
    torvic::Digita(form, hoje);
    // While 3 is being paid the rows are 3, 4, 5, 6, so row 1 is title 4 at the moment of the
    // click. Once 3 has gone, row 1 would be 5, which is why the target has to be fixed before the
    // save.
    ClicaCelula(&form.Grade(), 1, "datapagamento");
    EXPECT_EQ(form.TituloAtual().Documento, "4");
    EXPECT_EQ(Valor("select group_concat(documento) from recpag where tipo='4'"), "1,2,3");

    // What is typed next is not for the neighbour of one that another workstation took off the list.
    Sql("delete from recpag where documento='5'");
    torvic::Digita(form, hoje);
    robo.Ok("O registro escolhido saiu da lista");
    // The form has not been reloaded and still shows 5 in row 1. Saving 4 refreshes the list, the
    // clicked title is no longer there, and the user is told so instead of being put on 6.
    ClicaCelula(&form.Grade(), 1, "datapagamento");
}

/// It would take the title that was to be clicked on next from under the pointer.
TEST_F(Edicao, TheListDoesNotFollowATitleThatIsPutOffAndLeft) {
    DefineInterruptor("financeirorefreshautomatico");
    // There must be more titles than fit in the view, since a short list could not scroll and the
    // check on the top row would prove nothing.
    for (int i = 0; i < 45; ++i) Lanca();
    TCprContas& form = AbreNoPrimeiro();
    for (const bool peloTeclado : {true, false}) {
        ClicaCelula(&form.Grade(), 3, "datavencimento");
        torvic::Digita(form, "20122024");
        peloTeclado ? Tecla(form, Qt::Key_Down) : ClicaCelula(&form.Grade(), 6, "datavencimento");
        // The postponed title has a new due date and sorts further down. The title at hand must
        // still have the original date, and row 0 must still be at the top edge of the view.
        EXPECT_EQ(form.RecPag()["datavencimento"].Data(), HojeDoTeste) << "the one that was left";
        EXPECT_EQ(form.Grade().rowAt(0), 0) << peloTeclado;
    }
}

TEST_F(Edicao, ANewTitleIsStillAtHandForTheNextCommandThoughTheFilterIsForAnotherClient) {
    DefineInterruptor("financeirorefreshautomatico");
    Lanca({.Cliente = "JOSE"});
    TCprContas& form = Abre();
    Clica(form, "Filtro");
    Preenche(ControleDe(form, "ClienteFilter"), "JOSE");
    Clica(form, "Filtrar");
    Tecla(form, Qt::Key_Insert);
    form.RecPag()["cliente"] = "ACME";
    form.RecPag()["valorprevisto"] = 50;
    form.RecPag()["clienteconta"] = "CAIXA";
    Clica(form, "Salvar");
    // The saved title is ACME's and does not match the JOSE filter, but it stays at hand so that
    // the next command can reach it. Realizado settles it without a question, and only then does
    // JOSE's title take its place.
    EXPECT_EQ(form.TituloAtual().Cliente, "ACME");
    Clica(form, "Realizado");
    EXPECT_EQ(form.TituloAtual().Cliente, "JOSE") << "settled, it leaves the list";
}

TEST_F(Edicao, EachDoubleClickPaysItsTitleAlsoWhenTheOneBeforeLeavesTheListMeanwhile) {
    DefineInterruptor("financeirorefreshautomatico");
    for (const char* documento : {"1", "2", "3", "4", "5"}) Lanca({.Documento = documento});
    TCprContas& form = Abre();
    // Row 0 is title 1. The next double click lands on 3 while 1 is still listed; after 1 has gone
    // the rows are 2, 3, 4, 5, so row 2 is now 4. Salvar stores the last of the three payments.
    for (const int linha : {0, 2, 2}) DuploClique(&form.Grade(), linha, "datapagamento");
    Clica(form, "Salvar");
    EXPECT_EQ(Valor("select group_concat(documento) from recpag where tipo='4'"), "1,3,4");
}

/// Typed anew where the cursor is, it would settle the next client's.
TEST_F(Edicao, ADateIsNotCorrectedInTheTitleThatTookThePlaceOfThePaidOne) {
    DefineInterruptor("financeirorefreshautomatico");
    robo.Tolera("saiu da faixa").Tolera("dar duplo click");
    // Eight gestures follow and each may take a title off the list, so nine leave one for the
    // cursor to stand on to the end.
    for (int i = 0; i < 9; ++i) Lanca();
    const auto corrige = [this](const char* gesto, const std::function<void(TCprContas&)>& faz) {
        TCprContas& form = AbreNoPrimeiro();
        form.Grade().SelecionaColuna("datapagamento");
        // Excluir removes the title by itself and needs no payment date. The comparison is made on
        // the text, since comparing two const char pointers would compare addresses.
        if (gesto != QLatin1StringView("Excluir")) torvic::Digita(form, "14032024");
        faz(form);
        // The cursor must have left the payment date column, so that a date typed again goes into
        // the client cell and cannot pay the neighbour.
        EXPECT_TRUE(form.Grade().NaColuna("cliente")) << gesto;
    };
    for (const char* botao : {"Salvar", "Conciliado", "Atualizar", "Clonar", "Recibo", "Excluir"})
        corrige(botao, [=](TCprContas& form) { Clica(form, botao); });
    // An arrow that finds no further row saves the one where it stands.
    corrige("up", [](TCprContas& form) { Tecla(form, Qt::Key_Up); });
    corrige("mark", [](TCprContas& form) { Tecla(form, Qt::CTRL | Qt::Key_Space); });
}

TEST_F(Edicao, WhatIsBeingTypedStaysWithItsTitleWhenTheListIsGrouped) {
    for (const char* documento : {"1", "2", "3"}) Lanca({.Documento = documento});
    TCprContas& form = Abre();
    for (const auto& [campo, texto] : {std::pair{"nf", "77"}, {"valorreal", "100"}, {"conciliado", "sim"}}) {
        ClicaCelula(&form.Grade(), 2, campo);
        torvic::Digita(form, texto);
        Clica(form, "Agrupar");
        EXPECT_FALSE(form.RecPag().EmEdicao()) << campo;
        Clica(form, "Salvar");
        // Values from earlier passes stay in the table, so title 3 matches from the first pass on.
        // What the later passes can still reveal is a value that landed on 1 or 2, which would add
        // a second number to the list.
        EXPECT_EQ(Valor("select group_concat(documento) from recpag where nf<>'' or valorreal>0"), "3") << campo;
    }
}

TEST_F(Edicao, ATitleThatWasLeftForAnotherIsNoLongerTheChosenOneWhenTheListIsGrouped) {
    for (const int dias : {1, 3}) Lanca({.DataVencimento = HojeDoTeste + dias});
    TCprContas& form = Abre();
    ClicaCelula(&form.Grade(), 1, "datavencimento");
    Clica(form, "Agrupar");
    // What is typed next is meant for the same title.
    Digita(form, "datavencimento", "20032024");
    Clica(form, "Agrupar");
    // Grouping again after the new due date leaves no title chosen: the cursor is back in the
    // client column, and Realizado has to ask.
    EXPECT_TRUE(form.Grade().NaColuna("cliente"));
    robo.Nao("Confirma a baixa");
    Clica(form, "Realizado");
}

TEST_F(Edicao, TheFilterThatIsAppliedAgainAfterTheHistoryChoosesNoTitle) {
    for (const int dias : {1, 3}) Lanca({.DataVencimento = HojeDoTeste + dias});
    TCprContas& form = Abre();
    Clica(form, "Filtro");
    Preenche(ControleDe(form, "Cliente / Fornecedor"), "ACME");
    Clica(form, "Filtrar");
    ClicaCelula(&form.Grade(), 1, "cliente");
    Clica(form, "Histórico");
    // Going to the history and back applies the ACME filter anew. The row clicked before that no
    // longer counts, so Realizado asks although the same titles are listed.
    Clica(form, "Ativo");
    robo.Nao("Confirma a baixa");
    Clica(form, "Realizado");
}

/// The client chosen before would have paid for him, or the first title of the list would have been deleted.
TEST_F(Edicao, ACommandThatFollowsAChangedFilterWaitsUntilItsTitlesAreSeen) {
    // Without the deletion question, an Excluir that went through would remove a title silently
    // and show up in the final count of three.
    DefineInterruptor("confirmaexclusao", false);
    for (const char* cliente : {"ACME", "JOSE", "JOSE"}) Lanca({.Cliente = cliente});
    for (const char* comando : {"Realizado", "Excluir", "Alterar", "Clonar", "Boleto"}) {
        TCprContas& form = Abre();
        ClicaCelula(&form.Grade(), 0, "cliente");
        Clica(form, "Filtro");
        Preenche(ControleDe(form, "Cliente / Fornecedor"), "JOSE");
        robo.Ok("dê o comando de novo");
        Clica(form, comando);
        // The command applies the pending filter, which gives JOSE's two titles, and then stops
        // with a message. Neither an edit nor a panel may have been opened.
        EXPECT_EQ(form.RecPag().Total(), 2) << comando;
        EXPECT_FALSE(form.RecPag().EmEdicao() || form.PainelAberto()) << comando;
    }
    EXPECT_EQ(Valor("select count(*) from recpag where tipo='2'"), "3");
}

/// The first title of the list would have been cloned in its place.
TEST_F(Edicao, AnOpenFilterThatNobodyTouchedLeavesTheChosenTitleToTheCommand) {
    for (const char* documento : {"1", "2"}) Lanca({.Documento = documento});
    TCprContas& form = Abre();
    for (const char* comando : {"Clonar", "Realizado"}) {
        ClicaCelula(&form.Grade(), 1, "cliente");
        // The panel is opened but no field changes, so there is no new filter to apply and the
        // click on row 1 stays valid for both commands.
        Clica(form, "Filtro");
        Clica(form, comando);
        EXPECT_EQ(form.TituloAtual().Documento, "2") << comando;
        Tecla(form, Qt::Key_Escape);
    }
}

/// The list can be seen beside it.
TEST_F(Edicao, WhoeverChoosesATitleBesideTheOpenFilterMeansThatOne) {
    for (const char* documento : {"1", "2"}) Lanca({.Documento = documento});
    TCprContas& form = Abre();
    Clica(form, "Filtro");
    ClicaCelula(&form.Grade(), 1, "nf");
    torvic::Digita(form, "888");
    Clica(form.Botao(TComando::Cancelar));
    Clica(form, "Filtro");
    ClicaCelula(&form.Grade(), 1, "cliente");
    Clica(form, "Realizado");
    // One value checks two things: title 2 was the one settled, and the cancelled 888 is not in
    // its nf. The coalesce is needed because concat yields null as soon as one argument is null.
    EXPECT_EQ(Valor("select concat(documento,coalesce(nf,'')) from recpag where tipo='4'"), "2");
}

/// The next payment was entered in the client before, on whom the list still stood.
TEST_F(Edicao, AFilterWhoseWaitWasGivenUpLeavesNoTitleChosen) {
    Lanca();
    TCprContas& form = Abre();
    ClicaCelula(&form.Grade(), 0, "datapagamento");
    Clica(form, "Filtro");
    Preenche(ControleDe(form, "Cliente / Fornecedor"), "OUTRO");
    TConexao outra(TcDb->Rede.Parametros);
    // The lock held by a second connection makes the form's query wait, and the hook below gives
    // up that wait at once. The rollback object restores the hook at the end of the block, so
    // later queries wait as usual.
    outra.Executa("lock tables recpag write");
    {
        const QScopedValueRollback desiste(
            TConexao::EnquantoEspera, +[] { return true; });
        Clica(form, "Filtrar");
    }
    // Closing the connection releases the table lock; otherwise the form's next access to recpag
    // would be held up as well.
    outra.Desconecta();
    robo.Nao("Confirma a baixa");
    Clica(form, "Realizado");
}

/// Or Realizado would settle the one where a stray letter was typed.
TEST_F(Edicao, ANameThatWasTakenBackKeepsNobodyFromTheTitleThatWasChosen) {
    for (const char* documento : {"1", "2", "3"}) Lanca({.Documento = documento});
    TCprContas& form = AbreNoPrimeiro();
    // The choices run in sequence: the click goes from 1 to 2, Down to 3, and Up back to 2. Each
    // time the stray r is refused as a new client name, and the move that raised the question must
    // still be carried out.
    const std::pair<TAcao, const char*> escolhas[] = {{[&] { ClicaCelula(&form.Grade(), 1, "cliente"); }, "2"},
                                                      {[&] { Tecla(form, Qt::Key_Down); }, "3"},
                                                      {[&] { Tecla(form, Qt::Key_Up); }, "2"}};
    for (const auto& [escolhe, documento] : escolhas) {
        torvic::Digita(form, "r");
        robo.Nao("Deseja passá-lo a [r]");
        escolhe();
        EXPECT_EQ(form.TituloAtual().Documento, documento);
    }
}

TEST_F(Edicao, ATitleThatTookThePlaceOfTheChosenOneIsNamedBeforeItIsDeletedOrGivenUp) {
    Lanca({.Documento = "NF1", .DataVencimento = HojeDoTeste + -1});
    Lanca({.Documento = "NF2"});
    // The stub stands in for the window opened by F3 and deletes the chosen title while the user
    // is away from the list. It returns an empty choice, so nothing else changes on the way back.
    Navegacao.VidaMostrar = [](const QString&, const QString&, qint64) {
        Sql("delete from recpag where documento='NF1'");  // as a colleague does
        return TClienteEscolhido{};
    };
    DefineInterruptor("confirmaexclusao", true);
    TCprContas& form = Abre();
    Escolhe(form, "documento", "NF1");
    form.Foca("cliente");
    Tecla(form, Qt::Key_F3);
    for (const char* comando : {"Excluir", "Perdido"}) {
        // NF1 was due a day earlier and has gone, so NF2 is now under the cursor. Both commands
        // have to name it, and after two refusals it is still there with tipo 2.
        robo.Nao("o lançamento escolhido é o de [ACME], documento [NF2]");
        Clica(form, comando);
    }
    EXPECT_EQ(ColunasDosTitulos("documento,tipo"), QStringList{"NF2|2"});
}

TEST_F(Edicao, ACommandNeverFallsOnTheTitleAfterOneThatLeftTheList) {
    DefineInterruptor("financeirorefreshautomatico");
    for (int i = 0; i < 3; ++i) Lanca({.Tipo = Pagar});
    TCprContas& form = AbreNoPrimeiro(Pagar);
    DuploClique(&form.Grade(), 0, "datapagamento");
    robo.Ok("saiu da faixa").Ok("saiu da faixa");
    DuploClique(&form.Grade(), 0, "datapagamento");
    EXPECT_FALSE(form.RecPag().EmEdicao());

    ClicaCelula(&form.Grade(), 0, "cliente");
    Digita(form, "valorreal", "100");
    Clica(form, "Não pagar");
    // The last title keeps tipo 1, so neither the repeated double click on row 0 nor Não pagar
    // reached it. The order by is needed because group_concat promises no order of its own.
    EXPECT_EQ(Valor("select group_concat(tipo order by recno) from recpag"), "3,3,1");
}

TEST_F(Edicao, ANumberTypedAnewBecomesNoAmountOfTheTitleAtHand) {
    Lanca();
    TCprContas& form = Abre();
    // Each gesture abandons a number that was being typed, in the filter or in a new title. The
    // risk is that the cursor stays in an amount column, where the number typed next would
    // overwrite the amount of an existing title.
    const std::pair<const char*, std::function<void()>> gestos[] = {
        {"Esc in the filter",
         [&] {
             Tecla(form, Qt::CTRL | Qt::Key_F);
             torvic::Digita(form, "15");
             Tecla(form, Qt::Key_Escape);
         }},
        {"Cancelar in a new title",
         [&] {
             Tecla(form, Qt::Key_Insert);
             PreencheCelula(&form.Grade(), "valorprevisto", "15");
             Clica(form, "Cancelar");
         }},
        {"Esc in a new title",
         [&] {
             Tecla(form, Qt::Key_Insert);
             PreencheCelula(&form.Grade(), "valorprevisto", "15\t");
             form.Grade().SelecionaColuna("valorprevisto");
             robo.Sim("descarta o que não foi gravado");
             Tecla(form, Qt::Key_Escape);
         }},
        {"sort in a new title",
         [&] {
             Tecla(form, Qt::Key_Insert);
             PreencheCelula(&form.Grade(), "valorprevisto", "15");
             robo.Sim("os dados alterados serão perdidos");
             ClicaTitulo(&form.Grade(), "documento");
         }},
    };
    for (const auto& [gesto, faz] : gestos) {
        SCOPED_TRACE(gesto);
        ClicaCelula(&form.Grade(), 0, "valorprevisto");
        faz();
        // The 12 arrives in the client cell and is taken for a new client name, which is refused.
        // Had the cursor stayed on valorprevisto, the 100 would have become 12.
        robo.Nao("Deseja passá-lo a [12]");
        torvic::Digita(form, "12\n");
        Clica(form, "Salvar");
        EXPECT_EQ(Valor("select valorprevisto from recpag"), "100");
    }
}

TEST_F(Edicao, TheTitleThatIsAskedAboutIsInSightAfterTheWheelTookTheListElsewhere) {
    for (int i = 0; i < 45; ++i) Lanca();
    TCprContas& form = AbreNoPrimeiro();
    DefineInterruptor("confirmaexclusao");
    // The rectangle is relative to the visible area, so a negative top means that the current row
    // has been scrolled out above it. Scrolling moves only the view and leaves the current cell as
    // it was.
    const auto topo = [&] { return form.Grade().visualRect(form.Grade().CelulaAtual()).top(); };
    form.Grade().scrollToBottom();
    EXPECT_LT(topo(), 0);
    robo.Nao("Deseja excluir este registro");
    Clica(form, "Excluir");
    // The row must be brought back into view for the question, or the user would confirm a
    // deletion without seeing the title.
    EXPECT_GE(topo(), 0);

    form.Grade().scrollToBottom();
    robo.Nao("Confirma a baixa");
    Clica(form, "Realizado");
    EXPECT_FALSE(form.TituloAtual().Pago());

    // The last columns, of the same titles.
    form.resize(911, 512);
    form.Grade().SelecionaColuna("empresa");
    QScrollBar& colunas = *form.Grade().horizontalScrollBar();
    colunas.setValue(colunas.maximum());
    EXPECT_LT(form.Grade().visualRect(form.Grade().CelulaAtual()).right(), 0);
    robo.Nao("Deseja excluir este registro");
    Clica(form, "Excluir");
    // A row in sight is enough: the columns stay where the user put them, and Realizado settles
    // the title without asking.
    EXPECT_EQ(colunas.value(), colunas.maximum());
    Clica(form, "Realizado");
    EXPECT_TRUE(form.TituloAtual().Pago());
}

}  // namespace
}  // namespace torvic
