/*
 * Simulates user input while long work is running and checks what gets through. The work calls
 * Respira or Avanca, which let events in, and a cancel comes out of those calls as a TAborto.
 * Progress goes either to the controls of an existing form or, when the work is given a title, to
 * a window of its own. The tests therefore queue a gesture first and only then start the work that
 * will meet it.
 */
#include "platform/widgets/progresso/trabalho_longo.h"

#include <QApplication>
#include <QLineEdit>
#include <QPushButton>
#include <QTest>
#include <QTimer>
#include <QWindow>

#include "platform/sql/transacao.h"
#include "platform/widgets/form.h"
#include "platform/widgets/progresso/gauge.h"
#include "support/robo.h"
#include "support/servidor.h"

namespace torvic {
namespace {

/// Runs `acao` when events are next let through, as the user's input would come.
void NaProximaPintura(TAcao acao) {
    // Has to be queued even within the same thread: a direct call would make the gesture at once,
    // before the work it is meant to interrupt.
    QMetaObject::invokeMethod(qApp, std::move(acao), Qt::QueuedConnection);
}

void Trabalha(int milissegundos) {
    // Stands for work that reports often, about once a millisecond. A cancel ends it early by an
    // exception, so the time given is only an upper limit.
    for (const QDeadlineTimer fim(milissegundos); !fim.hasExpired(); QTest::qSleep(1)) TTrabalhoLongo::Respira();
}

void ClicaComOMouse(QWidget* controle) {
    QWidget* janela = controle->window();
    // Goes to the window and not to the control, so the click takes the same way through Qt as a
    // real one and can be held back on it.
    QTest::mouseClick(janela->windowHandle(), Qt::LeftButton, {}, controle->mapTo(janela, controle->rect().center()));
}

class TrabalhoLongo : public testing::Test {
protected:
    TrabalhoLongo() {
        form.Monta({nome, outro, mostrador.Texto, mostrador.Gauge, mostrador.Cancelar});
        Ativa(form);
    }

    void TeclaEsc() { QTest::keyClick(form.windowHandle(), Qt::Key_Escape); }

