/*
 * Tests the two ways of picking a value from a table: the search window that AjudaF3 opens and
 * waits for, and the drop-down that ComboF3 or ComboF3AoEntrar hangs under a field. Both narrow a
 * list while the user types and write the choice to a dataset field or a control. Scripts for the
 * window are queued in robo before AjudaF3 is called; the drop-down is driven through the form,
 * which keeps the focus. Many cases guard the same rule: a value that the user did not mean to
 * change must survive, and a mistyped name must not turn into another one.
 */
#include <QApplication>

#include "common/dialogs/f3_janela.h"
#include "common/tabelas/listas.h"
#include "core/estado/variaveis.h"
#include "core/navegacao.h"
#include "platform/widgets/controles.h"
#include "support/banco.h"
#include "support/gestos_grade.h"
#include "support/robo.h"
#include "support/x11.h"

namespace torvic {
namespace {

// Each test gets a table with five names and a form whose middle field is bound to a saved row
// holding BOLETO. The names are chosen for accents, an apostrophe, a null and one inactive entry.
class Pesquisas : public TTesteComBanco {
protected:
    Pesquisas() {
        TcDb->Rede.Executa(
            "create table forma (recno int auto_increment primary key, descricao varchar(30), codigo varchar(5),"
            " ativo varchar(1)) charset latin1");
        TcDb->Rede.Executa(
            "insert into forma (descricao, codigo, ativo) values ('CARTÃO', '30', 'S'), ('BOLETO', '20', null),"
            " ('CHEQUE', '10', 'S'), ('CARNÊ', '40', 'N'), ('D''ÁGUA', '50', 'S')");
        titulos.Acrescenta("forma").Rotulo = "Forma";
        titulos.AbreEmMemoria();
        titulos.Inclui();
        titulos["forma"] = "BOLETO";
        // Saved, so that EmEdicao is false at the start and tells later whether a choice touched
        // the row.
        titulos.Grava();
        form.Monta({{"Conta", primeiro}, {"Forma", forma}, {"Histórico", seguinte}});
        form.DefineTamanho(400, 0);
    }

    // Built anew on each call, so a test may alter its copy. The condition lets four names
    // through: BOLETO by its null, while CARNÊ is inactive.
    TAjudaF3 Pedido() {
        return {.Titulo = "Formas de Pagamento",
                .Tabela = "Forma",
                .Colunas = {{"descricao", 75}, {"codigo", 25}},
                .Condicao = "ativo='S' or ativo is null",
                .Campo = &titulos["forma"]};
    }

    // Completes the request with the parts that the tests share and opens the list as a user does,
    // by pressing Enter in the field before. The assertion leaves just this function, which has to
    // be void for it.
    void DesceLista(TComboF3 pedido = {}) {
        pedido.Tabela = "forma";
        pedido.Coluna = "descricao";
        pedido.Proximo = seguinte;
        ComboF3AoEntrar(forma, pedido);
        Digita(form, "\n");
        ASSERT_TRUE(QApplication::activePopupWidget());
    }

    // Texts of the first column in the order shown, so a comparison covers filter and sorting at
    // once.
    static QStringList Listadas(TF3AjudaSql& janela) {
        return TextosDaColuna(janela.DbgF3, janela.DbgF3->Colunas()[0]->Nome());
    }

