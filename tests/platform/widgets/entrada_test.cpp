/*
 * Sends keys and clicks ahead of the program and checks which window and field they end up in. The
 * fixture keeps an accounts window open, whose letters run commands that may open further windows
 * with loops of their own. A TRobo acts inside those loops, as the test is blocked there. Tests
 * queue input with X11, let it through with Entrega and end in Espera, which also empties the
 * field for the next round. A second fixture strikes keys through Qt, with a modifier still
 * reported as down, and the last test works on the queue alone.
 */
#include <QFileDialog>
#include <QLineEdit>
#include <QPushButton>
#include <QTest>

#include "platform/widgets/ajuste.h"
#include "platform/widgets/cadastro.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/form.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "support/robo.h"
#include "support/x11.h"

/// What is typed and clicked while the program is busy, and while windows open and close.
namespace torvic {
namespace {

// A window with two fields and a button. A click on Pagar notes what Valor holds at that moment,
// so Pagos shows whether the click was obeyed before or after the keys around it.
struct TContas : TForm {
    explicit TContas(const QString& titulo = "Contas") : TForm(titulo) {
        Monta({Valor, Outro, Pagar});
        AoClicar(Pagar, [this] { Pagos << Valor->text(); });
    }

    /// A command, by its letter.
    bool Teclou(const TTecla& tecla) override {
        // A letter with a command never reaches the field; for the others false leaves the key to
        // go on as usual. The command may open a window and return only once that is closed.
        const auto comando = Comandos.find(tecla.Texto);
        if (comando == Comandos.end()) return false;
        return comando->second(), true;
    }

    QLineEdit *Valor = new QLineEdit, *Outro = new QLineEdit;
    QPushButton* Pagar = new QPushButton("Pagar");
    QStringList Pagos;
    std::map<QString, std::function<void()>> Comandos;
};

struct Entrada : testing::Test {
    Entrada() {
        Ativa(Contas);
        X11.Descansa();
        Robo.Descansa();
    }

    /// What the accounts have in the end.
    void Espera(const QString& valor) {
        (void)EsperaAte([&] { return Contas.Valor->text() == valor; }, 2000);
        // Characters that come too late, or twice, get time to show up before the text is
        // compared.
        QTest::qWait(30);
        EXPECT_EQ(Contas.Valor->text(), valor);
        Contas.Valor->clear();
        X11.Descansa();
    }

