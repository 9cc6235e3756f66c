/*
 * Drives the bound controls of a sample form with simulated keys, clicks and input-method events,
 * then compares what they show with what the dataset holds and what was stored. Many tests build
 * their own TCadastro, whose first row (Ana, 1.234,50, 15/03/2024) is the starting point of the
 * expected values. Input passes from a control into the row being edited, and from there to the
 * table on a save. The later tests use memos, a text view and a picture file without that row.
 */
#include <QDrag>
#include <QInputMethodEvent>
#include <QRandomGenerator>
#include <QTemporaryDir>
#include <QTest>
#include <QTextEdit>
#include <QTimer>

#include "platform/widgets/cadastro.h"
#include "platform/widgets/controles/escolha_imagem.h"
#include "support/gestos_grade.h"

namespace torvic {
namespace {

TEST(Controles, FollowTheRowWithoutEditingIt) {
    TCadastro form;
    SalvaPng(form, "controles");
    EXPECT_EQ(form.Nome->Texto(), "Ana");
    EXPECT_EQ(form.Limite->Texto(), "1.234,50");
    EXPECT_EQ(form.Desde->Data(), TData(2024, 3, 15));
    EXPECT_TRUE(form.Ativo->Marcado());
    // Enter only carries the focus from control to control; passing through must not put the row
    // into editing.
    Digita(form, "\n\n\n\n\n");
    EXPECT_FALSE(form.Dados.EmEdicao());

    form.Dados.Proximo();
    EXPECT_EQ(form.Uf->Texto(), "XX");
    EXPECT_TRUE(form.Limite->Vazio() && form.Desde->Vazio() && !form.Ativo->Marcado());
    form.Dados.Fecha();
    EXPECT_TRUE(form.Nome->Vazio() && form.Nome->isReadOnly());
}

TEST(Controles, StoreWhatWasTypedEvenInTheControlThatStillHasTheFocus) {
    TCadastro form;
    Preenche(form.Nome, "josé 漢da silva neto\n");
    // Each newline moves on to the next control. The x is dropped from the amount, 1/2/25 is read
    // day first, and the last space unticks Ativo, hence the N.
    Digita(form, "se\n10x.56\n1/2/25\n ");
    Preenche(form.Obs, "um\ndois");
    Clica(form, "Salvar");
    // The name stops at 12 characters, and the dropped 漢 takes up none of them. The memo's line
    // break is stored as \r\n.
    EXPECT_EQ(form.Conexao.Valor("select concat_ws('|',nome,uf,limite,desde,ativo,obs) from pessoa").Texto(),
              "JOSÉ DA SILV|SE|10.56|2025-02-01|N|um\r\ndois");
}

TEST(Controles, ARefusedTextKeepsTheFocusUntilEscTakesItBack) {
    TCadastro form;
    Preenche(form.Desde, "31022024\t");
    Clica(form, "Salvar");
    // Two equal messages: one for the Tab that tried to leave, one for the click on Salvar.
    EXPECT_EQ(form.Erros, QStringList(2, "[31/02/2024] não é uma data válida para [Desde]."));
    EXPECT_EQ(form.ControleAtivo(), form.Desde);
    EXPECT_EQ(form.Gravado("desde").Data(), TData(2024, 3, 15));
    Tecla(form, Qt::Key_Escape);
    EXPECT_EQ(form.Desde->Texto(), "15/03/2024");
    // Esc is used up by the control that had something to take back, so it does not close the form
    // as well.
    EXPECT_TRUE(form.isVisible());
}

TEST(Controles, CtrlZTakesBackAllThatWasTypedAndNothingStoredBefore) {
    TCadastro form;
    // The first round goes back to the loaded Ana and then saves JOSE, so the second round must
    // stop at JOSE.
    for (const char* antes : {"Ana", "JOSE"}) {
        Preenche(form.Nome, "rui 12");
        Tecla(form, Qt::CTRL | Qt::Key_Z);
        EXPECT_EQ(form.Nome->Texto(), antes);
        Preenche(form.Nome, "JOSE");
        Clica(form, "Salvar");
    }
    Preenche(form.Nome, "RUI 12");
    Clica(form, "Salvar");
    Tecla(form, Qt::CTRL | Qt::Key_Z);
    EXPECT_EQ(form.Nome->Texto(), "RUI 12");
    Preenche(form.Obs, "um");
    Clica(form, "Salvar");
    // Added behind a stored text, so the undo may take away these letters but not the "um" before
    // them.
    Digita(form, " dois");
    Tecla(form, Qt::CTRL | Qt::Key_Z);
    EXPECT_EQ(form.Obs->Texto(), "um");
}

TEST(Controles, WhatWasTakenBackIsTypedOver) {
    TCadastro form;
    TForm outro("Endereço");
    auto* lista = new TCombo(form.Dados, "nome", {.Itens = {"Ana", "Beto"}, .Editavel = true});
    outro.Monta({lista});
    for (const QKeyCombination volta : {QKeyCombination(Qt::Key_Escape), Qt::CTRL | Qt::Key_Z}) {
        Preenche(lista, "rui");
        Tecla(outro, volta);
        // The restored name must be replaced whole; typing at a cursor behind it would give
        // "Anacaio".
        Digita(outro, "caio\n");
        EXPECT_EQ(form.Dados["nome"].Texto(), "caio");
        form.Dados.Cancela();
    }
}

TEST(Controles, ARefusedEditLeavesThemAsTheyWere) {
    TCadastro form;
    // Aborting in this handler refuses the edit, whether it comes from a text, a check box or a
    // grid cell.
    form.Dados.AntesDeEditar += [] { Aborta(); };
    Preenche(form.Nome, "x");
    Clica(form.Ativo);
    PreencheCelula(form.Grade, "nome", "x");
    EXPECT_EQ(form.Nome->Texto(), "Ana");
    EXPECT_TRUE(form.Ativo->Marcado());
    EXPECT_FALSE(form.Dados.EmEdicao());
}

TEST(Controles, APictureIsScaledDownUntilItsColumnHoldsIt) {
    TCadastro form;
    QImage ruido(900, 600, QImage::Format_RGB32);
    // Noise hardly compresses, so the picture stays large. A row of 32-bit pixels has no padding,
    // so 900 * 600 values fill the buffer exactly, and the fixed seed repeats them on each run.
    QRandomGenerator(1).fillRange(reinterpret_cast<quint32*>(ruido.bits()), 900 * 600);
    form.Foto->DefineImagem(ruido);
    // No save is called here: leaving the row is what stores the picture.
    form.Dados.Proximo();
    EXPECT_TRUE(form.Foto->Vazio());
    EXPECT_FALSE(QImage::fromData(form.Gravado("foto").Bytes()).isNull());
    form.Dados.Primeiro();
    form.Foto->Limpa();
    form.Dados.Grava();
    EXPECT_TRUE(form.Gravado("foto").Nulo());
}

TEST(Controles, APictureOfFewColoursIsScaledWithoutSpeckles) {
    QImage logo(900, 600, QImage::Format_Indexed8);
    logo.setColorTable({qRgb(254, 254, 254), qRgb(247, 249, 251), qRgb(0, 0, 0)});
    // Fills with entry 0 of the colour table, the grey 254, and not with black. The other two
    // entries are in no pixel, so they may not turn up after scaling.
    logo.fill(0);
    const QTemporaryDir pasta;
    logo.save(pasta.filePath("logo.png"));
    const QImage menor = LeImagem(pasta.filePath("logo.png")).scaledToWidth(760, Qt::SmoothTransformation);
    int claro = 255;
    for (int y = 0; y < menor.height(); ++y) {
        for (int x = 0; x < menor.width(); ++x) claro = std::min(claro, qRed(menor.pixel(x, y)));
    }
    // Rounding may cost one step, from 254 to 253; a pixel that fell to the entry with red 247, or
    // to black, fails.
    EXPECT_GE(claro, 253);
}

TEST(Controles, AMemoComposesAnAccentThatFollowsItsLetter) {
    TMemo memo;
    Ativa(memo);
    // The first accent joins the e; the second finds nothing left to join and is dropped.
    Digita(memo, "xe\u0301\u0301");
    EXPECT_EQ(memo.Texto(), "xé");
}

TEST(Controles, TheMouseSelectsInATextAndCarriesNothingOff) {
    TMemo memo;
    QTextEdit aviso;
    for (QAbstractScrollArea* texto : std::initializer_list<QAbstractScrollArea*>{&memo, &aviso}) {
        texto->setProperty("plainText", "Pago em dinheiro");
        Ativa(*texto);
        // With all selected, a press lands on selected text, where Qt would begin a drag instead
        // of a new selection.
        QMetaObject::invokeMethod(texto, "selectAll");
        // A drag would wait in its own event loop; the timer ends it, so that the test fails
        // instead of hanging.
        QTimer::singleShot(500, texto, [] { QDrag::cancel(); });
        QWidget* area = texto->viewport();
        QTest::mousePress(area, Qt::LeftButton, {}, {30, 10});
        QTest::mouseMove(area, {60, 10});
        QTest::mouseRelease(area, Qt::LeftButton, {}, {60, 10});
        const QTextCursor cursor = texto == &memo ? memo.textCursor() : aviso.textCursor();
        EXPECT_GT(cursor.selectionStart(), 0);
        EXPECT_GT(cursor.selectionEnd(), cursor.selectionStart());
        // The text has 16 letters, so the old selection from 0 to 16 fails both bounds.
        EXPECT_LT(cursor.selectionEnd(), 16);
    }
}

TEST(Controles, AMemoGoesOnWhereItWasWhenItsEndIsTrimmed) {
    TForm form("Setor");
    auto* memo = new TMemo;
    form.Monta({memo});
    Ativa(form);
    Digita(form, "Vende\n");
    // Only the end of the text went away, so the cursor stays behind "Vende"; a different text, as
    // below, puts it at the start.
    memo->DefineTexto("Vende");
    Digita(form, " e cobra");
    EXPECT_EQ(memo->Texto(), "Vende e cobra");
    memo->DefineTexto("Outro");
    Digita(form, "x");
    EXPECT_EQ(memo->Texto(), "xOutro");
}

TEST(Controles, AMemoTreatsComposedLettersLikeTypedOnes) {
    TMemo memo({.Maiusculas = true});
    for (const char* letra : {"ã", "ẽ"}) {
        QInputMethodEvent composta;
        // Committed text does not come as key presses, so upper case and the dropping of letters
        // must work on this way too. The ẽ is dropped.
        composta.setCommitString(letra);
        QCoreApplication::sendEvent(&memo, &composta);
    }
    EXPECT_EQ(memo.Texto(), "Ã");
}

}  // namespace
}  // namespace torvic