    // Declared before form and forma: the edit binds to it on construction, and in the reverse
    // order of destruction the form goes before its data.
    TDataset titulos;
    TForm form{"Título"};
    TEdit* primeiro = new TEdit;
    TEdit* forma = new TEdit(titulos, "forma");
    TEdit* seguinte = new TEdit;
    TRobo robo;
};

TEST_F(Pesquisas, EveryChangeOfABoxNarrowsTheListWithinTheCondition) {
    robo.Janela<TF3AjudaSql>([](TF3AjudaSql& janela) {
        EXPECT_EQ(Listadas(janela), QStringList({"BOLETO", "CARTÃO", "CHEQUE", "D'ÁGUA"}));
        SalvaPng(janela, "f3");
        // Neither the apostrophe nor the accent has to be typed to find D'ÁGUA.
        Digita(janela, "dagu");
        EXPECT_EQ(Listadas(janela), QStringList({"D'ÁGUA"}));
        Digita(janela, "\b\b\b\bca");
        EXPECT_EQ(Listadas(janela), QStringList({"CARTÃO"}));
        Digita(janela, "'");
        EXPECT_EQ(Listadas(janela), QStringList({"CARTÃO"})) << "SANT'ANA is registered as SANTANA";
        // Takes back the apostrophe and the "a", so "c" remains and the list must widen again, not
        // just shrink.
        Digita(janela, "\b\b");
        EXPECT_EQ(Listadas(janela), QStringList({"CARTÃO", "CHEQUE"}));
        // Moving to the code box drops the name filter and sorts by code: 10, 20, 30, 50.
        Digita(janela, "\t");
        EXPECT_EQ(Listadas(janela), QStringList({"CHEQUE", "BOLETO", "CARTÃO", "D'ÁGUA"}));
        // The Enter after the lone apostrophe must not close the window, as more keys follow. With
        // 5 in its place code 50 remains and the last Enter takes it.
        Digita(janela, "'\n\b5\n");
    });
    EXPECT_EQ(AjudaF3(Pedido()), "D'ÁGUA");
    EXPECT_EQ(forma->Texto(), "D'ÁGUA");

    // Typed on with the eyes on its paper, the next name would be taken for the mistyped one.
    robo.Janela<TF3AjudaSql>([](TF3AjudaSql& janela) {
            Digita(janela, "chekue\n");
            Tecla(janela, Qt::Key_Escape);
        })
        .Ok("[chekue] não está nesta lista");
    EXPECT_EQ(AjudaF3(Pedido()), "");
}

TEST_F(Pesquisas, ReturnsAColumnThatIsNotShownAndWritesNothingOnEsc) {
    TAjudaF3 pedido = Pedido();
    pedido.Retorno = "forma.recno";
    // With a control given, the choice goes there and the dataset field is left alone, as the last
    // expectation checks.
    pedido.Controle = primeiro;
    robo.Janela<TF3AjudaSql>([](TF3AjudaSql& janela) { Tecla(janela, Qt::Key_Escape); });
    EXPECT_EQ(AjudaF3(pedido), "");
    robo.Janela<TF3AjudaSql>(
        [](TF3AjudaSql& janela) { DuploClique(janela.DbgF3, 2, janela.DbgF3->CampoAtual()->Nome()); });
    EXPECT_EQ(AjudaF3(pedido), "3");
    EXPECT_EQ(primeiro->Texto(), "3");
    EXPECT_FALSE(titulos.EmEdicao());
}

TEST_F(Pesquisas, AReadOnlyFieldTakesAChoiceOnlyInANewRow) {
    titulos["forma"].SomenteLeitura = true;
    const auto escolhe = [](TF3AjudaSql& janela) { Digita(janela, "ch\n"); };
    // The choice itself succeeds; the refusal comes when it is to be written, and the call then
    // returns nothing.
    robo.Janela<TF3AjudaSql>(escolhe).Ok("campo [Forma] está definido pra não permitir");
    EXPECT_EQ(AjudaF3(Pedido()), "");
    // In a row that is still being inserted the same field accepts the choice.
    titulos.Inclui();
    robo.Janela<TF3AjudaSql>(escolhe);
    AjudaF3(Pedido());
    EXPECT_EQ(titulos["forma"].Texto(), "CHEQUE");
}

TEST_F(Pesquisas, EnterAndSigaKeepTheNameThatTheFieldHas) {
    TcDb->Rede.Executa(
        "insert into forma (descricao, codigo) values ('CARTÃO VISA', '60'), ('99', '70'), ('3M', '80')");
    // "99" is a name that looks like a code, CARTÃO also begins CARTÃO VISA, and "CARTÃO V" is no
    // name at all, though a prefix search would find one.
    for (const char* tem : {"CHEQUE", "99", "CARTÃO", "CARTÃO V"}) {
        for (const bool siga : {false, true}) {
            titulos.Edita();
            titulos["forma"] = tem;
            // Saving matters: a stored value counts as a name to be kept whole, unlike the unsaved
            // text at the end of this test.
            titulos.Grava();
            const bool oferecida = QString(tem) != "CARTÃO V";
            robo.Janela<TF3AjudaSql>([&](TF3AjudaSql& janela) {
                siga ? Clica(janela, "Siga") : Digita(janela, "\n");
                // A stored value that is not listed is reported and not completed to CARTÃO VISA,
                // so the window has to be closed by hand.
                if (!oferecida) Tecla(janela, Qt::Key_Escape);
            });
            if (!oferecida) robo.Ok("[CARTÃO V] não está nesta lista");
            AjudaF3(Pedido());
            EXPECT_EQ(titulos["forma"].Texto(), tem) << siga;
        }
    }

    // So does a field that holds a number.
    TAjudaF3 peloCodigo = Pedido();
    // The field is compared with the returned column, so 30 is looked up as a code even though the
    // list opens on names.
    peloCodigo.Retorno = "codigo";
    titulos.Edita();
    titulos["forma"] = "30";
    titulos.Grava();
    robo.Janela<TF3AjudaSql>([](TF3AjudaSql& janela) { Digita(janela, "\n"); });
    EXPECT_EQ(AjudaF3(peloCodigo), "30");

    // A blank field has no name to keep.
    titulos.Edita();
    titulos["forma"] = "";
    titulos.Grava();
    robo.Janela<TF3AjudaSql>([](TF3AjudaSql& janela) { Digita(janela, "\n"); });
    // With nothing to look up, Enter takes the first row, and digits sort before letters.
    EXPECT_EQ(AjudaF3(Pedido()), "3M");

    // What was typed is the beginning of a name.
    titulos.Edita();
    // Left unsaved on purpose: the row is still being edited, so CHE is taken as typed and
    // completed.
    titulos["forma"] = "CHE";
    robo.Janela<TF3AjudaSql>([](TF3AjudaSql& janela) { Digita(janela, "\n"); });
    EXPECT_EQ(AjudaF3(Pedido()), "CHEQUE");
}

TEST_F(Pesquisas, TheEditorTakesARightAndWhatItAddsIsListed) {
    // The editor is reached through a global hook. The rollback puts the old one back at the end
    // of the test, even after the later reassignments.
    const QScopedValueRollback<decltype(Navegacao.AbrirTabelaPorNome)> editor(
        Navegacao.AbrirTabelaPorNome, [](const TAberturaTabela& abertura) {
            EXPECT_EQ(abertura.Tabela, "formapag");
            TcDb->Rede.Executa("insert into forma (descricao, codigo) values ('PIX', '99')");
        });
    // Rights are global too and must be cleared even if an assertion ends the test early.
    const auto desfaz = qScopeGuard([] { Variaveis.ListaDireitos.clear(); });
    TAjudaF3 pedido = Pedido();
    pedido.Condicao = "codigo='99'";
    pedido.TabelaEditor = "formapag";
    pedido.DireitoEditor = "CprVerCSecundario";
    // The window is built but not shown, which is enough to see that the edit button is disabled
    // without the right.
    EXPECT_FALSE(TF3AjudaSql(pedido).findChildren<QPushButton*>()[2]->isEnabled());

    // Stored in lower case while the request uses capitals, so the comparison must not depend on
    // case.
    Variaveis.ListaDireitos << "cprvercsecundario";
    TF3AjudaSql janela(pedido);
    robo.Ok("Não existem Itens");
    Ativa(janela);
    // The message about the empty list comes after activation, so the test waits for the robot
    // before it clicks on.
    ASSERT_TRUE(EsperaAte([&] { return robo.Terminou(); }));
    Clica(janela, "Editar");
    EXPECT_EQ(Listadas(janela), QStringList({"PIX"}));

    pedido.Condicao = {};
    robo.Janela<TF3AjudaSql>([](TF3AjudaSql& outra) {
        Clica(outra, "Editar");
        Digita(outra, "\n");
    });
    EXPECT_EQ(AjudaF3(pedido), "PIX") << "a row added while choosing is the one meant";

    Navegacao.AbrirTabelaPorNome = [](const TAberturaTabela&) {
        TcDb->Rede.Executa("update forma set descricao='VALE' where descricao='CHEQUE'");
    };
    // Once with an empty box and once with "ch", which VALE no longer matches after the renaming
    // and which must not hide it.
    for (const char* busca : {"", "ch"}) {
        // Undoes the renaming of the round before; in the first round no row matches.
        TcDb->Rede.Executa("update forma set descricao='CHEQUE' where descricao='VALE'");
        robo.Janela<TF3AjudaSql>([&](TF3AjudaSql& outra) {
            Digita(outra, busca);
            Foco(outra.DbgF3);
            // Puts the cursor on the row to be edited. f3retorno is the query column with the
            // value that is handed back.
            outra.Query.Localiza("f3retorno", "CHEQUE");
            Clica(outra, "Editar");
            Digita(outra, "\n");
        });
        EXPECT_EQ(AjudaF3(pedido), "VALE") << "and so is one that was renamed";
    }

    // Here the editor makes the current row drop out of the condition, so the reloaded list no
    // longer has it.
    Navegacao.AbrirTabelaPorNome = [](const TAberturaTabela&) {
        TcDb->Rede.Executa("update forma set ativo='N' where descricao='BOLETO'");
    };
    TAjudaF3 comAtivas = pedido;
    comAtivas.Condicao = Pedido().Condicao;
    // With VALE in the field, Enter falls back to VALE. With BOLETO the value itself is gone from
    // the list, so there is a message, Esc closes the window and the field stays.
    for (const char* tem : {"VALE", "BOLETO"}) {
        TcDb->Rede.Executa("update forma set ativo='S' where descricao='BOLETO'");
        titulos.Edita();
        titulos["forma"] = tem;
        titulos.Grava();
        const bool fechada = QString(tem) == "BOLETO";
        robo.Janela<TF3AjudaSql>([&](TF3AjudaSql& outra) {
            Foco(outra.DbgF3);
            outra.Query.Localiza("f3retorno", "BOLETO");
            Clica(outra, "Editar");
            Digita(outra, "\n");
            if (fechada) Tecla(outra, Qt::Key_Escape);
        });
        if (fechada) robo.Ok("[BOLETO] não está nesta lista");
        AjudaF3(comAtivas);
        EXPECT_EQ(titulos["forma"].Texto(), tem) << "one that was closed there gives way to no other";
    }

    // Static, so that the hook can set it without capturing a local.
    static QString aberta;
    Navegacao.AbrirTabelaPorNome = [](const TAberturaTabela& abertura) { aberta = abertura.Posicao; };
    // The 60 rows named AVISO sort before VALE and push it out of the part that is loaded, so
    // finding it takes a lookup of its own.
    for (const int linhas : {0, 60}) {
        for (int i = 0; i < linhas; ++i) TcDb->Rede.Executa("insert into forma (descricao) values ('AVISO')");
        titulos.Edita();
        titulos["forma"] = "VALE";
        titulos.Grava();
        robo.Janela<TF3AjudaSql>([](TF3AjudaSql& outra) {
            Clica(outra, "Editar");
            Foco(outra.DbgF3);
            Digita(outra, "\n");
        });
        EXPECT_EQ(AjudaF3(pedido), "VALE") << "what the field has is looked up, and stays, also beyond the list";
        EXPECT_EQ(aberta, "VALE") << linhas;
    }
    robo.Janela<TF3AjudaSql>([](TF3AjudaSql& outra) {
        Digita(outra, "ca");
        // Accepts the typed text as it is. Without this, "ca" would be searched for as the
        // beginning of a name.
        Clica(outra, "Aceite");
        Clica(outra, "Siga");
    });
    EXPECT_EQ(AjudaF3(pedido), "ca") << "what was typed to be taken as it is stays";
}

TEST_F(Pesquisas, TheDropDownOpensOnTheValueAndLeavesTheRowAloneWhenItIsKept) {
    // Sorted by code the list begins with CHEQUE, 10, and BOLETO, 20, so the current value is at
    // position 1 counted from zero.
    DesceLista({.Ordem = "codigo"});
    EXPECT_EQ(ControleDe<TGrade>(*QApplication::activePopupWidget())->Dataset()->Posicao(), 1);
    SalvaPng(*QApplication::activePopupWidget(), "f3_combo");
    Digita(form, "\n");
    EXPECT_EQ(form.ControleAtivo(), seguinte);
    Foco(forma);
    Digita(form, "ch");
    // Esc belongs to the open list: it closes that and not the form, and discards the typed text
    // without starting an edit.
    Tecla(form, Qt::Key_Escape);
    EXPECT_FALSE(QApplication::activePopupWidget());
    EXPECT_TRUE(form.isVisible());
    EXPECT_FALSE(titulos.EmEdicao());
}

TEST_F(Pesquisas, AClosedDropDownKeepsTheFocusAndSearchesWhatIsTypedNext) {
    DesceLista();
    // The first Esc closes the list but must leave the field usable, so typing opens the search
    // again.
    Tecla(form, Qt::Key_Escape);
    EXPECT_EQ(form.ControleAtivo(), forma);
    Digita(form, "ch\n");
    EXPECT_EQ(titulos["forma"].Texto(), "CHEQUE");
    EXPECT_EQ(form.ControleAtivo(), seguinte);

    // A name that was mistyped changes nothing, and takes no other one from what is typed next.
    Foco(forma);
    robo.Ok("[zzz] não está na lista");
    Digita(form, "zzz\n");
    EXPECT_FALSE(QApplication::activePopupWidget());
    EXPECT_EQ(form.ControleAtivo(), forma);
    // An apostrophe in the typed text is skipped in the comparison, so this still finds CHEQUE.
    Digita(form, "che'que\n");
    EXPECT_EQ(titulos["forma"].Texto(), "CHEQUE");
    EXPECT_EQ(form.ControleAtivo(), seguinte);

    // A command is the form's, which first gets what was typed.
    QString naHora;
    // The expected value alternates between BOLETO and CHEQUE, so a command that ran before the
    // text was taken would see the previous one.
    for (const auto& [comando, digitado, fica] : {std::tuple{Qt::ALT | Qt::Key_C, "bol", "BOLETO"},
                                                  {Qt::CTRL | Qt::Key_S, "ch", "CHEQUE"},
                                                  {Qt::Key_Insert, "bol", "BOLETO"},
                                                  {Qt::Key_F7, "ch", "CHEQUE"}}) {
        // Records the field at the moment the command runs; looking afterwards could not tell
        // which came first.
        form.Atalho(comando, [&] { naHora = titulos["forma"].Texto(); });
        Foco(forma);
        Digita(form, digitado);
        Tecla(form, comando);
        EXPECT_EQ(naHora, fica) << "before what is typed next";
        EXPECT_FALSE(QApplication::activePopupWidget());
    }
}

TEST_F(Pesquisas, TabAndAClickElsewhereTakeWhatWasTypedOrHighlighted) {
    DesceLista();
    QWidget* fechada = QApplication::activePopupWidget();
    // Taken while the list is open, because the X11 clicks below are sent to its native window
    // after it has closed.
    const WId lista = fechada->winId();
    Digita(form, "ch\t");
    EXPECT_EQ(titulos["forma"].Texto(), "CHEQUE");
    EXPECT_EQ(form.ControleAtivo(), seguinte);
    // What was clicked while the name was looked up comes only now.
    TX11 x11;
    x11.Clica(lista, primeiro);
    // A real X11 click travels through the event loop, so the focus has to be waited for.
    EXPECT_TRUE(EsperaAte([&] { return form.ControleAtivo() == primeiro; }));
    x11.Clica(lista, seguinte);
    EXPECT_TRUE(EsperaAte([&] { return form.ControleAtivo() == seguinte; })) << "which the list had covered";

    const auto clicaFora = [] {
        QWidget* lista = QApplication::activePopupWidget();
        ASSERT_TRUE(lista);
        // The point lies above and to the left of the list, which as a popup still receives the
        // press.
        QTest::mouseClick(lista, Qt::LeftButton, {}, {-20, -20});
        EXPECT_FALSE(QApplication::activePopupWidget());
    };
    for (const auto& [digitado, fica] : {std::pair{"bol", "BOLETO"}, {"zzz", "BOLETO"}, {"", "BOLETO"}}) {
        Foco(forma);
        Digita(form, digitado);
        if (QString(digitado) == "zzz") robo.Ok("[zzz] não está na lista");
        clicaFora();
        EXPECT_EQ(titulos["forma"].Texto(), fica) << digitado;
        // Leaves the field so that the next round enters it anew and the list drops down again.
        Foco(primeiro);
    }
    // The click goes on to what lies there, such as Salvar, unless the name was mistyped.
    for (const auto& [digitado, vai] : {std::pair{"zzz", forma}, {"bol", primeiro}}) {
        Ativa(form);
        Foco(forma);
        Digita(form, digitado);
        if (vai == forma) robo.Ok("[zzz] não está na lista");
        QWidget* aberta = QApplication::activePopupWidget();
        QTest::mouseClick(aberta, Qt::LeftButton, {}, aberta->mapFromGlobal(primeiro->mapToGlobal(QPoint(9, 9))));
        EXPECT_TRUE(aberta->windowHandle()->handle()) << "the second press of a double click may still come to it";
        // The click is passed on later, not during the press, so pending events must run before
        // the focus is checked.
        QCoreApplication::processEvents();
        EXPECT_EQ(form.ControleAtivo(), vai) << digitado;
        Foco(primeiro);
    }

    // Moving the highlight is enough: two Downs end on the second name, and the click outside
    // takes it without Enter.
    Foco(forma);
    Tecla(form, Qt::Key_Down);
    Tecla(form, Qt::Key_Down);
    clicaFora();
    EXPECT_EQ(titulos["forma"].Texto(), "CARNÊ");

    Preenche(forma, "\n");
    Foco(primeiro);
    Foco(forma);
    QWidget* area = ControleDe<TGrade>(*QApplication::activePopupWidget())->viewport();
    // Presses near the lower edge, under the rows. That must not count as choosing the highlighted
    // name.
    QTest::mouseClick(area, Qt::LeftButton, {}, {20, area->height() - 5});
    clicaFora();
    EXPECT_EQ(titulos["forma"].Texto(), "") << "nothing was chosen";
}

TEST_F(Pesquisas, AClickInTheDropDownIsForTheNameThatWasOnTheScreen) {
    DesceLista();
    auto* lista = ControleDe<TGrade>(*QApplication::activePopupWidget());
    ASSERT_EQ(lista->Celula(1, "f3texto").Texto, "CARNÊ");
    QCoreApplication::processEvents();
    const QPoint naSegunda = lista->visualRect(lista->model()->index(1, 0)).center();
    // Sent directly and followed at once by the click. By "c" BOLETO drops out and CARNÊ moves up,
    // so the clicked spot would then be CARTÃO; the click must still mean the CARNÊ that was
    // painted there.
    QKeyEvent letra(QEvent::KeyPress, Qt::Key_C, Qt::NoModifier, "c");
    QCoreApplication::sendEvent(ControleDe(*QApplication::activePopupWidget(), "EditF2"), &letra);
    QTest::mouseClick(lista->viewport(), Qt::LeftButton, {}, naSegunda);
    EXPECT_EQ(titulos["forma"].Texto(), "CARNÊ");
}

TEST_F(Pesquisas, TheDropDownWritesTheRowTheSecondColumnOrNothing) {
    DesceLista({.Condicao = "ativo='S' or ativo is null"});
    Digita(form, "c");
    // Typing "c" leaves CARTÃO and CHEQUE; the first Down enters the list and the second reaches
    // CHEQUE.
    Tecla(form, Qt::Key_Down);
    Tecla(form, Qt::Key_Down);
    Digita(form, "\n");
    EXPECT_EQ(titulos["forma"].Texto(), "CHEQUE");
    // Enter on an emptied field clears the value and does not fall back to a row of the list.
    Preenche(forma, "\n");
    EXPECT_TRUE(titulos["forma"].Vazio());

    // The direct call leaves by TAborto once the list is down, so the typing happens after it.
    // With a second column set, PIX is what is searched and 99 what is written.
    EXPECT_THROW(ComboF3({.Coluna = "descricao",
                          .Consulta = "select descricao, codigo from forma union select 'PIX', '99'",
                          .SegundaColuna = "codigo",
                          .Controle = forma}),
                 TAborto);
    Digita(form, "p\n");
    EXPECT_EQ(titulos["forma"].Texto(), "99");
}

TEST_F(Pesquisas, AFreeTextIsCompletedToTheOnlyNameThatItBegins) {
    // "che" begins one name and is completed, by Enter and Tab alike; "ca" begins both CARTÃO and
    // CARNÊ and stays. The backspace removes just the proposed ending, so "che" remains as the
    // user wants it.
    for (const auto& [digitado, fica] : {std::pair{"outra\n", "outra"},
                                         {"che\n", "CHEQUE"},
                                         {"che\t", "CHEQUE"},
                                         {"cheio\n", "cheio"},
                                         {"che\b\n", "che"},
                                         {"ca\n", "ca"}}) {
        primeiro->Limpa();
        EXPECT_THROW(ComboF3({.Tabela = "forma", .Coluna = "descricao", .Controle = primeiro, .SomenteDaLista = false}),
                     TAborto);
        Digita(form, digitado);
        QCoreApplication::processEvents();
        EXPECT_EQ(primeiro->Texto(), fica) << digitado;
    }
}

TEST_F(Pesquisas, ListsHoldEachValueOnce) {
    // The item in lower case has to prevent a second BOLETO from the table, and the selected text
    // must survive the filling.
    TCombo combo({.Itens = {"boleto"}});
    combo.DefineTexto("boleto");
    PreencheCombo(
        &combo,
        {.Tabela = "forma", .Campo = "descricao", .Condicao = "codigo<=20", .LinhaEmBranco = true, .Limpar = false});
    EXPECT_EQ(combo.Itens(), QStringList({"", "boleto", "CHEQUE"}));
    EXPECT_EQ(combo.Texto(), "boleto");
    TListaMarcavel lista;
    // The five rows hold S three times, N once and one null, which gives no item. The last
    // argument ticks what is listed.
    PreencheChecklist(&lista, {.Tabela = "forma", .Campo = "ativo"}, true);
    EXPECT_EQ(lista.Marcados(), QStringList({"N", "S"}));
}

}  // namespace
}  // namespace torvic