    /// The keys answer what opens.
    TRobo Robo;
    TX11 X11;
    TContas Contas;
};

// "r" opens Baixa, "1500" belongs in it, Enter closes it and "77" belongs to the accounts. The
// command is still inside Executa while the rest waits, so keys handed out too early would land in
// the wrong title.
TEST_F(Entrada, WhatIsTypedAheadIsForTheWindowsThatOpenAndCloseMeanwhile) {
    QStringList baixas;
    Contas.Comandos["r"] = [&] {
        TContas baixa("Baixa");
        baixa.Comandos[""] = [&] { baixa.close(); };
        baixa.Executa();
        baixas << baixa.Valor->text();
        // This runs between the closing of Baixa and the end of the command, when "77" has been
        // struck but may not have been given out yet.
        EXPECT_EQ(Contas.Valor->text(), "") << "the next title's must wait until this one is paid";
    };
    // All of it is struck before the program gets round to the first key, in one go or in one moment.
    for (const int ritmo : {100, 0}) {
        X11.Ritmo = ritmo;
        X11.Digita(Contas, "r1500\r77");
        X11.Entrega();
        Espera("77");
    }
    EXPECT_EQ(baixas, QStringList({"1500", "1500"}));
}

TEST_F(Entrada, ASumIsForTheCalculatorAlsoBeforeThatHasTheKeyboard) {
    TContas calculadora("Calculadora");
    Contas.Comandos["c"] = [&] { calculadora.TrazParaFrente(); };
    // The keys are addressed to the accounts, since the calculator comes to the front only once
    // "c" is obeyed; "12" must follow the keyboard there.
    X11.Digita(Contas, "c12");
    X11.Entrega();
    EXPECT_TRUE(EsperaAte([&] { return calculadora.Valor->text() == "12"; }));
    // What follows its Esc is for the window below.
    calculadora.Comandos[""] = [&] { calculadora.close(); };
    // The literal is split because a hex escape takes in every hex digit that follows: "\x1b34"
    // would be a single character.
    X11.Digita(calculadora,
               "\x1b"
               "34");
    X11.Entrega();
    Espera("34");

    // On another workspace, to which the desktop refuses the keyboard, the sum is lost, and never a title's value.
    calculadora.setWindowFlag(Qt::WindowDoesNotAcceptFocus);
    X11.Digita(Contas, "c56");
    X11.Entrega();
    // Long enough for the program to stop waiting for a window that never gets the keyboard. Only
    // then may a new amount begin, and "7" alone shows that "56" was not kept for later.
    QTest::qWait(3200);
    X11.Descansa();
    X11.Digita(Contas, "7");
    X11.Entrega();
    Espera("7");
}

// In both rounds the digits are addressed to the calculator although the click on Outro came
// first. In the second round the click is also held back until all are struck, so the order of
// striking has to decide, not the window named in the key.
TEST_F(Entrada, WhatIsTypedAfterAClickIsForThatWindowWheneverItGetsTheKeyboard) {
    TContas calculadora("Calculadora");
    for (const bool antes : {false, true}) {
        Ativa(calculadora);
        X11.Digita(calculadora, "3");
        X11.Clica(Contas, Contas.Outro, antes);
        X11.Digita(calculadora, "1500");
        if (antes) {
            Ativa(Contas);
            X11.Solta();
        }
        X11.Entrega();
        EXPECT_TRUE(EsperaAte([&] { return Contas.Outro->text() == "1500"; })) << Contas.Outro->text().toStdString();
        EXPECT_EQ(calculadora.Valor->text(), "3");
        Contas.Outro->clear();
        calculadora.Valor->clear();
        X11.Descansa();
    }
}

TEST_F(Entrada, TheEnterThatAnsweredCountsOnceAndAListTakesItToo) {
    Contas.Comandos["p"] = [] {
        TContas pergunta("Responda-me");
        pergunta.setWindowFlags(Qt::Dialog);
        pergunta.Comandos[""] = [&] { pergunta.close(); };
        pergunta.Executa();
    };
    TRobo robo;
    // The job has to be set before the question opens, because Executa returns only after the job
    // has closed the window.
    robo.Janela("Responda-me", [&](QWidget& pergunta) {
        // The first Enter answers and the second must be spent with it. If it reached the accounts
        // it would move on to the next field, and "5" would be missing from Valor.
        X11.Digita(pergunta, "\r\r5");
        X11.Entrega();
        EsperaAte([&] { return !pergunta.isVisible(); });
    });
    X11.Digita(Contas, "p");
    X11.Entrega();
    Espera("5");

    auto* conta = new TCombo({.Itens = {"BANCO", "CAIXA"}});
    TForm titulo("Título");
    auto* depois = new QLineEdit;
    titulo.Monta({conta, depois});
    Ativa(titulo);
    Foco(conta);
    // "cai" finds CAIXA, and the one Enter both takes it and moves on, so "12" lands in the field
    // after the list.
    X11.Digita(titulo, "cai\r12");
    X11.Entrega();
    EXPECT_TRUE(EsperaAte([&] { return depois->text() == "12"; })) << conta->Texto().toStdString();
    EXPECT_EQ(conta->Texto(), "CAIXA");
}

// "3" is spent during the work, so "12" before it and "4" after it would be a mutilated amount and
// go as well. A pause of 600 begins a new amount, which is why "5" stands alone.
TEST_F(Entrada, WhatLongWorkSpendsTakesTheRestOfTheAmountWithIt) {
    X11.Digita(Contas, "12");
    {
        const TTrabalhoLongo trabalho("Aguardando");
        X11.Digita(Contas, "3");
        X11.Gasta();
    }
    X11.Digita(Contas, "4");
    X11.Descansa(600);
    X11.Digita(Contas, "5");
    X11.Entrega();
    Espera("5");
}

TEST_F(Entrada, AListThatGetsTheKeyboardLateSeeksTheWholeName) {
    TContas lista("Clientes");
    TRobo robo;
    robo.Janela("Clientes", [&](QWidget&) {
        // The keyboard is given back to the window below while the list is open, as when a desktop
        // is slow to hand it over.
        Contas.windowHandle()->requestActivate();
        QTest::qWait(30);
        // Without the keyboard really being there, the keys would go straight to the list and the
        // test would show nothing.
        ASSERT_EQ(QGuiApplication::focusWindow(), Contas.windowHandle());
        X11.Digita(Contas, "bar s");
        X11.Entrega();
        QTest::qWait(100);
        lista.windowHandle()->requestActivate();
        QTest::qWait(30);
        X11.Digita(lista, "ol");
        X11.Entrega();
        QTest::qWait(100);
        // The five characters struck before the list had the keyboard come first and join the two
        // struck after, so the search is for one name.
        EXPECT_EQ(lista.Valor->text(), "bar sol");
        lista.close();
    });
    lista.Executa();
}

TEST_F(Entrada, AQuestionInTheMiddleOfLongWorkIsAnsweredByItsLetter) {
    const TTrabalhoLongo trabalho("Importando");
    TContas pergunta("Responda-me");
    bool respondeu = false;
    pergunta.Comandos["s"] = [&] { respondeu = true, pergunta.close(); };
    TRobo robo;
    // The work is still going on while the question waits, so keys must be let through to it
    // although the rest of the program is busy.
    robo.Janela("Responda-me", [&](QWidget&) {
        QEventLoop dela;  // which may not run yet
        // The timer belongs to the inner loop and fires only once that runs, so the letter is
        // struck one loop deeper than the question's own.
        QTimer::singleShot(0, &dela, [&] {
            X11.Digita(pergunta, "s");
            X11.Entrega();
            EsperaAte([&] { return respondeu; });
            dela.quit();
        });
        dela.exec();
    });
    pergunta.Executa();
    EXPECT_TRUE(respondeu);
}

TEST_F(Entrada, AccentsAndClicksKeepTheirPlaceAmongTheKeys) {
    for (const int ritmo : {100, 0}) {
        X11.Ritmo = ritmo;
        X11.Digita(Contas, "jão Ér");
        // The click is held back from here until Solta. The letters before it are for Valor and
        // the digits after it for Outro, so "200" has to wait.
        X11.Clica(Contas, Contas.Outro, true);
        X11.Digita(Contas, "200");
        X11.Entrega();
        QTest::qWait(50);
        EXPECT_EQ(Contas.Outro->text(), "") << "the window manager still has the click";
        X11.Solta();
        X11.Entrega();
        Espera("jão Ér");
        EXPECT_TRUE(EsperaAte([&] { return Contas.Outro->text() == "200"; })) << Contas.Outro->text().toStdString();
        Contas.Outro->clear();
        // The click has moved the focus to Outro, where the next round's text would otherwise
        // begin.
        Foco(Contas.Valor);
    }
}

TEST_F(Entrada, AClickWaitsForTheCommandThatAskedAndOneThatMeetsNoWindowTakesTheRestWithIt) {
    QStringList excluidos;
    Contas.Comandos["x"] = [&] {
        TContas pergunta("Responda-me");
        pergunta.Comandos["s"] = [&] { pergunta.close(); };
        pergunta.Executa();
        // Noted after the question is answered but before the command ends. An empty entry proves
        // that the click on Pagar, struck right after "s", was not obeyed in the middle of the
        // command.
        excluidos << Contas.Outro->text() + Contas.Pagos.join("");
    };
    X11.Digita(Contas, "xs");
    X11.Clica(Contas, Contas.Pagar);
    X11.Entrega();
    EXPECT_TRUE(EsperaAte([&] { return !Contas.Pagos.empty(); }));
    EXPECT_EQ(excluidos, QStringList("")) << "the one that was chosen before";
    Contas.Pagos.clear();

    // The question blocks the title that was clicked on, and the amount would be for the one before.
    Foco(Contas.Valor);
    X11.Descansa();
    TRobo robo;
    robo.Janela("Responda-me", [&](QWidget& pergunta) {
        // The answer is delayed so that the click and "15" meet the accounts while the question
        // still blocks them.
        QTest::qWait(100);
        X11.Descansa();
        X11.Digita(pergunta, "s");
        X11.Entrega();
        EsperaAte([&] { return !pergunta.isVisible(); });
    });
    X11.Digita(Contas, "x");
    X11.Clica(Contas, Contas.Outro);
    X11.Digita(Contas, "15");
    X11.Entrega();
    QTest::qWait(100);
    X11.Descansa();
    X11.Digita(Contas, "8");
    X11.Entrega();
    // The click on Outro came to nothing, so "15" may not fall into Valor, which still has the
    // focus; "8", struck after a pause, is a new amount.
    Espera("8");
}

TEST_F(Entrada, EachEscLeavesOneWindowAndWhatFollowsIsForTheOneBelow) {
    Contas.Comandos["b"] = [] {
        TContas boletos("Boletos"), previa("Relatório");
        // The pointer is copied because the loop variable is gone by the time a window closes.
        for (TContas* janela : {&boletos, &previa}) janela->Comandos[""] = [=] { janela->close(); };
        boletos.Comandos["p"] = [&] { previa.Executa(); };
        boletos.Executa();
    };
    // A dialog of Qt's own has no Comandos and closes on Esc by itself, so what follows must find
    // its way back from such a window too.
    Contas.Comandos["a"] = [&] {
        QFileDialog arquivo(&Contas, "Gravar Arquivo");
        arquivo.exec();
    };
    for (const char* teclas : {"bp\x1b\x1b"
                               "15",
                               "a\x1b"
                               "15"}) {
        X11.Digita(Contas, teclas);
        X11.Entrega();
        Espera("15");
    }
}

// The click carries the number of a window that is already gone. Repeated on the same spot it is
// taken as meant for the closed one; after a pause and a click elsewhere it counts.
TEST_F(Entrada, AClickOnAWindowThatHasClosedIsForWhatLiesBelowUnlessItIsPressedThereAgain) {
    TContas boletos("Boletos");
    boletos.Pagar->hide();
    WId numero = 0;
    const auto clica = [&](const QWidget* alvo) {
        X11.Clica(numero, alvo);
        X11.Entrega();
        QTest::qWait(50);
        // The total so far, not the clicks of this call, so 0 also covers the click made while
        // Boletos was open.
        return Contas.Pagos.size();
    };
    TRobo robo;
    robo.Janela("Boletos", [&](QWidget&) {
        // Both windows lie exactly over each other, so the place of Pagar below is an empty spot
        // on Boletos, whose own button is hidden.
        boletos.setGeometry(Contas.geometry());
        numero = boletos.winId();
        clica(Contas.Pagar);
        boletos.close();
    });
    boletos.Executa();
    EXPECT_EQ(clica(Contas.Pagar), 0) << "as what was pressed there took its time";
    X11.Descansa();
    clica(Contas.Outro);
    X11.Descansa();
    EXPECT_EQ(clica(Contas.Pagar), 1);
}

TEST_F(Entrada, AWindowClosesOnceWhatWasTypedInItIsObeyedAndWhatFollowsIsForTheOneBelow) {
    // Where the desktop was paused, too, the first digits have gone with the calculator.
    for (const QString antes : {"", "19"}) {
        TContas calculadora("Calculadora");
        Ativa(calculadora);
        X11.Digita(calculadora, antes);
        // With "19" lost in the calculator, "87" would be the tail of an amount, so the accounts
        // must get nothing rather than half of it.
        X11.Fecha(calculadora, antes.isEmpty() ? 0 : 250);
        X11.Digita(calculadora, "87");
        X11.Entrega();
        Espera(antes.isEmpty() ? "87" : "");
    }

    QStringList baixados;
    Contas.Comandos["r"] = [&] { baixados << Contas.Valor->text(); };
    X11.Digita(Contas, "150r");
    // The window may close only after "r" has been obeyed; closing at once would lose the command
    // or the "150" it notes.
    X11.Fecha(Contas);
    EXPECT_TRUE(EsperaAte([&] { return !Contas.isVisible(); }));
    EXPECT_EQ(baixados, QStringList("150"));
}

TEST_F(Entrada, AKeyThatIsHeldDownIsRepeatedFromItsSecondRepetitionOn) {
    // The press itself gives one zero and the first repetition none: 150 and one repetition make
    // 1500, while three give the press and two more, 150000.
    for (const auto& [repeticoes, valor] : {std::pair{0, "1500"}, {1, "1500"}, {3, "150000"}}) {
        X11.Digita(Contas, "150");
        X11.Entrega();
        X11.Segura(Contas, '0', repeticoes);
        Espera(valor);
    }
}

TEST_F(Entrada, TheWheelDoesNotTakeAwayTheTitleThatTheKeysBeforeItAreFor) {
    X11.Digita(Contas, "15");
    // There was no Entrega, so "15" may still be under way and the wheel, which could move to
    // another title, must wait. The same turn gets through once Espera has seen the digits.
    EXPECT_FALSE(X11.Roda(Contas));
    Espera("15");
    EXPECT_TRUE(X11.Roda(Contas));
}

TEST_F(Entrada, AClickEndsWhereItBeganAlsoOnceThePointerHasGoneOn) {
    X11.Clica(Contas, Contas.Pagar, true);
    // The pointer is over Outro when the click is let go, yet the button where it was pressed has
    // to answer.
    X11.Solta(Contas.Outro);
    EXPECT_TRUE(EsperaAte([&] { return !Contas.Pagos.empty(); }));
}

TEST_F(Entrada, EachClickOfABurstIsObeyedThoughX11MakesOneOfThem) {
    // In the second round no later click follows, so the swallowed one has to be made up for
    // without the help of another event.
    for (const bool outroDepois : {true, false}) {
        X11.Ritmo = 0;
        X11.Clica(Contas, Contas.Valor);
        X11.Digita(Contas, "15");
        X11.Clica(Contas, Contas.Outro, true);
        // The click on Outro never arrives, but being struck in the same moment as the one before
        // it, it must still send "8" to Outro and leave "15" in Valor.
        X11.Engole();
        X11.Digita(Contas, "8");
        X11.Ritmo = 300;
        if (outroDepois) X11.Clica(Contas, Contas.Pagar);
        EXPECT_TRUE(EsperaAte([&] { return Contas.Outro->text() == "8"; })) << outroDepois;
        Contas.Outro->clear();
        Espera("15");
    }
    // One entry, from the first round alone, and with the amount that Valor held when Pagar was
    // clicked.
    EXPECT_EQ(Contas.Pagos, QStringList("15"));
}

// Unlike a burst, the strokes are 300 apart, so the missing click is not taken for one merged with
// another. "8" goes with it, and the empty entry shows that it did not fall into Valor.
TEST_F(Entrada, WhatIsTypedAfterAClickThatNeverComesGoesWithItAlsoBeforeTheNextOne) {
    X11.Ritmo = 300;
    X11.Clica(Contas, Contas.Outro, true);
    X11.Engole();
    X11.Digita(Contas, "8");
    X11.Clica(Contas, Contas.Pagar);
    EXPECT_TRUE(EsperaAte([&] { return !Contas.Pagos.empty(); }));
    EXPECT_EQ(Contas.Pagos, QStringList(""));
}

// Alt is down for the click, so its absence means that the window manager kept it for itself. The
// focus has not changed, and "15" belongs where it was.
TEST_F(Entrada, WhatIsTypedAfterTheWindowWasMovedByAltAndTheMouseComesAtOnce) {
    X11.Modificadores = XCB_MOD_MASK_1;
    X11.Clica(Contas, Contas.Outro, true);
    X11.Engole();
    X11.Modificadores = 0;
    X11.Digita(Contas, "15");
    Espera("15");
}

TEST_F(Entrada, AClickIsObeyedThoughTheWindowManagerKeepsItAsAltOfTheCommandBeforeIsStillDown) {
    // It does nothing, but makes the letter a command; otherwise it would be typed into Valor.
    Contas.Comandos["g"] = [] {};
    X11.Modificadores = XCB_MOD_MASK_1;
    X11.Digita(Contas, "g");
    X11.Descansa(300);
    // Alt is down here as well, but a command was struck with it before, so the click is meant for
    // the field and "15" has to follow it to Outro.
    X11.Clica(Contas, Contas.Outro, true);
    X11.Engole();
    X11.Digita(Contas, "15");
    EXPECT_TRUE(EsperaAte([&] { return Contas.Outro->text() == "15"; }));
    Espera("");
}

// "d" overwrites the title that Pagar is about to note. If the key were obeyed while the button is
// still down, Pagos would say "next" instead of "chosen".
TEST_F(Entrada, AKeyWaitsUntilTheMouseOrSpaceLetsGoOfAButton) {
    Contas.Comandos["d"] = [&] { Contas.Valor->setText("next"); };
    constexpr int DoEspaco = 0;
    // The button is held by Space, or by the mouse for 60 or 800, so neither a short nor a long
    // press may let the key overtake it.
    for (const int demora : {DoEspaco, 60, 800}) {
        Contas.Valor->setText("chosen");
        if (demora == DoEspaco) {
            Foco(Contas.Pagar);
            X11.EspacoDigitando(Contas, "d");
        } else {
            EXPECT_TRUE(X11.ClicaDigitando(Contas, Contas.Pagar, "d", demora));
        }
        Espera("next");
        EXPECT_EQ(std::exchange(Contas.Pagos, {}), QStringList("chosen")) << demora;
    }
}

/// Hands that alternate: Ctrl, Alt or Shift is still down from the key before, or is down already for the next one.
struct MaosAlternadas : Entrada {
    MaosAlternadas() {
        const std::initializer_list<QKeyCombination> atalhos = {Qt::Key_Down,          Qt::Key_PageDown, Qt::Key_Insert,
                                                                Qt::Key_End,           Qt::Key_Escape,   Qt::Key_F3,
                                                                Qt::CTRL | Qt::Key_Tab};
        // Only the bare key is noted, without its modifiers, so an entry means that the plain key
        // was obeyed, except for Ctrl+Tab, which is a command itself.
        for (const QKeyCombination atalho : atalhos)
            Contas.Atalho(atalho, [this, atalho] { Obedecidas << atalho.key(); });
        Foco(Contas.Outro);
    }