    // Counts the actions that got through; the button and the timers below all add to it.
    int intrusos = 0;
    TForm form{"Importação"};
    QLineEdit* nome = new QLineEdit;
    QPushButton* outro = Botao("&Outro", "siga", [this] { ++intrusos; });
    const TMostrador mostrador{new TGauge, Legenda(), Botao("Cancelar", "cancelar", {})};
};

TEST_F(TrabalhoLongo, ShowsProgressAndLetsNothingElseHappen) {
    TTrabalhoLongo trabalho(mostrador);
    NaProximaPintura([&] {
        QTest::keyClick(form.windowHandle(), 'a');
        QTest::keyClick(form.windowHandle(), Qt::Key_O, Qt::AltModifier);
        ClicaComOMouse(outro);
        // After the gestures, since Qt's simulation of them runs the timers itself.
        QTimer::singleShot(1, &form, [&] { ++intrusos; });
        Depois(&form, [&] { ++intrusos; });
    });
    trabalho.Etapa("Lendo");
    // Three of twelve thousand million is 25%, and neither number fits in 32 bits.
    trabalho.Avanca(3'000'000'000, 12'000'000'000);
    Trabalha(200);
    EXPECT_EQ(mostrador.Texto->text() + mostrador.Gauge->text().left(3), "Lendo25%");
    EXPECT_EQ(intrusos, 0);
    EXPECT_EQ(nome->text(), "");
    EXPECT_EQ(form.focusWidget(), nome);
}

TEST_F(TrabalhoLongo, AWindowBroughtForwardMeanwhileDoesNotHideTheProgress) {
    TForm principal("Principal");
    Ativa(principal);
    Ativa(form);
    const TTrabalhoLongo trabalho(mostrador);
    // The other form takes the front while the work runs, and the work has to bring its own form
    // back.
    NaProximaPintura([&] { principal.activateWindow(); });
    Trabalha(200);
    EXPECT_EQ(QApplication::activeWindow(), &form);
}

TEST_F(TrabalhoLongo, ACancelReachesInnerWorkButWaitsForAWholeStretch) {
    for (const TAcao& gesto : {TAcao([&] { TeclaEsc(); }), TAcao([&] { ClicaComOMouse(mostrador.Cancelar); })}) {
        const TTrabalhoLongo trabalho(mostrador);
        TTrabalhoLongo interno("Enviando");
        {
            // The gesture arrives inside this block and is kept, not lost: nothing is thrown here,
            // and the next Avanca after the block throws.
            const TTrabalhoLongo::TSemCancelar inteiro;
            NaProximaPintura(gesto);
            EXPECT_NO_THROW(Trabalha(100));
        }
        EXPECT_THROW(interno.Avanca(1, 2), TAborto);
        // The Esc was used up by the cancel, so it must not have closed the form as well.
        EXPECT_TRUE(form.isVisible());
    }
    EXPECT_FALSE(TTrabalhoLongo::EmCurso());
}

TEST_F(TrabalhoLongo, ItsOwnWindowOpensOnlyAfterAWhileAndCancelsOverAModalForm) {
    TRobo robo;
    robo.Janela("Modal", [](QWidget&) {
        TTrabalhoLongo trabalho("Arquivando títulos");
        trabalho.Avanca(2, 5);
        // Only the fixture's form and the modal one are open, since the work has just begun. Its
        // window shows up during the 400 ms that follow.
        EXPECT_EQ(FormsAbertos().size(), 2u);
        Trabalha(400);
        const auto forms = FormsAbertos();
        const auto janela = std::ranges::find(forms, "Arquivando títulos", &QWidget::windowTitle);
        ASSERT_NE(janela, forms.end());
        SalvaPng(**janela, "trabalho_longo");
        NaProximaPintura([&] { ClicaComOMouse(BotaoDe(**janela, "Cancelar")); });
        EXPECT_THROW(Trabalha(5000), TAborto);
    });
    TForm("Modal").Executa();
    EXPECT_EQ(FormsAbertos().size(), 1u);
}

TEST_F(TrabalhoLongo, AnEscFromBeforeItsWindowOpenedCancelsNothing) {
    int perdidos = 0;
    const TTrabalhoLongo trabalho("Aguardando", TTrabalhoLongo::Cancelavel, [&] { ++perdidos; });
    NaProximaPintura([&] { TeclaEsc(); });
    // The first Esc comes at the start of this stretch, when there is no window yet to cancel
    // from. By the end the window is open, and the next Esc does cancel.
    EXPECT_NO_THROW(Trabalha(2200));
    NaProximaPintura([&] { TeclaEsc(); });
    EXPECT_THROW(Trabalha(5000), TAborto);
    EXPECT_EQ(perdidos, 1);
}

TEST_F(TrabalhoLongo, WhatMustBeWholeOffersNoCancel) {
    const TTrabalhoLongo trabalho("Estruturando tabelas", TTrabalhoLongo::Inteiro);
    Trabalha(400);
    const auto forms = FormsAbertos();
    const auto janela = std::ranges::find(forms, "Estruturando tabelas", &QWidget::windowTitle);
    ASSERT_NE(janela, forms.end());
    SalvaPng(**janela, "trabalho_inteiro");
    // There is no button at all, and the Esc sent below has no effect either.
    EXPECT_TRUE((*janela)->findChildren<QPushButton*>().isEmpty());
    NaProximaPintura([&] { QTest::keyClick((*janela)->windowHandle(), Qt::Key_Escape); });
    EXPECT_NO_THROW(Trabalha(100));
}

TEST_F(TrabalhoLongo, ASlowStatementIsInterruptedOnlyWhereItCanBeUndone) {
    TConexao conexao(BancoDeTeste());
    // The test needs an engine with transactions, as the interrupted insert has to be rolled back.
    conexao.Executa("create table t (n int) engine=InnoDB");
    conexao.Executa("insert into t values (1), (2)");
    const auto soma = [&] { return conexao.Valor("select sum(n) from t").Inteiro(); };
    const auto emTransacao = [&] {
        TTransacao transacao(conexao);
        conexao.Executa("insert into t values (10)");
        // Would take 20 seconds a row. The abort leaves the function before Confirma, so the
        // inserted 10 must vanish too.
        conexao.Executa("update t set n=n+1+sleep(20)");
        transacao.Confirma();
    };

    const TTrabalhoLongo trabalho(mostrador);
    qint64 vistaAoPintar = 0;
    NaProximaPintura([&] { vistaAoPintar = soma(); });
    // sleep returns 0 when it runs to its end, so the sum stays 7, while the wait gives the queued
    // question time to run.
    EXPECT_EQ(conexao.Valor("select 7 + sleep(0.3)").Inteiro(), 7);
    EXPECT_EQ(vistaAoPintar, 3) << "a question asked during the wait takes its turn";

    NaProximaPintura([&] { TeclaEsc(); });
    EXPECT_THROW(emTransacao(), TAborto);
    EXPECT_EQ(conexao.Executa("update t set n=n+1+sleep(0.1)"), 2);
    const TTrabalhoLongo::TSemCancelar inteiro;
    // The rows 1 and 2 became 2 and 3, which makes 5. Had the insert of 10 survived, there would
    // be three rows and a sum of 16.
    EXPECT_EQ(soma(), 5);
}

}  // namespace
}  // namespace torvic
