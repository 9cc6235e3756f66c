/*
 * Sends keys, clicks and pastes to a data grid and compares two readings of a field: form.Dados
 * holds the value in the record being edited, while form.Gravado reads what is stored. Each test
 * starts from a fresh form, and the steps inside it build on one another, since the cursor, the
 * open cell and the pending edit carry over. A typed line break acts as Enter, which closes the
 * cell and goes on to the next column. Rows are counted from 0 in the grid and in Posicao, but
 * Gravado counts records from 1.
 */
#include <QClipboard>
#include <QGuiApplication>
#include <QTest>

#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/cadastro.h"
#include "platform/widgets/grade/marca.h"
#include "support/gestos_grade.h"

namespace torvic {
namespace {

/// An "s" in the column of the reconciled titles settles the whole title as soon as the row is left.
TEST(Grade, WhatWasTypedInACellAndTakenBackDoesNotReachTheRow) {
    TCadastro form;
    // Four ways to take the typing back. The last one first pushes the cell's text into the
    // record, so Esc has to undo it there and not merely in the open editor.
    const TAcao gestos[] = {[&] { Tecla(form, Qt::Key_Escape); }, [&] { Tecla(form, Qt::CTRL | Qt::Key_Z); },
                            [&] { form.Dados.Cancela(); },
                            [&] {
                                form.Dados.Descarrega();  // as F3 does, to look it up
                                Tecla(form, Qt::Key_Escape);
                            }};
    for (const TAcao& desfaz : gestos) {
        for (const auto& [coluna, texto] :
             {std::pair{"uf", "s"}, {"uf", "sp"}, {"nome", "rui 12"}, {"limite", "7,5"}}) {
            // Read on every round, before typing, so the comparison doesn't depend on the sample
            // data or on earlier rounds.
            const TValor antes = form.Gravado(coluna);
            PreencheCelula(form.Grade, coluna, texto);
            desfaz();
            // Leaving the row is what stores a pending edit, so a value that survived the undo
            // would show up in Gravado here.
            Tecla(form, Qt::Key_Down);
            EXPECT_EQ(form.Gravado(coluna), antes) << texto;
            // Goes back to the first row, because the next round types there and Gravado reads
            // record 1 by default.
            Tecla(form, Qt::Key_Up);
        }
    }
}

TEST(Grade, EscTakesBackWhatWasChosenInTheListOfACell) {
    TCadastro form;
    // Opens the list and clicks an item by its position on the screen, as a user would. Item 0 is
    // BA and item 2 is SP.
    const auto escolhe = [&](int nome) {
        ClicaCelula(form.Grade, 0, "uf");
        Tecla(form, Qt::Key_F2);
        auto* lista = ControleDe<TCombo>(*form.Grade);
        lista->showPopup();
        const QRect item = lista->view()->visualRect(lista->model()->index(nome, 0));
        QTest::mouseClick(lista->view()->viewport(), Qt::LeftButton, {}, item.center());
    };
    // On the second pass another field has been changed first. Esc must then undo the choice alone
    // and leave the record in edit with its new name.
    for (const bool outroCampo : {false, true}) {
        if (outroCampo) PreencheCelula(form.Grade, "nome", "RUI\n");
        escolhe(2);
        EXPECT_EQ(form.Dados["uf"].Texto(), "SP");
        Tecla(form, Qt::Key_Escape);
        EXPECT_EQ(form.Dados["uf"].Texto(), "BA");
        EXPECT_EQ(form.Dados.EmEdicao(), outroCampo);
    }
    // But not that the user herself has gone back to what is stored.
    PreencheCelula(form.Grade, "uf", "SP\n");
    // Item 0 puts BA back over the SP just entered. Esc must not treat that as a change to undo
    // and bring SP back.
    escolhe(0);
    Tecla(form, Qt::Key_Escape);
    EXPECT_EQ(form.Dados["uf"].Texto(), "BA");
}

TEST(Grade, PostsOnLeavingTheRowAndAfterTheLastColumn) {
    TCadastro form;
    // Fills three cells in a row, starting at nome. The 9.5 has no Enter after it, so its cell is
    // still open when the arrow is pressed and has to be taken in before the row is stored.
    PreencheCelula(form.Grade, "nome", "Alice\nse\n9.5");
    SalvaPng(form, "grade_edicao");
    EXPECT_EQ(form.Gravado("nome").Texto(), "Ana");
    Tecla(form, Qt::Key_Down);
    EXPECT_EQ(form.Dados.Posicao(), 1);
    EXPECT_EQ(form.Gravado("nome").Texto(), "Alice");
    EXPECT_EQ(form.Gravado("uf").Texto(), "SE");
    EXPECT_EQ(form.Gravado("limite").Moeda(), 9.5_rs);

    // Six digits are read as day, month and two-digit year, so 010225 is 1 February 2025. The
    // Enter after the S leaves the last column, and that alone stores record 2.
    PreencheCelula(form.Grade, "desde", "010225\nS\n");
    EXPECT_EQ(form.Gravado("desde", 2).Data(), TData(2025, 2, 1));
    EXPECT_TRUE(form.Grade->NaColuna("recno"));
    // The cursor has landed on recno, which takes no typing: the digit must neither start an edit
    // nor raise a message.
    Digita(form, "9");
    EXPECT_FALSE(form.Dados.EmEdicao());
    EXPECT_EQ(form.Erros, QStringList());
}

TEST(Grade, ARefusalKeepsTheCellOrTheRowAndEscUndoesEachInTurn) {
    TCadastro form;
    // Refuses each attempt to store the row, while the 99 typed below is refused earlier, by its
    // own cell, as it is no date.
    form.Dados.AntesDeGravar += [] { Aborta(); };
    PreencheCelula(form.Grade, "nome", "Alice\n");
    PreencheCelula(form.Grade, "desde", "99\n");
    ClicaCelula(form.Grade, 2, "nome");
    // Enter and the click on another row both try to leave the bad date, and each brings a message
    // while the cell stays where it is.
    EXPECT_EQ(form.Erros.size(), 2);
    EXPECT_TRUE(form.Grade->NaColuna("desde"));
    Tecla(form, Qt::Key_Escape);
    // With the bad cell undone, the click gets as far as storing the row. That refusal keeps the
    // cursor on row 0 with Alice still pending, for the next Esc to undo.
    ClicaCelula(form.Grade, 2, "nome");
    EXPECT_EQ(form.Dados.Posicao(), 0);
    EXPECT_EQ(form.Nome->Texto(), "Alice");
    Tecla(form, Qt::Key_Escape);
    EXPECT_EQ(form.Nome->Texto(), "Ana");
    // Nothing is left to undo, so this Esc closes the form.
    Tecla(form, Qt::Key_Escape);
    EXPECT_FALSE(form.isVisible());
}

TEST(Grade, AnArrowLeavesTheRowFromACellWithAListToo) {
    TCadastro form;
    for (const char* uf : {"sp", "ba", "se"}) {
        // No Enter follows the text, so the arrow meets an open cell that has a list. It must
        // change rows and not walk through the list's items.
        PreencheCelula(form.Grade, "uf", uf);
        Tecla(form, Qt::Key_Down);
    }
    EXPECT_EQ(TextosDaColuna(form.Grade, "uf"), QStringList({"SP", "BA", "SE"}));
    ClicaCelula(form.Grade, 0, "nome");
    Tecla(form, Qt::ALT | Qt::Key_Down);
    EXPECT_EQ(form.Dados.Posicao(), 1) << "there is no list to open, and the Alt + R that follows is for this row";
    PreencheCelula(form.Grade, "nome", "Bia");
    // The cell with Bia is still open, and Ctrl + Down has to leave the row all the same.
    QTest::keyClick(form.windowHandle(), Qt::Key_Down, Qt::ControlModifier);
    EXPECT_EQ(form.Dados.Posicao(), 2) << "and the Ctrl + V for the next one";
}

TEST(Grade, InsertsByKeyboardAndDropsARowLeftBlank) {
    TCadastro form;
    form.Grade->IncluiPeloTeclado = true;
    Foco(form.Grade);
    Tecla(form, Qt::Key_Insert);
    PreencheCelula(form.Grade, "nome", "Duda");
    // Storing Duda on the last row opens another blank row below it, which is why the dataset is
    // inserting again.
    Tecla(form, Qt::Key_Down);
    EXPECT_TRUE(form.Dados.Incluindo());
    // Nothing was typed in the blank row, so going up discards it: four names remain, not five.
    Tecla(form, Qt::Key_Up);
    EXPECT_EQ(TextosDaColuna(form.Grade, "nome"), QStringList({"Ana", "Beto", "Caio", "Duda"}));
    EXPECT_EQ(form.Gravado("nome", 4).Texto(), "Duda");
}

TEST(Grade, APasteWithoutTextLeavesTheCellOrTheFieldAsItIs) {
    TCadastro form;
    QGuiApplication::clipboard()->setText("\n");
    Foco(form.Nome);
    // With the whole text selected, a paste of nothing would erase the name if it were carried
    // out.
    form.Nome->selectAll();
    Tecla(form, Qt::CTRL | Qt::Key_V);
    ClicaCelula(form.Grade, 0, "nome");
    Tecla(form, Qt::CTRL | Qt::Key_V);
    EXPECT_FALSE(form.Dados.EmEdicao());
    QGuiApplication::clipboard()->setText("Rui\n");
    // Here there is text before the line break, so the paste does go in, and the break is not
    // stored with it.
    Tecla(form, Qt::CTRL | Qt::Key_V);
    Tecla(form, Qt::Key_Down);
    EXPECT_EQ(form.Gravado("nome").Texto(), "Rui");
}

TEST(Grade, ALookupThatWritesTheFieldReplacesTheOpenCell) {
    TCadastro form;
    // Writes to the field while the cell's editor still holds "Esc". Saving must keep the field's
    // new value and not put the editor's old text over it.
    AoF3(form.Grade, [&] { *form.Grade->CampoAtual() = "Escolhido"; });
    PreencheCelula(form.Grade, "nome", "Esc");
    Tecla(form, Qt::Key_F3);
    Clica(form, "Salvar");
    EXPECT_EQ(form.Gravado("nome").Texto(), "Escolhido");
}

TEST(Grade, ADoubleClickMeansTheCellThatItsFirstPressChose) {
    TCadastro form;
    QStringList nomes;
    AoDuploClique(form.Grade, [&] { nomes << form.Dados["nome"].Texto(); });
    TGrade* grade = form.Grade;
    QWidget* area = grade->viewport();
    const int altura = grade->height();
    // Leaves room for one row and a half, so row 1 is cut in the middle and the first press on it
    // scrolls the grid. The second press then falls on the same point with other contents under
    // it.
    grade->setFixedHeight(grade->horizontalHeader()->height() + grade->rowHeight(0) * 3 / 2);
    QCoreApplication::processEvents();
    DuploClique(area, {20, grade->rowViewportPosition(1) + 2});
    EXPECT_EQ(nomes, QStringList("Beto")) << "cut by the lower edge, it moves up at the first press";
    grade->setFixedHeight(altura);
    QCoreApplication::processEvents();

    // Two pixels above the lower edge, where no row lies. The list of names has to stay as it was.
    DuploClique(area, area->rect().bottomLeft() + QPoint(20, -2));
    // The first press of this one closed a message that stood over the list.
    QTest::mouseDClick(area, Qt::LeftButton, {}, QPoint(20, 5));
    // And here the first one is refused, so another row stays the selected one.
    form.Dados.AntesDeGravar += [] { Aborta(); };
    // Leaves a pending edit that cannot be stored, so the double click on row 2 cannot get there
    // and must not run the action for row 0 either.
    PreencheCelula(form.Grade, "nome", "Bia\n");
    DuploClique(form.Grade, 2, "nome");
    EXPECT_EQ(nomes, QStringList("Beto"));
}

TEST(Grade, TheWheelPressedByAccidentNeitherLeavesARowNorStoresIt) {
    TCadastro form;
    PreencheCelula(form.Grade, "nome", "Bia\n");
    const QPoint outra(5, form.Grade->rowViewportPosition(2) + 5);
    // Had the middle button moved the cursor, the first check would read another name; had it
    // stored the row, the second would read Bia.
    QTest::mouseClick(form.Grade->viewport(), Qt::MiddleButton, {}, outra);
    EXPECT_EQ(form.Dados["nome"].Texto(), "Bia");
    EXPECT_EQ(form.Gravado("nome").Texto(), "Ana");
}

TEST(Grade, AClickActsOnItsRowThoughTheNextOneHasComeAlready) {
    for (const bool naCaixa : {false, true}) {
        TCadastro form;
        Ativa(form);
        QStringList nomes;
        const auto anota = [&] { nomes << form.Dados["nome"].Texto(); };
        naCaixa ? AoMarcar(form.Grade, anota) : AoDuploClique(form.Grade, anota);
        QWidget* area = form.Grade->viewport();
        for (const int linha : {1, 2}) {
            const QPointF ponto(5, form.Grade->rowViewportPosition(linha) + 5);
            // All four events go in before the event loop runs. An action that read the current
            // row only afterwards would note Caio twice, and one that ran for both events of a
            // pair would note each name twice.
            for (const QEvent::Type tipo : {QEvent::MouseButtonPress, QEvent::MouseButtonDblClick}) {
                QMouseEvent clique(tipo, ponto, area->mapToGlobal(ponto), Qt::LeftButton, Qt::LeftButton, {});
                QCoreApplication::sendEvent(area, &clique);
            }
        }
        QCoreApplication::processEvents();
        EXPECT_EQ(nomes, QStringList({"Beto", "Caio"})) << naCaixa;
    }
}

TEST(Grade, AClickIsForTheRowThatWasOnTheScreen) {
    TCadastro form;
    QWidget* area = form.Grade->viewport();
    // Clicks a place on the screen, counted in row heights from the top, so it can also aim where
    // the list no longer has a row. The time stamp is set back by the given milliseconds, as for a
    // click that waited in the queue.
    const auto clica = [&](int linha, qint64 haQuantoTempo) {
        const QPointF ponto(5, form.Grade->rowViewportPosition(0) + linha * form.Grade->rowHeight(0) + 5);
        QMouseEvent clique(QEvent::MouseButtonPress, ponto, area->mapToGlobal(ponto), Qt::LeftButton, Qt::LeftButton,
                           {});
        clique.setTimestamp(QDeadlineTimer::current().deadline() - haQuantoTempo);
        QCoreApplication::sendEvent(area, &clique);
        return form.Dados["nome"].Texto();
    };
    ASSERT_TRUE(EsperaAte([&] { return clica(0, 0) == "Ana"; }));
    QTest::qWait(600);
    // The list is now Beto and Caio, but the screen still shows Ana, Beto, Caio. The third place
    // therefore means Caio, though the list has only two rows.
    form.Dados.Exclui();
    EXPECT_EQ(clica(2, 0), "Caio") << "not painted yet";
    form.Dados.Primeiro();
    area->repaint();
    EXPECT_EQ(clica(2, 40), "Caio") << "clicked before";
    form.Dados.Primeiro();
    // This click comes after the repaint but too soon for anyone to have reacted to it, so it
    // still counts against the earlier picture.
    EXPECT_EQ(clica(2, 0), "Caio") << "too soon after for whoever saw it move";
    form.Dados.Primeiro();
    form.Dados.Exclui();
    area->repaint();
    EXPECT_EQ(form.Erros, QStringList());
    // 200 ms ago the second place showed Beto, deleted since. The picture between the two
    // deletions had Caio there, so the message shows that the grid looks back past more than one
    // repaint.
    clica(1, 200);
    EXPECT_EQ(form.Erros, QStringList("O registro escolhido saiu da lista. Escolha outro.")) << "two moved since";
    QTest::qWait(400);
    // After the wait the present picture counts: the first place is Caio, where the older ones had
    // Ana or Beto.
    EXPECT_EQ(clica(0, 0), "Caio");
    EXPECT_EQ(form.Erros.size(), 1);
    form.Conexao.Executa("insert into pessoa (nome) values ('Davi'),('Eva')");
    // Opening another selection drops the remembered pictures at once, so no wait is needed before
    // this click.
    form.Dados.Abre(form.Conexao, TSelecao{.Tabela = "pessoa", .Condicao = "recno>3"});
    EXPECT_EQ(clica(1, 0), "Eva") << "another list";
}

TEST(Grade, AClickIsForItsRowAlsoAtTheEndOfAListWhoseFirstRowIsCut) {
    TCadastro form;
    TGrade* grade = form.Grade;
    grade->setFixedHeight(grade->horizontalHeader()->height() + grade->rowHeight(0) * 5 / 2);
    QCoreApplication::processEvents();
    form.Dados.Ultimo();
    grade->viewport()->repaint();
    // The test means something only if the top row is really cut, that is, starts above the
    // visible area.
    ASSERT_LT(grade->rowViewportPosition(grade->rowAt(0)), 0);
    for (const auto& [linha, nome] : {std::pair(1, "Beto"), {2, "Caio"}, {1, "Beto"}}) {
        // Tries the first and nearly the last pixel of a row, where an error of part of a row in
        // the scroll position would pick its neighbour.
        for (const int y : {1, grade->rowHeight(linha) - 2}) {
            QTest::mouseClick(grade->viewport(), Qt::LeftButton, {}, {5, grade->rowViewportPosition(linha) + y});
            EXPECT_EQ(form.Dados["nome"].Texto(), nome) << y;
        }
    }
}

TEST(Grade, SortsByTitleAndPaintsRowsWithoutMovingTheCursor) {
    TCadastro form;
    form.Grade->OrdenaPeloTitulo();
    form.Grade->AoPintar = [](const TRegistro& linha, const TCampo&, TCelula& celula) {
        if (linha["limite"].Moeda() < 0) celula.Cor = Cores::Vermelho;
    };
    ClicaTitulo(form.Grade, "nome");
    // The first click sorts upwards and the second turns the order round, so Caio comes first.
    ClicaTitulo(form.Grade, "nome");
    EXPECT_EQ(TextosDaColuna(form.Grade, "nome"), QStringList({"Caio", "Beto", "Ana"}));
    // Row 0 is now Caio, whose negative limit turns the text red: the painting goes by the row
    // shown and not by the current record, which is still Ana.
    EXPECT_EQ(form.Grade->Celula(0, "nome").Cor, Cores::Vermelho);
    EXPECT_EQ(form.Grade->Celula(0, "recno").Fundo, Cores::SomenteLeitura);
    EXPECT_EQ(form.Nome->Texto(), "Ana");
    SalvaPng(form, "grade");
}

TEST(Grade, AnAmountIsNeverCutNotEvenWhenTypedOrFarDownTheList) {
    TCadastro form;
    // Measures the current cell's text as displayed and waits for its column to be that wide plus
    // 10 pixels, since the widening may come after the event.
    const auto cabe = [&] {
        const QModelIndex celula = form.Grade->model()->index(form.Dados.Posicao(), form.Grade->ColunaAtual());
        const int largura = form.Grade->fontMetrics().horizontalAdvance(celula.data().toString());
        return EsperaAte([&] { return form.Grade->columnWidth(celula.column()) >= largura + 10; });
    };
    PreencheCelula(form.Grade, "limite", "1234567890,12\n");
    form.Grade->SelecionaColuna("limite");
    EXPECT_TRUE(cabe());

    // A hundred rows without a large amount go in between, so widths taken from the first rows
    // alone would be too narrow for the last one.
    form.Conexao.Executa("insert into pessoa (nome) select 'Davi' from seq_1_to_100");
    form.Conexao.Executa("insert into pessoa (nome, limite) values ('Zeca', 987654321012345)");
    form.Dados.Recarrega();
    form.Dados.Ultimo();
    EXPECT_TRUE(cabe());
}

TEST(Grade, TypingOnBringsBackTheCellThatTheWheelTookOutOfSight) {
    TCadastro form;
    form.Conexao.Executa("insert into pessoa (nome) select 'Davi' from seq_1_to_100");
    form.Dados.Recarrega();
    form.Dados.Primeiro();
    form.Grade->SelecionaColuna("nome");
    Foco(form.Grade);
    Digita(form, "Al");
    // Scrolls the open cell out above the visible area, hence the negative bottom edge, without
    // closing it.
    form.Grade->scrollToBottom();
    EXPECT_LT(form.Grade->visualRect(form.Grade->CelulaAtual()).bottom(), 0);
    Digita(form, "ice");
    EXPECT_GE(form.Grade->visualRect(form.Grade->CelulaAtual()).top(), 0);
}

TEST(Grade, ANameGivesUpRoomForTheScrollBarButADocumentIsReadWhole) {
    TConexao conexao(BancoDeTeste());
    conexao.Executa(
        "create table titulo (recno int auto_increment primary key, documento varchar(20), cliente varchar(60)) "
        "charset latin1");
    conexao.Executa("insert into titulo (documento,cliente) select 'DC-1',repeat('ACME ',12) from seq_1_to_80");
    // The one long document is row 81, so the column must widen when the end of the list is
    // reached.
    conexao.Executa("insert into titulo (documento,cliente) values ('AT-00001011/a0-F02','ACME')");
    TDataset titulos;
    titulos.Abre(conexao, TSelecao{.Tabela = "titulo", .Ordem = "recno"});
    TForm form("Títulos");
    auto* grade = new TGrade(titulos, {{"documento"}, {"cliente"}});
    form.Monta({grade});
    Ativa(form);
    titulos.Ultimo();
    const int documento = grade->fontMetrics().horizontalAdvance("AT-00001011/a0-F02") + 10;
    EXPECT_TRUE(EsperaAte([&] { return grade->columnWidth(0) >= documento; }));

    const int nome = grade->columnWidth(1);
    // Leaves the grid 20 pixels short of its natural width. If that is 560 and the grid has 500,
    // the form grows by 40 and the grid ends at 540. The client column has to give up the
    // difference, without a horizontal scroll bar.
    form.resize(form.width() + grade->LarguraNatural() - grade->width() - 20, form.height());
    EXPECT_TRUE(EsperaAte([&] { return grade->columnWidth(1) < nome; }));
    EXPECT_GE(grade->columnWidth(0), documento);
    EXPECT_TRUE(EsperaAte([&] { return !grade->horizontalScrollBar()->isVisible(); }));

    grade->AoPintar = [](const TRegistro&, const TCampo& coluna, TCelula& celula) {
        if (coluna.Nome() == "documento") celula.Figura = Icone("saida");
    };
    grade->viewport()->update();
    // The picture needs room of its own beside the text, at least a square as high as the row.
    EXPECT_TRUE(EsperaAte([&] { return grade->columnWidth(0) >= documento + grade->rowHeight(0); }));
}

TEST(Grade, APictureOnADarkCellIsAsLightAsTheText) {
    TCadastro form;
    form.Grade->AoPintar = [](const TRegistro&, const TCampo&, TCelula& celula) {
        // Assigns the whole cell, so whatever is not named here goes back to its default.
        celula = {.Fundo = Cores::Vinho, .Cor = Cores::Branco, .Figura = Icone("usuario")};
    };
    const QRect celula = form.Grade->visualRect(form.Grade->model()->index(1, 1));
    const QImage pintada = form.Grade->viewport()->grab(celula).toImage();
    int claros = 0;
    for (int x = 0; x < pintada.width(); ++x)
        for (int y = 0; y < pintada.height(); ++y) claros += qGray(pintada.pixel(x, y)) > 200;
    // The wine background is far darker than 200, so pixels above that level come from what is
    // drawn over it.
    EXPECT_GT(claros, 10);
}

}  // namespace
}  // namespace torvic