    // Press and release carry the same modifiers and no release of a modifier is ever sent, so
    // Ctrl, Alt or Shift seems to stay down from one call to the next. Striking the modifier
    // itself is a call of its own.
    void Bate(Qt::Key codigo, Qt::KeyboardModifiers com) {
        QTest::qWait(2);
        for (const bool aperta : {true, false})
            QTest::simulateEvent(Contas.windowHandle(), aperta, codigo, com, {}, false);
    }

    /// Those of the window's commands that were, since they were last asked for.
    QList<Qt::Key> Obedecidas;
};

TEST_F(MaosAlternadas, AKeyAfterACommandOrACapitalIsThatKeyAlone) {
    // Each row strikes a command or a capital and then a key that still reports the same modifier.
    // It has to count as the key alone, even 300 later.
    const struct {
        Qt::Key Antes;
        Qt::KeyboardModifier Com;
        Qt::Key Tecla;
        int Demora = 0;
    } casos[] = {{Qt::Key_G, Qt::AltModifier, Qt::Key_Down},       {Qt::Key_G, Qt::AltModifier, Qt::Key_Down, 300},
                 {Qt::Key_G, Qt::AltModifier, Qt::Key_PageDown},   {Qt::Key_I, Qt::AltModifier, Qt::Key_F3},
                 {Qt::Key_S, Qt::ControlModifier, Qt::Key_Down},   {Qt::Key_S, Qt::ControlModifier, Qt::Key_Down, 300},
                 {Qt::Key_S, Qt::ControlModifier, Qt::Key_Escape}, {Qt::Key_A, Qt::ShiftModifier, Qt::Key_Down}};
    for (const auto& caso : casos) {
        Bate(caso.Antes, caso.Com);
        QTest::qWait(caso.Demora);
        Bate(caso.Tecla, caso.Com);
        EXPECT_EQ(std::exchange(Obedecidas, {}), QList{caso.Tecla}) << char(caso.Antes) << " " << caso.Demora;
    }
    for (const Qt::Key tecla : {Qt::Key_V, Qt::Key_Down, Qt::Key_Insert}) Bate(tecla, Qt::ControlModifier);
    EXPECT_EQ(std::exchange(Obedecidas, {}), (QList{Qt::Key_Down, Qt::Key_Insert}))
        << "a contact with the second client of the name that was pasted";

    // Two keys make it, and its Shift comes up as late.
    Bate(Qt::Key_Shift, Qt::NoModifier);
    X11.Digita(Contas, "É");
    EXPECT_TRUE(EsperaAte([&] { return Contas.Outro->text().endsWith("É"); }));
    QKeyEvent seta(QEvent::KeyPress, Qt::Key_Down, Qt::ShiftModifier);
    // An event built by hand has no time of its own, and the pause since the capital is what tells
    // a leftover Shift from one that is meant.
    seta.setTimestamp(TX11::Agora + 50);
    QCoreApplication::sendEvent(Contas.windowHandle(), &seta);
    EXPECT_EQ(std::exchange(Obedecidas, {}), QList{Qt::Key_Down});

    // After these two letters Ctrl+End is plausible as a combination, so the leftover rule must
    // not turn it into a plain End.
    for (const Qt::Key letra : {Qt::Key_C, Qt::Key_S}) {
        for (const Qt::Key tecla : {letra, Qt::Key_End}) Bate(tecla, Qt::ControlModifier);
        EXPECT_EQ(Obedecidas, QList<Qt::Key>()) << "it goes to the last row";
    }
    Bate(Qt::Key_Tab, Qt::ControlModifier);
    EXPECT_EQ(std::exchange(Obedecidas, {}), QList{Qt::Key_Tab}) << "a command of that window";
    for (const auto& [com, modificador, tecla] : {std::tuple{Qt::Key_Control, Qt::ControlModifier, Qt::Key_Insert},
                                                  {Qt::Key_Alt, Qt::AltModifier, Qt::Key_End},
                                                  {Qt::Key_Shift, Qt::ShiftModifier, Qt::Key_Down}}) {
        // Here the modifier is struck on its own and 60 pass before the key, so it is meant, and
        // its repetition as well.
        Bate(com, Qt::NoModifier);
        QTest::qWait(60);
        for (int vez = 0; vez < 2; ++vez) Bate(tecla, modificador);
        EXPECT_EQ(Obedecidas, QList<Qt::Key>()) << "they are meant together, as when copying, or selecting lines";
    }
}

TEST_F(MaosAlternadas, AKeyJustBeforeACommandOrACapitalIsThatKeyAlone) {
    TCombo lista({.Itens = {"BOLETO"}});
    // The list is on the stack although it has a parent. It dies before Contas and so takes itself
    // off the parent's children, which would otherwise be deleted with it.
    lista.setParent(&Contas);
    lista.show();
    for (QWidget* foco : std::initializer_list<QWidget*>{&lista, Contas.Outro}) {
        Foco(foco);
        Bate(Qt::Key_Alt, Qt::NoModifier);
        Bate(Qt::Key_Down, Qt::AltModifier);
        // The comparison gives 0 or 1, the number of commands expected: none with the list
        // focused, since Alt+Down opens it, and one in the plain field.
        EXPECT_EQ(std::exchange(Obedecidas, {}).size(), foco != &lista) << "it opens a list, or is for the next Alt+R";
    }
    lista.hidePopup();
    // The delay between modifier and key decides. At 0 Backspace takes one character, 1500,769 to
    // 1500,76; at 100 it is Ctrl+Backspace and takes the word, leaving "1500,". Delete and Insert
    // follow the same rule.
    for (const auto& [demora, resto] : {std::pair{0, "1500,76"}, {100, "1500,"}}) {
        Contas.Outro->setText("1500,769");
        Bate(Qt::Key_Control, Qt::NoModifier);
        QTest::qWait(demora);
        Bate(Qt::Key_Backspace, Qt::ControlModifier);
        EXPECT_EQ(Contas.Outro->text(), resto) << "a digit too many, before Ctrl+S, or the whole word";
        Contas.Outro->setText("12 34");
        Contas.Outro->home(false);
        Bate(Qt::Key_Control, Qt::NoModifier);
        QTest::qWait(demora);
        Bate(Qt::Key_Delete, Qt::ControlModifier);
        EXPECT_EQ(Contas.Outro->text(), demora == 0 ? "2 34" : "34");
        Bate(Qt::Key_Shift, Qt::NoModifier);
        QTest::qWait(demora);
        Bate(Qt::Key_Insert, Qt::ShiftModifier);
        EXPECT_EQ(std::exchange(Obedecidas, {}).size(), demora == 0) << "a contact whose name is a capital, or a paste";
    }
    Bate(Qt::Key_Shift, Qt::NoModifier);
    Bate(Qt::Key_Return, Qt::ShiftModifier);
    EXPECT_EQ(Contas.focusWidget(), Contas.Pagar) << "the next name is a capital";
}

TEST_F(MaosAlternadas, TheNextNameGoesToTheNextField) {
    for (const auto& [letra, com] : {std::pair{Qt::Key_A, Qt::ShiftModifier}, {Qt::Key_V, Qt::ControlModifier}}) {
        Foco(Contas.Outro);
        Bate(letra, com);
        Bate(Qt::Key_Return, com);
        EXPECT_EQ(Contas.focusWidget(), Contas.Pagar);
    }
    // With the Shift left over from the capital, Backtab counts as Tab and goes on to Pagar.
    // Struck anew, Shift is meant and the focus goes back to Valor.
    for (const bool deNovo : {false, true}) {
        Foco(Contas.Outro);
        Bate(Qt::Key_A, Qt::ShiftModifier);
        if (deNovo) Bate(Qt::Key_Shift, Qt::NoModifier);
        Bate(Qt::Key_Backtab, Qt::ShiftModifier);
        // The cast gives both branches a common type, as a line edit and a button have none.
        EXPECT_EQ(Contas.focusWidget(), deNovo ? static_cast<QWidget*>(Contas.Valor) : Contas.Pagar);
    }
}

TEST_F(MaosAlternadas, ACommandIsObeyedThoughTheCtrlAltOrShiftBeforeItIsStillDown) {
    QStringList obedecidos;
    for (const QKeyCombination comando : {Qt::ALT | Qt::Key_F, Qt::CTRL | Qt::Key_S, Qt::CTRL | Qt::Key_C})
        Contas.Atalho(comando, [&, comando] { obedecidos << QKeySequence(comando).toString(); });
    // Two modifiers are reported with the letter, and the one struck last makes the command: Ctrl,
    // then Alt, then F is Alt+F.
    const struct {
        QList<Qt::Key> Modificadores;
        Qt::KeyboardModifiers Juntos;
        Qt::Key Letra;
        const char* Comando;
    } casos[] = {{{Qt::Key_Control, Qt::Key_Alt}, Qt::ControlModifier | Qt::AltModifier, Qt::Key_F, "Alt+F"},
                 {{Qt::Key_Shift, Qt::Key_Meta}, Qt::ShiftModifier | Qt::AltModifier, Qt::Key_F, "Alt+F"},
                 {{Qt::Key_Shift, Qt::Key_Control}, Qt::ShiftModifier | Qt::ControlModifier, Qt::Key_S, "Ctrl+S"},
                 {{Qt::Key_Alt, Qt::Key_Control}, Qt::ControlModifier | Qt::AltModifier, Qt::Key_C, "Ctrl+C"}};
    for (const auto& caso : casos) {
        for (const Qt::Key modificador : caso.Modificadores) Bate(modificador, Qt::NoModifier);
        Bate(caso.Letra, caso.Juntos);
        EXPECT_EQ(std::exchange(obedecidos, {}), QStringList(caso.Comando));
    }
}

TEST_F(MaosAlternadas, AnAmountIsTypedWhole) {
    Foco(Contas.Valor);
    Contas.Valor->setText("1234,");
    QTest::qWait(400);
    // Ctrl+Minus is no part of the amount, so three of them must leave "1234," as it is.
    for (int vez = 0; vez < 3; ++vez) Bate(Qt::Key_Minus, Qt::ControlModifier);  // as a browser zooms
    QTest::qWait(400);
    QTest::keyClick(Contas.windowHandle(), '5');
    Bate(Qt::Key_Control, Qt::NoModifier);
    // Ctrl was struck just before the digit, for the Ctrl+S that follows, so 6 still belongs to
    // the amount and makes 1234,56.
    Bate(Qt::Key_6, Qt::ControlModifier);
    Bate(Qt::Key_S, Qt::ControlModifier);
    Foco(Contas.Outro);
    QTest::qWait(400);
    // Ctrl is left over from that Ctrl+S, in another field and 400 later, and the digit is typed
    // all the same.
    Bate(Qt::Key_7, Qt::ControlModifier);
    EXPECT_EQ(Contas.Outro->text(), "7");
    QTest::qWait(400);
    Bate(Qt::Key_Control, Qt::NoModifier);
    Bate(Qt::Key_8, Qt::ControlModifier);
    EXPECT_EQ(Contas.Outro->text(), "78") << "a digit put in after the arrows, just before Ctrl+S";
    QTest::qWait(400);
    Bate(Qt::Key_Control, Qt::NoModifier);
    QTest::qWait(60);
    // Ctrl+End is meant as such, after which the same Ctrl must not swallow the 9.
    for (const Qt::Key tecla : {Qt::Key_End, Qt::Key_9}) Bate(tecla, Qt::ControlModifier);
    EXPECT_EQ(Contas.Outro->text(), "789") << "the last title's amount, after Ctrl+End";
    Contas.Outro->setText("1234,56");
    for (const Qt::Key tecla : {Qt::Key_A, Qt::Key_Backspace}) Bate(tecla, Qt::ControlModifier);
    EXPECT_EQ(Contas.Outro->text(), "") << "the next amount is typed there";
    Espera("1234,56");
}

TEST_F(Entrada, TheKeypadTypesDigitsThoughTheShiftOfTheCapitalBeforeIsStillDown) {
    const QString dois(QChar(88));  // by its number on the keyboard
    // Mod2 is by custom Num Lock. Together with Shift it usually turns the keypad's digits into
    // arrows, which may not happen with a Shift left over from the capital.
    X11.Modificadores = XCB_MOD_MASK_SHIFT | XCB_MOD_MASK_2;
    X11.Digita(Contas, "D" + dois);
    X11.Entrega();
    Espera("D" + dois);
}

TEST_F(Entrada, TheLastLetterOfATextIsNoCommandThoughTheAltOfTheNextOneIsDown) {
    const QString esse(QChar(39)), alt(QChar(64));  // by their numbers on the keyboard
    QString comandos;
    Contas.Atalho(Qt::ALT | Qt::Key_R, [&] { comandos += "r"; });
    Contas.Atalho(Qt::ALT | Qt::Key_S, [&] { comandos += "s"; });
    // At 40 the letter after Alt is still the last of the text if another follows under the same
    // Alt: "pagar" and "s". With nothing after it, with Alt struck anew, or at 100, it is a
    // command and the text stays "paga".
    const struct {
        int Ritmo;
        QString ComAlt, Texto, Comandos;
    } casos[] = {{40, "r" + esse, "pagar", "s"},
                 {40, "r" + alt + esse, "paga", "rs"},  // Alt was struck anew
                 {40, "r", "paga", "r"},
                 {100, "r" + esse, "paga", "rs"}};
    for (const auto& caso : casos) {
        X11.Ritmo = caso.Ritmo;
        X11.Digita(Contas, "paga" + alt);
        X11.Modificadores = XCB_MOD_MASK_1;
        X11.Digita(Contas, caso.ComAlt);
        X11.Modificadores = 0;
        (void)EsperaAte([&] { return comandos == caso.Comandos; });
        EXPECT_EQ(std::exchange(comandos, {}), caso.Comandos);
        Espera(caso.Texto);
    }
}

TEST_F(Entrada, TheFirstLetterOfATextIsNoCommandThoughTheAltOfTheOneBeforeIsNotQuiteUp) {
    const QString de(QChar(40)), esse(QChar(39));  // by their numbers on the keyboard
    QString comandos;
    Contas.Atalho(Qt::ALT | Qt::Key_D, [&] { comandos += "d"; });
    Contas.Atalho(Qt::ALT | Qt::Key_S, [&] { comandos += "s"; });
    // How soon Alt comes up after the second letter decides. After 30 it is text, after 60 a
    // second command; with Shift down 90 still counts as text. After an Enter instead of a
    // command, the letter is the command.
    const struct {
        QString Antes;
        int Shift, Demora;
        QString Texto, Comandos;
    } casos[] = {{de, 0, 30, "s", "d"},
                 {de, 0, 60, "", "ds"},
                 {de, XCB_MOD_MASK_SHIFT, 90, "s", "d"},
                 {"\r", 0, 30, "", "s"}};  // Alt was struck too soon
    for (const auto& caso : casos) {
        X11.Ritmo = 100;
        X11.Modificadores = XCB_MOD_MASK_1;
        X11.Digita(Contas, caso.Antes);
        X11.Modificadores |= caso.Shift;
        X11.Digita(Contas, esse);
        X11.Ritmo = caso.Demora;
        X11.SoltaAlt(Contas);
        (void)EsperaAte([&] { return comandos == "ds"; }, 300);
        EXPECT_EQ(std::exchange(comandos, {}), caso.Comandos);
        Espera(caso.Texto);
    }
    // The command between has an Alt of its own.
    Contas.Valor->setFocus();
    Contas.Atalho(Qt::ALT | Qt::Key_R, [&] { comandos += "r"; });
    X11.Ritmo = 40;
    X11.Modificadores = XCB_MOD_MASK_1;
    X11.Digita(Contas, "r");
    X11.SoltaAlt(Contas);
    // Alt is struck again between "r" and "d", so "d" is a command in its own right and only the
    // last letter, with Alt let go right after, is text.
    X11.Digita(Contas, QString(QChar(64)));
    X11.Modificadores = XCB_MOD_MASK_1;
    X11.Digita(Contas, de + esse);
    X11.SoltaAlt(Contas);
    Espera("s");
    EXPECT_EQ(comandos, "rd");
}

TEST_F(Entrada, TwoCommandsWithOneAltAreBothObeyedWhereATextWouldGoOverAStoredRow) {
    TCadastro lista;
    QString comandos;
    lista.Atalho(Qt::ALT | Qt::Key_D, [&] { comandos += "d"; });
    lista.Atalho(Qt::ALT | Qt::Key_S, [&] { comandos += "s"; });
    lista.Grade->setFocus();
    // The timing is that of a letter meant as text. On a stored row it would overwrite what is
    // there, so both are commands; once a new row has been begun, the second letter may be typed.
    for (const char* esperados : {"ds", "d"}) {
        X11.Ritmo = 100;
        X11.Modificadores = XCB_MOD_MASK_1;
        X11.Digita(lista, QString(QChar(40)) + QChar(39));  // D and S, by their numbers on the keyboard
        X11.Ritmo = 30;
        X11.SoltaAlt(lista);
        (void)EsperaAte([&] { return comandos == "ds"; }, 300);
        EXPECT_EQ(std::exchange(comandos, {}), esperados);
        X11.Descansa();
        lista.Dados.Inclui();  // the row that a command has begun is to be typed
    }
}

TEST_F(Entrada, WhatFollowsAKeyThatTheDesktopTookForTheAltBeforeItIsNotTypedOverTheLastTitle) {
    X11.Modificadores = XCB_MOD_MASK_1;
    X11.Digita(Contas, "r");
    // The keyboard goes and returns by a grab, the way it does when the desktop takes a key
    // combination for itself.
    X11.DaTeclado(false, XCB_NOTIFY_MODE_GRAB);
    X11.DaTeclado(true, XCB_NOTIFY_MODE_UNGRAB);
    X11.SoltaAlt(Contas);
    X11.Digita(Contas, "15");
    QTest::qWait(300);
    // "15" was meant for whatever the desktop's key was to bring, so it is dropped. After the
    // pause "30" is typed as usual.
    Espera("");
    X11.Digita(Contas, "30");
    Espera("30");
}

TEST_F(Entrada, AnAmountKeepsItsFirstDigitThoughTheShiftOfShiftTabIsStillDown) {
    const QString tab(QChar(23)), oito(QChar(17));  // by their numbers on the keyboard
    X11.Modificadores = XCB_MOD_MASK_SHIFT;
    X11.Digita(Contas, tab + oito + oito);
    X11.Entrega();
    // Only the first stroke after the tab is freed from the leftover Shift; the second, struck
    // with the same modifiers, gives the asterisk.
    Espera("8*");
}

/// While the window manager stands still.
TEST_F(Entrada, AClickThatIsHeldBackGetsTheWholeAmountOrNothing) {
    // After 1000 the click is still awaited, and both halves make 1530. After 3500 "15" has been
    // given up, so "30" would be half an amount and has to go too.
    for (const auto& [espera, digitado] : {std::pair{1000, "1530"}, {3500, ""}}) {
        X11.Clica(Contas, Contas.Outro, true);
        X11.Digita(Contas, "15");
        QTest::qWait(espera);
        X11.Solta();
        X11.Digita(Contas, "30");
        QTest::qWait(100);
        EXPECT_EQ(Contas.Outro->text(), digitado);
        Contas.Outro->clear();
        // Valor had the focus throughout, so it would show digits that were let go without the
        // click.
        Espera("");
        Foco(Contas.Valor);
    }
}

TEST_F(Entrada, AClickOnAWindowThatIsSeenToBeBlockedDropsNothing) {
    TContas baixa("Baixa");
    TRobo robo;
    robo.Janela("Baixa", [&](QWidget&) {
        X11.AcertaRelogio();
        QTest::qWait(400);
        X11.Descansa(400);
        X11.Clica(Contas, Contas.Pagar);
        // The digits are addressed to the window that is open, not to the one clicked on, so the
        // useless click must not take them with it.
        X11.Digita(baixa, "15");
        X11.Entrega();
        EXPECT_TRUE(EsperaAte([&] { return baixa.Valor->text() == "15"; }));
        // This click is held back and never let go, so the digits after it arrive only once the
        // program stops waiting, hence the longer limit below.
        X11.Clica(Contas, Contas.Pagar, true);
        X11.Digita(baixa, "30");
        X11.Entrega();
        EXPECT_TRUE(EsperaAte([&] { return baixa.Valor->text() == "1530"; }, 4000))
            << "some desktops keep such a click";
        baixa.close();
    });
    baixa.Executa();
    EXPECT_EQ(Contas.Pagos, QStringList());

    baixa.Valor->clear();
    AoClicar(Contas.Pagar, [&] { baixa.Executa(); });
    robo.Janela("Baixa", [&](QWidget&) {
        EXPECT_TRUE(EsperaAte([&] { return baixa.Valor->text() == "1500"; })) << "after a double click";
        baixa.close();
    });
    X11.AcertaRelogio();
    // The first click opens Baixa and the second meets the accounts already blocked by it, so
    // "1500" must survive that second click.
    for (int vez = 0; vez < 2; ++vez) X11.Clica(Contas, Contas.Pagar);
    X11.Digita(Contas, "1500");
    X11.Entrega();
    EXPECT_TRUE(EsperaAte([&] { return robo.Terminou() && !baixa.isVisible(); }));
}

/// As on a desktop that gives the keyboard to no window, the program would go deaf.
TEST(FilaDoX11, WhatWasSentOnceDoesNotWaitForTheSameRoundsAgain) {
    // The key has to wait in rounds 0 to 2 and gets through from round 3 on.
    TFilaDoX11 fila([](auto&, int rodadas) { return rodadas < 3 ? TFilaDoX11::Espera : TFilaDoX11::Chegou; });
    bool chegou = false;
    // Envia is shared by all queues, so the former value is put back when the test ends, even if
    // it fails.
    const QScopedValueRollback envia(TFilaDoX11::Envia, {[&](TFilaDoX11::TAperto aperto) {
                                         // X11 sets this bit on events that a program has sent, by
                                         // which the queue can tell a key on its second pass.
                                         aperto.response_type |= 0x80;
                                         Depois(&fila, [&, aperto]() mutable { chegou = fila.Entrega(aperto); });
                                     }});
    TFilaDoX11::TAperto tecla{.response_type = XCB_KEY_PRESS, .time = 1000};
    // False means that the key is kept for now. It comes back through Envia, and if its rounds
    // were then counted from 0 again it would be put off each time and never arrive.
    EXPECT_FALSE(fila.Entrega(tecla));
    EXPECT_TRUE(EsperaAte([&] { return chegou; }, 1000));
}

}  // namespace
}  // namespace torvic
