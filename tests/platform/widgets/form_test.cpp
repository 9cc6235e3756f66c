/*
 * Sends clicks, keys and window changes to forms and checks which handlers ran, where the focus
 * lies and which window has the keyboard. Executa blocks until its window closes, so what has to
 * happen inside it is handed beforehand to a TRobo, by window title, or to Depois. Where the time
 * between two presses decides, the events are built by hand with their own timestamps. Handlers
 * leave their trace in counters or in TFicha's Feito, whose order is compared as well.
 */
#include "platform/widgets/form.h"

#include <QCheckBox>
#include <QFileDialog>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPushButton>
#include <QSignalSpy>
#include <QTest>
#include <QWindow>

#include "base/erro.h"
#include "platform/sql/conexao.h"
#include "platform/widgets/ajuste.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/grade.h"
#include "platform/widgets/painel.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "support/robo.h"
#include "support/x11.h"

namespace torvic {
namespace {

// The form that many tests share: a bar, a group, two tab pages and a floating panel. The members
// below are initialised before the constructor's body runs, so Monta and the panel find their
// fields ready.
struct TFicha : TForm {
    TFicha() : TForm("Ficha") {
        // Has nothing to do when clicked; it serves the tests that hide it or make it grey.
        Barra()->Adiciona("Incluir", "incluir", {});
        Salvar = Barra()->Adiciona("&Salvar", "gravar", [this] { Feito << "salvar"; });
        Barra()->Separa();
        Barra()->Adiciona("&Filtro", "filtro", [this] { Filtro->Mostra(); });
        Barra()->ADireita();
        Barra()->Adiciona("Saída", "saida", [this] { close(); });
        Monta({Grupo("Dados", {Linha({{"Nome", Nome, 3}, {"Apelido", Apelido}})}),
               Abas({{"Endereço", Linha({{"Cidade", Cidade}, new QCheckBox("Ativo")})}, {"Outros", Obs}})});
        Filtro->Monta({{"Procurar", Procura}});
        // Shares Alt+S with Salvar on the bar, so Feito tells whether the panel or the form below
        // it got the key.
        Filtro->Rodape()->Adiciona("&Siga", "siga", [this] { Feito << "siga"; });
        Status()->DefineEstado("Inclusão");
        DefineTamanho(640, 400);
    }

    // Made in another order than they are laid out: on the form Nome comes first, then Apelido,
    // then Cidade. A focus that followed creation would be noticed.
    QLineEdit *Cidade = new QLineEdit, *Apelido = new QLineEdit, *Nome = new QLineEdit;
    QLineEdit *Obs = new QLineEdit, *Procura = new QLineEdit;
    TPainelFlutuante* Filtro = new TPainelFlutuante(this, "Filtrar");
    QToolButton* Salvar;
    QStringList Feito;
};

TEST(Form, EnterFollowsTheLayoutAndSkipsWhatIsHidden) {
    TFicha ficha;
    ficha.Apelido->hide();
    // The line break is Enter in Nome. With Apelido hidden, the next field is Cidade, on the first
    // tab page, and the second word lands there.
    Digita(ficha, "Ana\nIlhéus");
    EXPECT_EQ(ficha.Nome->text(), "Ana");
    EXPECT_EQ(ficha.Cidade->text(), "Ilhéus");
    EXPECT_FALSE(RotuloDe(ficha.Apelido)->isVisible());
    // The ground marks the field with the focus, and Nome has to get its white back on losing it.
    EXPECT_EQ(ficha.Cidade->palette().base().color(), Cores::Foco);
    EXPECT_EQ(ficha.Nome->palette().base().color(), Cores::Branco);

    // Obs lies on the second page, which is not the one in front.
    Foco(ficha.Obs);
    EXPECT_TRUE(ficha.Obs->isVisible()) << "its page is turned to";
}

TEST(Form, ADoubleClickDoesNotGoOnInAnotherWindowOrPanel) {
    // Counts the raw events and does not call QPushButton's own handlers, so a press and a double
    // click can be told apart.
    struct TBotao : QPushButton {
        void mousePressEvent(QMouseEvent*) override { ++Apertos; }
        void mouseDoubleClickEvent(QMouseEvent*) override { ++Vezes; }
        int Apertos = 0;
        int Vezes = 0;
    };
    auto* botao = new TBotao;
    TForm abaixo("Título"), lista("Contas");
    abaixo.Monta({botao});
    Ativa(abaixo);
    lista.show();
    // Goes through the window's handle, as real mouse events do, so that whatever watches the
    // window sees them. The point is always the button's place in abaixo, even when another form
    // gets the event, as for a hand that has not moved.
    const auto toca = [&](const TForm& form, QEvent::Type tipo, quint64 momento = 0) {
        const QPointF ponto = botao->mapTo(&abaixo, botao->rect().center());
        QMouseEvent toque(tipo, ponto, abaixo.windowHandle()->mapToGlobal(ponto), Qt::LeftButton, Qt::LeftButton, {});
        toque.setTimestamp(momento);
        QCoreApplication::sendEvent(form.windowHandle(), &toque);
        // Without a release Qt would go on giving mouse events to the widget that was pressed.
        QMouseEvent solta(QEvent::MouseButtonRelease, ponto, toque.globalPosition(), Qt::LeftButton, {}, {});
        QCoreApplication::sendEvent(form.windowHandle(), &solta);
    };
    // A slow one is two presses for Qt.
    toca(lista, QEvent::MouseButtonPress, 1000);
    // Comes 500 ms after the press in lista and is swallowed; the next, 1000 ms after this one,
    // counts.
    toca(abaixo, QEvent::MouseButtonPress, 1500);
    EXPECT_EQ(botao->Apertos, 0);
    toca(abaixo, QEvent::MouseButtonPress, 2500);
    EXPECT_EQ(botao->Apertos, 1);
    TForm mensagem("Atenção");
    // Queued beforehand, because Executa does not return until the message is closed. The press in
    // the message at 4000 then makes the one at 4500 below it a leftover.
    Depois(&mensagem, [&] {
        toca(mensagem, QEvent::MouseButtonPress, 4000);
        mensagem.close();
    });
    mensagem.Executa();
    toca(abaixo, QEvent::MouseButtonPress, 4500);
    EXPECT_EQ(botao->Apertos, 1);
    // After a key it is meant, as the next question's Sim is.
    QTest::keyClick(abaixo.windowHandle(), Qt::Key_Down);
    // Just 100 ms after the swallowed press, yet it counts because of the key between them.
    toca(abaixo, QEvent::MouseButtonPress, 4600);
    EXPECT_EQ(botao->Apertos, 2);

    // From here the type of the event is tested and not the time. A double click that began in
    // lista must not reach the button, while one with both halves in abaixo must.
    toca(lista, QEvent::MouseButtonPress);
    lista.close();
    toca(abaixo, QEvent::MouseButtonDblClick);
    EXPECT_EQ(botao->Vezes, 0);
    toca(abaixo, QEvent::MouseButtonPress);
    toca(abaixo, QEvent::MouseButtonDblClick);
    EXPECT_EQ(botao->Vezes, 1);

    auto* painel = new TPainelFlutuante(&abaixo, "Clonar");
    painel->Monta({new QLabel("Quantidade")});
    // Two ways for a second click to arrive after the panel has gone: as a press 500 ms after the
    // first, or as a double click after 100 ms.
    for (const auto& [segundo, momento] :
         {std::pair{QEvent::MouseButtonPress, 6500}, {QEvent::MouseButtonDblClick, 6100}}) {
        painel->Mostra();
        // Stretched over the whole form, so the button's point lies under the panel and the first
        // press goes there.
        painel->setGeometry(abaixo.rect());
        toca(abaixo, QEvent::MouseButtonPress, 6000);
        painel->Esconde();
        toca(abaixo, segundo, momento);
    }
    // The presses at 2500 and 4600 and the one without a time make three; neither round with the
    // panel has added any.
    EXPECT_EQ(botao->Apertos, 3);
    EXPECT_EQ(botao->Vezes, 1);
}

TEST(Form, TwoClicksWithAKeyBetweenThemAreNoDoubleClick) {
    TForm contas("Contas");
    int baixados = 0;
    QPushButton* realizado = Botao("Realizado", {}, [&] { ++baixados; });
    contas.Monta({realizado});
    Ativa(contas);
    const QPointF ponto = realizado->mapTo(&contas, realizado->rect().center());
    // Qt takes the second for a double one. The other hand goes down the list meanwhile.
    for (const bool comSeta : {true, false}) {
        // Both rounds send the same events, a press and then a double click, and differ in the
        // arrow key alone.
        baixados = 0;
        for (const auto tipo : {QEvent::MouseButtonPress, QEvent::MouseButtonDblClick}) {
            for (const auto um : {tipo, QEvent::MouseButtonRelease}) {
                QMouseEvent clique(um, ponto, contas.mapToGlobal(ponto), Qt::LeftButton, Qt::LeftButton, {});
                QCoreApplication::sendEvent(contas.windowHandle(), &clique);
            }
            if (comSeta) QTest::keyClick(contas.windowHandle(), Qt::Key_Down);
        }
        // Lets anything still queued run before the clicks are counted.
        QCoreApplication::processEvents();
        // A plain double click runs the command once; with a key in between, both clicks were
        // meant.
        EXPECT_EQ(baixados, comSeta ? 2 : 1);
    }
}

TEST(Form, AHeldKeyEndsWithTheWindowThatItWasPressedIn) {
    // The last argument marks the event as an automatic repeat, which is what a held key sends
    // after its first press.
    const auto aperta = [](QWidget& janela, Qt::Key tecla, bool segurada) {
        Ativa(janela);
        QKeyEvent evento(QEvent::KeyPress, tecla, Qt::NoModifier, QString(), segurada);
        QCoreApplication::sendEvent(janela.focusWidget(), &evento);
    };
    TFicha abaixo, acima;
    Ativa(abaixo);
    aperta(acima, Qt::Key_Escape, false);
    EXPECT_FALSE(acima.isVisible());
    // These repeats belong to a press that abaixo never got, so Esc must not close it and Enter
    // must not leave Nome.
    for (const Qt::Key tecla : {Qt::Key_Escape, Qt::Key_Return}) aperta(abaixo, tecla, true);
    EXPECT_TRUE(abaixo.isVisible());
    EXPECT_EQ(abaixo.focusWidget(), abaixo.Nome);

    // Now the first press is its own: it moves from Nome to Apelido, and the repeat goes on to
    // Cidade.
    for (const bool segurada : {false, true}) aperta(abaixo, Qt::Key_Return, segurada);
    EXPECT_EQ(abaixo.focusWidget(), abaixo.Cidade);
}

struct TPergunta : TForm {
    TPergunta() : TForm("Responda-me") {
        setWindowFlags(Qt::Dialog);
        Monta({new QPushButton("Sim")});
    }
    // Whatever the key, it answers the question. close() returns true when the window has closed,
    // which also reports the key as used.
    bool Teclou(const TTecla&) override { return close(); }
};

TEST(Form, AClosedWindowLeavesTheKeyboardToTheOneThatHadItBefore) {
    TForm contas("Contas"), calculadora("Calculadora"), atividades("Atividades"), guia("Guia");
    TRobo robo;
    robo.Janela("Contas", [&](QWidget&) {
        for (TForm* aberta : {&calculadora, &atividades, &guia}) {
            aberta->TrazParaFrente();
            Ativa(*aberta);
        }
        // The pause gives the desktop time to hand over the keyboard before the active window is
        // read.
        const auto fecha = [](TForm& janela) {
            janela.close();
            QTest::qWait(50);
            return QApplication::activeWindow();
        };
        EXPECT_EQ(fecha(guia), &atividades);
        // Makes calculadora the latest in use although it was opened first. The order of use
        // decides, so atividades follows it, and contas after that.
        Ativa(calculadora);
        EXPECT_EQ(fecha(calculadora), &atividades);
        EXPECT_EQ(fecha(atividades), &contas);
        contas.close();
    });
    contas.Executa();
}

TEST(Form, AMessageThatAWindowOpensOnceItHasClosedIsAnsweredByAClick) {
    auto* ok = new QPushButton("OK");
    TForm escolha("Máquina"), mensagem("Reinicie");
    mensagem.Monta({ok});
    bool respondida = false;
    AoClicar(ok, [&] { respondida = true; });
    TRobo robo;
    robo.Janela("Máquina", [&](QWidget&) {
        // The window is closed while this handler still runs, and the message opens its own loop
        // inside it. Were the message still blocked by the closed window, the click would be lost
        // and Executa would not return.
        escolha.FechaPronta();
        mensagem.Executa();
    });
    robo.Janela("Reinicie", [&](QWidget& janela) {
        // Sent to the window and not to the button, so that Qt's check for a modal window applies.
        QTest::mouseClick(janela.windowHandle(), Qt::LeftButton, {}, ok->mapTo(&janela, ok->rect().center()));
    });
    escolha.Executa();
    EXPECT_TRUE(respondida);
}

/// The accounts, where somebody types on after the letter that answered a question.
struct RestoDaResposta : testing::Test {
    struct TContas : TForm {
        TContas() : TForm("Contas") {}
        bool Teclou(const TTecla& tecla) override {
            // Steps in for a letter typed on the list; false leaves other keys to their usual way.
            if (tecla.Controle != Lista || !tecla.Escreve()) return false;
            Foco(Busca);
            // Replaces the old search. The focus has moved by now, so the letters that follow are
            // typed into the box directly.
            Busca->setText(tecla.Texto);
            return true;
        }
        TGrade* Lista = nullptr;
        TEdit* const Busca = new TEdit;
    };

    RestoDaResposta() {
        Titulos.Acrescenta("documento");
        Titulos.AbreEmMemoria();
        // Two grids on one dataset: this one can be typed into, while the other is read-only and
        // passes its letters to the search box.
        Grade = new TGrade(Titulos);
        Contas.Lista = new TGrade(Titulos);
        Contas.Lista->SomenteLeitura = true;
        Contas.Monta({Grade, Vendedor, Busca, Contas.Lista});
        Titulos.Inclui();
        Titulos["documento"] = "T13";
        Titulos.Grava();
    }

    /// What the title's document has then.
    QString Responde(const QString& texto, quint64 intervalo, Qt::KeyboardModifier com = Qt::NoModifier) {
        TPergunta pergunta;
        quint64 momento = 1000;
        for (const QChar letra : texto) {
            // Holds for the first letter alone, as the next line raises momento; intervalo must
            // therefore not be 0.
            TForm& form = momento == 1000 ? static_cast<TForm&>(pergunta) : Contas;
            Ativa(form);
            const quint64 apertou = std::exchange(momento, momento + intervalo);
            // Typed through TX11 and not as a ready event, with a wait so that it arrives before
            // the next letter is sent.
            if (letra == u'ã') {
                TX11::Agora = static_cast<quint32>(apertou) - 200;
                TX11 x11;
                x11.Digita(form, letra);
                QTest::qWait(50);
                continue;
            }
            const bool til = letra == u'~';  // on a button it comes by itself
            // A dead tilde and a control character such as \r carry no text, as opposed to the
            // printable letters.
            QKeyEvent tecla(QEvent::KeyPress, til ? Qt::Key_Dead_Tilde : letra.toUpper().unicode(),
                            &form == &pergunta ? com : Qt::NoModifier,
                            letra.isPrint() && !til ? QString(letra) : QString());
            tecla.setTimestamp(apertou);
            QCoreApplication::sendEvent(form.focusWidget(), &tecla);
        }
        EXPECT_FALSE(pergunta.isVisible());
        Titulos.Descarrega();
        return Titulos["documento"].Texto();
    }

    // Declared before the form, so it is destroyed after the grids that show it.
    TDataset Titulos;
    TContas Contas;
    // Reads Contas.Busca, so it has to stay below Contas: members are initialised in the order of
    // declaration.
    TEdit* const Busca = Contas.Busca;
    TCombo* const Vendedor = new TCombo({.Itens = {"ANA", "NELSON"}});
    TGrade* Grade = nullptr;
};

TEST_F(RestoDaResposta, IsTypedOverNoRecord) {
    for (const char* resposta : {"ss", "sim", "não", "nao"}) EXPECT_EQ(Responde(resposta, 500), "T13") << resposta;
    // The 7 belongs to no answer, so it is typed into the record. After Enter the s is no rest of
    // a word, as no letter had answered.
    for (const auto& [teclas, digitado] : {std::pair("s7", "7"), {"\rs", "s"}}) {
        EXPECT_EQ(Responde(teclas, 200), digitado) << "no answer, or not of its word";
        Titulos.Cancela();
    }
    // At 1500 ms the second s is a new text, where at 500 ms it was still dropped.
    EXPECT_EQ(Responde("ss", 1500), "s");
    Titulos.Cancela();

    Foco(Vendedor);
    // The second n would choose NELSON if it came through.
    Responde("nn", 500);
    EXPECT_EQ(Vendedor->Texto(), "");
    // The n answers. The a could still belong to "nao", but the next n breaks that word, and so
    // "ana" arrives whole.
    Responde("nana", 200);
    EXPECT_EQ(Vendedor->Texto(), "ANA");
}

/// In a search box it would seek another client, for the next command, and in a new title it would be the bank's lot.
TEST_F(RestoDaResposta, IsNoNameUnlessOneFollowsAtOnce) {
    // On the left what is typed, the answering letter included, and on the right what must remain.
    // In "silha" the s answers, the i could go on to "sim", and the l shows that it does not, so
    // "ilha" is left. In "simob" the o goes beyond the word and gives "imob". The tilde of "nn~ao"
    // has no text, hence "nao".
    const std::pair<const char*, const char*> casos[] = {
        {"sim", ""},         {"não", ""},           {"ss", ""},       {"ss\r", ""},
        {"ssilva", "silva"}, {"silha", "ilha"},     {"nana", "ana"},  {"nântonio", "ântonio"},
        {"s7", "7"},         {"ssimone", "simone"}, {"sss", ""},      {"sss t", "ss t"},
        {"n~ao", ""},        {"nn~ao", "nao"},      {"simob", "imob"}};
    for (const auto& [teclas, digitado] : casos) {
        // The same letters by two ways: straight into the search box, and from the list through
        // Teclou.
        for (QWidget* foco : std::initializer_list<QWidget*>{Busca, Contas.Lista}) {
            Foco(foco);
            Busca->clear();
            Responde(teclas, 200);
            EXPECT_EQ(Busca->Texto(), digitado) << teclas;
        }

        Foco(Grade);
        // The third place is a new, empty record, where a dropped letter leaves the field empty
        // and Cancela removes the record again.
        Titulos.Inclui();
        EXPECT_EQ(Responde(teclas, 200), digitado) << teclas << " in a new record";
        Titulos.Cancela();
    }
    Foco(Busca);
    Busca->clear();
    // Slower than the cases above: at 400 ms "sim" is a finished answer and "ana" the name, while
    // "simob" at 200 ms kept its i and m.
    Responde("simana", 400);
    EXPECT_EQ(Busca->Texto(), "ana");
}

TEST_F(RestoDaResposta, IsWhatFollowsALetterThatAnsweredAlone) {
    Foco(Busca);
    // An answer given with Alt is complete in itself, so the s after it is text even at 200 ms.
    Responde("ss", 200, Qt::AltModifier);
    EXPECT_EQ(Busca->Texto(), "s");

    // Nor is a digit an answer that is typed while a chat's alert goes away: 1500 would be 150.
    Busca->clear();
    for (const quint64 momento : {9000, 9100}) {
        QKeyEvent zero(QEvent::KeyPress, Qt::Key_0, Qt::NoModifier, "0");
        zero.setTimestamp(momento);
        QCoreApplication::sendEvent(Busca, &zero);
        // Opens and closes after each zero without getting a key, so the second zero, 100 ms after
        // the first, must not pass for the rest of an answer.
        TForm alerta("");
        alerta.show();
        alerta.close();
    }
    EXPECT_EQ(Busca->Texto(), "00");
}

TEST(Form, ARefusedExitKeepsTheFocusAndSwallowsTheClick) {
    TFicha ficha;
    auto* botao = ficha.Rodape()->Adiciona("Siga", "siga", [&] { ficha.Feito << "clique"; });
    // The exception is the refusal: its text is shown in a message and the focus stays in Nome.
    AoSair(ficha.Nome, [&] {
        if (ficha.Nome->text().isEmpty()) throw TErro("falta o nome");
    });
    AoEntrar(ficha.Apelido, [&] { ficha.Feito << "entrou"; });

    const auto clica = [&] {
        Ativa(ficha);
        QTest::mouseClick(ficha.windowHandle(), Qt::LeftButton, {}, botao->mapTo(&ficha, botao->rect().center()));
    };
    TRobo robo;
    // Two refusals are expected, one for the click and one for Tab.
    robo.Ok("falta o nome").Ok("falta o nome");
    clica();
    EXPECT_EQ(ficha.focusWidget(), ficha.Nome);
    // A swallowed click must not leave the button looking pressed.
    EXPECT_FALSE(botao->isDown());
    Digita(ficha, "\t");
    EXPECT_EQ(ficha.focusWidget(), ficha.Nome);
    EXPECT_TRUE(ficha.Feito.isEmpty());

    // With a name in it, Enter leaves the field and enters Apelido, and the click then reaches the
    // button; Feito shows both in that order.
    Digita(ficha, "Ana\n");
    clica();
    EXPECT_EQ(ficha.Feito, QStringList({"entrou", "clique"}));
}

TEST(Form, AFloatingPanelTakesTheLettersTheFocusAndEscFirst) {
    TFicha ficha;
    // Both keys reach Salvar while no panel is open, which gives the two "salvar" in the list at
    // the end.
    for (const QKeyCombination salva : {Qt::ALT | Qt::Key_S, Qt::CTRL | Qt::Key_S}) Tecla(ficha, salva);
    Tecla(ficha, Qt::ALT | Qt::Key_F);
    SalvaPng(ficha, "form");
    Tecla(ficha, Qt::CTRL | Qt::Key_S);  // not the button below the panel
    Tecla(ficha, Qt::ALT | Qt::Key_S);
    // Procura is the panel's one field, and Tab goes round inside the panel instead of out to the
    // form.
    Digita(ficha, "\t\t");
    EXPECT_EQ(ficha.focusWidget(), ficha.Procura);

    // The first Esc closes the panel and gives the focus back to Nome; it takes the second, below,
    // to close the form.
    Tecla(ficha, Qt::Key_Escape);
    EXPECT_TRUE(ficha.isVisible());
    EXPECT_EQ(ficha.focusWidget(), ficha.Nome);
    ficha.Salvar->setEnabled(false);
    Tecla(ficha, Qt::ALT | Qt::Key_S);
    EXPECT_EQ(ficha.Feito, QStringList({"salvar", "salvar", "siga"}));
    Tecla(ficha, Qt::Key_Escape);
    EXPECT_FALSE(ficha.isVisible());
}

TEST(Form, TheKeyOfAGreyButtonSaysSoUnlessNothingIsLeftToDo) {
    TFicha ficha;
    // Tied to the button and not to a handler of its own, so the key depends on whether the button
    // is enabled.
    ficha.Atalho(Qt::Key_Insert, BotaoDe(ficha, "Incluir"));
    for (const char* rotulo : {"Incluir", "Filtro", "Salvar"}) BotaoDe(ficha, rotulo)->setEnabled(false);
    TRobo robo;
    // Three keys but two messages: a grey Salvar stays silent.
    robo.Ok("[Incluir] não está disponível").Ok("[Filtro] não está disponível");
    for (const QKeyCombination tecla : {QKeyCombination(Qt::Key_Insert), Qt::ALT | Qt::Key_F, Qt::ALT | Qt::Key_S})
        Tecla(ficha, tecla);
    EXPECT_EQ(ficha.Nome->text() + ficha.Feito.join(","), "");
}

TEST(Form, AnAltLetterPressedTwiceIsNoCommandOfTheWindowThatItLedTo) {
    TForm contas("Contas"), mesa("Mesa");
    int baixas = 0;
    contas.Barra()->Adiciona("&Liquidar", "baixa", [&] { ++baixas; });
    for (const Qt::Key letra : {Qt::Key_R, Qt::Key_C}) contas.Atalho(Qt::ALT | letra, [&] { ++baixas; });
    mesa.Atalho(Qt::ALT | Qt::Key_R, [&] { contas.TrazParaFrente(); });
    Tecla(mesa, Qt::ALT | Qt::Key_R);
    // Neither Alt pressed again nor the repeated R may count, since this R is the letter that led
    // here from mesa.
    for (const QKeyCombination tecla : {QKeyCombination(Qt::Key_Alt), Qt::ALT | Qt::Key_R}) Tecla(contas, tecla);
    EXPECT_EQ(baixas, 0);
    // Another letter counts at once, and after it the R is free too.
    Tecla(contas, Qt::ALT | Qt::Key_C);
    EXPECT_EQ(baixas, 1);
    Tecla(contas, Qt::ALT | Qt::Key_R);
    EXPECT_EQ(baixas, 2) << "with another one in between it is meant";

    auto* filtro = new TPainelFlutuante(&contas, "Filtro");
    filtro->Rodape()->Adiciona("&Limpar", "limpar", [=] { filtro->Esconde(); });
    filtro->Mostra();
    Tecla(contas, Qt::ALT | Qt::Key_L);
    // The first Alt+L closed the panel through Limpar; the second would now be Liquidar on the
    // bar.
    Tecla(contas, Qt::ALT | Qt::Key_L);
    EXPECT_FALSE(filtro->Aberto());
    EXPECT_EQ(baixas, 2);
    Digita(contas, "90");
    Tecla(contas, Qt::ALT | Qt::Key_L);
    EXPECT_EQ(baixas, 3) << "as it is after a text";
    filtro->Mostra();
    Tecla(contas, Qt::ALT | Qt::Key_L);
    QTest::mouseClick(contas.windowHandle(), Qt::LeftButton, {}, {1, 1});
    Tecla(contas, Qt::ALT | Qt::Key_L);
    EXPECT_EQ(baixas, 4) << "or a click";

    std::optional<TForm> lista;
    mesa.Atalho(Qt::ALT | Qt::Key_N, [&] { lista.emplace("Lista").show(); });
    Tecla(mesa, Qt::ALT | Qt::Key_N);
    // emplace destroys the first form and builds this one in the same storage, so both have one
    // address. The letter led to the first, and a check by address alone would wrongly swallow it
    // here.
    lista.emplace("Outra, no lugar dela").Atalho(Qt::ALT | Qt::Key_N, [&] { ++baixas; });
    Tecla(*lista, Qt::ALT | Qt::Key_N);
    EXPECT_EQ(baixas, 5);
}

TEST(Form, TheBlankOfATextTypedOnATickBoxOrAButtonPressesNothing) {
    TForm form("Cliente");
    int cliques = 0;
    auto* ativo = new TCheck("Ativo", true);
    QPushButton* foto = Botao("Escolher", "", [&] { ++cliques; });
    form.Monta({ativo, foto});
    form.show();
    for (QWidget* controle : std::initializer_list<QWidget*>{ativo, foto}) {
        Foco(controle);
        Digita(form, "Rua do Ouro");
    }
    EXPECT_TRUE(ativo->Marcado());
    EXPECT_EQ(cliques, 0);
    // A blank that follows no text on the box still unticks it.
    Foco(ativo);
    Digita(form, " ");
    EXPECT_FALSE(ativo->Marcado());
}

TEST(Form, IsCentredWithItsTitleBarEvenJustAfterADialogHasClosed) {
    TFicha ficha;
    QApplication::setActiveWindow(nullptr);
    ficha.show();
    const QRect tela = ficha.screen()->availableGeometry();
    // The difference between the screen and TamanhoMaximo is what the frame takes. With a screen
    // 1920 wide, a form of 640 and a frame of 10, x is (1280 - 10) / 2 = 635. x() and y() count
    // from the frame's corner, and the tolerance of 1 covers rounding.
    const QSize sobra = tela.size() - ficha.size(), moldura = tela.size() - TamanhoMaximo(&ficha);
    EXPECT_NEAR(ficha.x(), (sobra - moldura).width() / 2, 1);
    EXPECT_NEAR(ficha.y(), (sobra - moldura).height() / 2, 1);
}

TEST(Form, ABarKeepsNoLineThatPartsNothing) {
    TFicha ficha;
    const auto tracos = [&] {
        // The bar may settle its lines when it is laid out again, so pending layout requests are
        // handled before counting.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
        int vistos = 0;
        for (const auto* traco : ficha.Barra()->findChildren<QFrame*>()) vistos += traco->isVisible();
        return vistos;
    };
    ficha.show();
    EXPECT_EQ(tracos(), 1);
    // With both buttons left of the line hidden it parts nothing; one of them coming back is
    // enough to show it again.
    for (const char* rotulo : {"Incluir", "&Salvar"}) BotaoDe(ficha, rotulo)->hide();
    EXPECT_EQ(tracos(), 0);
    ficha.Salvar->show();
    EXPECT_EQ(tracos(), 1);
}

TEST(Form, OneInstanceThatStaysUsableUnderAModalForm) {
    // The guarded pointer turns null when the form is deleted, which is how the end of the test
    // sees that closing disposed of it.
    const QPointer<TFicha> ficha = AbreUnico<TFicha>();
    TRobo robo;
    robo.Janela("Modal", [&](QWidget&) {
        // Watches the native window, so even a hide and show within one call would be recorded.
        const QSignalSpy some(ficha->windowHandle(), &QWindow::visibleChanged);
        EXPECT_EQ(AbreUnico<TFicha>(), ficha);
        EXPECT_TRUE(some.isEmpty()) << "some desktops never show a window again that is hidden for a moment";
        QTest::mouseClick(ficha->windowHandle(), Qt::LeftButton, {}, ficha->Salvar->mapTo(ficha, QPoint(9, 9)));
    });
    TForm("Modal").Executa();
    EXPECT_EQ(ficha->Feito, QStringList("salvar"));
    ficha->close();
    EXPECT_TRUE(EsperaAte([&] { return !ficha; }));
}

TEST(Form, WhatLiesOverAModalFormObeysThere) {
    TFicha calculadora, guia;
    calculadora.setWindowFlag(Qt::WindowStaysOnTopHint);
    calculadora.move(50, 50);  // or the clicks would be a double one
    calculadora.TrazParaFrente();
    const auto obedecem = [&] {
        for (TFicha* ficha : {&calculadora, &guia}) {
            // Emptied before the click, so every round proves a click of its own.
            ficha->Feito.clear();
            QTest::mouseClick(ficha->windowHandle(), Qt::LeftButton, {}, ficha->Salvar->mapTo(ficha, QPoint(9, 9)));
            EXPECT_EQ(ficha->Feito, QStringList("salvar"));
        }
    };
    TForm contas("Contas");
    TRobo robo;
    robo.Janela("Contas", [&](QWidget&) {
        TForm("Recibo").Executa();
        // Recibo has closed by now, and both windows have to obey under Contas as well, even guia,
        // which was brought up under Recibo.
        obedecem();
        contas.close();
    });
    robo.Janela("Recibo", [&](QWidget& recibo) {
        guia.TrazParaFrente();
        obedecem();
        recibo.close();
    });
    contas.Executa();
}

TEST(Form, ASecondQuestionBelongsToTheWindowOfTheFirst) {
    TForm contas("Contas"), atividades("Atividades");
    TRobo robo;
    robo.Janela("Contas", [&](QWidget&) {
        atividades.showMaximized();
        atividades.TrazParaFrente();
        // Activation comes from the desktop, so each change is awaited; otherwise contas might not
        // be the last one used.
        EXPECT_TRUE(EsperaAte([&] { return atividades.isActiveWindow(); }));
        contas.TrazParaFrente();
        EXPECT_TRUE(EsperaAte([&] { return contas.isActiveWindow(); }));
        TForm primeira("Primeira"), segunda("Segunda");
        primeira.Executa();
        QApplication::setActiveWindow(nullptr);  // as until the desktop gives the keyboard back
        segunda.Executa();
        // No window was active when segunda opened, so its owner has to come from what was
        // remembered and not from Qt's active window.
        EXPECT_EQ(segunda.windowHandle()->transientParent(), contas.windowHandle())
            << "the keyboard goes there after it";
        contas.close();
    });
    for (const char* pergunta : {"Primeira", "Segunda"}) robo.Janela(pergunta, [](QWidget& janela) { janela.close(); });
    contas.Executa();
}

TEST(Form, AfterAWindowThatNoneOwnsTheOneBeforeGetsTheKeyboard) {
    TForm mesa("Cobrança"), conversa("Otávio"), cadastro("Clientes"), visor("Pré Impressão");
    conversa.setWindowFlag(Qt::WindowStaysOnTopHint);
    for (TForm* form : {&mesa, &conversa, &cadastro, &visor}) {
        form->TrazParaFrente();
        EXPECT_TRUE(EsperaAte([&] { return form->isActiveWindow(); }));
    }
    visor.close();
    // The windows came up in the order of the list, so cadastro is the one before visor. After
    // cadastro it would be conversa by order alone, but that one stays on top and is passed over
    // for mesa.
    EXPECT_TRUE(EsperaAte([&] { return cadastro.isActiveWindow(); }, 2000));
    cadastro.close();
    EXPECT_TRUE(EsperaAte([&] { return mesa.isActiveWindow(); }, 2000)) << "the chat is beside the work";
}

TEST(Form, WhateverKeepsTheKeyboardIsSeen) {
    /// Whether it was raised or lowered.
    struct TEmpilhado : TForm {
        using TForm::TForm;
        bool event(QEvent* evento) override {
            // Stays set until a test clears it, so a change between two looks is not missed.
            Mudou |= evento->type() == QEvent::ZOrderChange;
            return TForm::event(evento);
        }
        bool Mudou = false;
    } calculadora("Calculadora"), contas("Contas"), pergunta("Pergunta");
    // Both lie in the layer of windows that stay on top, where the calculator can cover the
    // question.
    for (TForm* form : {&calculadora, &pergunta}) form->setWindowFlag(Qt::WindowStaysOnTopHint);
    // Puts the calculator in front, gives the keyboard back to volta and tells whether janela was
    // then restacked. The two need not be the same window.
    const auto mudaAoVoltar = [&](TForm& volta, const TEmpilhado& janela) {
        calculadora.TrazParaFrente();
        EXPECT_TRUE(EsperaAte([&] { return calculadora.isActiveWindow(); }));
        QTest::qWait(200);
        // Cleared after the pause, or the restacking done by TrazParaFrente would count.
        calculadora.Mudou = contas.Mudou = false;
        volta.activateWindow();
        TX11::DaTeclado(true);
        return EsperaAte([&] { return janela.Mudou; });
    };
    TRobo robo;
    robo.Janela("Contas", [&](QWidget&) {
        EXPECT_TRUE(mudaAoVoltar(contas, contas)) << "it may lie under a window that it blocks";
        contas.Mudou = false;
        TX11::DaTeclado(true);
        EXPECT_TRUE(EsperaAte([&] { return contas.Mudou; })) << "Qt does not tell of a window that it blocks";
        TX11::DaTeclado(false);
        calculadora.activateWindow();
        EXPECT_TRUE(EsperaAte([&] { return calculadora.isActiveWindow(); }));
        calculadora.Mudou = false;
        QTest::qWait(200);
        EXPECT_FALSE(calculadora.Mudou) << "the keyboard is with another program by then";
        robo.Janela("Pergunta", [&](QWidget&) {
            // Here volta is the question but the calculator is watched, as it is the one that has
            // to move.
            EXPECT_TRUE(mudaAoVoltar(pergunta, calculadora)) << "it hides the question";
            pergunta.close();
        });
        pergunta.Executa();
        contas.close();
    });
    contas.Executa();
}

TEST(Form, ClosedUnderItsOwnHandlerItIsDeletedOnlyAfterIt) {
    const QPointer<TFicha> ficha = AbreUnico<TFicha>();
    TRobo robo;
    robo.Janela("Modal", [&](QWidget&) {
        // Made while the handler of F5 is still running, but not the window whose handler it is,
        // so its deletion need not be put off.
        const QPointer<TForm> outra = new TForm("Outra");
        outra->Mostra();
        ficha->TrazParaFrente();
        ficha->close();
        outra->close();
        EXPECT_TRUE(EsperaAte([&] { return !outra; })) << "one made meanwhile does not wait";
    });
    ficha->Atalho(Qt::Key_F5, [&] {
        // ficha is closed during this call, with its own handler still on the stack. Deleting it
        // then would leave the handler running in a dead object.
        TForm("Modal").Executa();
        EXPECT_TRUE(ficha);
    });
    Tecla(*ficha, Qt::Key_F5);
    EXPECT_TRUE(EsperaAte([&] { return !ficha; }));
}

TEST(Guarda, ADeferredActionWaitsForLongWorkToEnd) {
    QObject dono;
    int vezes = 0;
    Depois(&dono, [&] { ++vezes; });
    for (int i = 0; i < 20; ++i) {
        // Refreshes the screen in the midst of work without running the deferred action, though
        // more than 20 ms go by; the normal event loop of EsperaAte runs it.
        AtualizaTela();
        QTest::qSleep(1);
    }
    EXPECT_EQ(vezes, 0);
    EXPECT_TRUE(EsperaAte([&] { return vezes == 1; }));
}

TEST(Guarda, AWaitGivenUpInAWindowEndsNothingOfTheCommandThatOpenedIt) {
    EXPECT_TRUE(Protege([] {
        QEventLoop janela;
        Depois(&janela, [&] {
            // The flag is shared by the whole program. Raised inside the window's loop, it has to
            // be down once that loop ends, or the command outside would take the giving up for its
            // own.
            TConexao::Desistiu = true;
            janela.quit();
        });
        janela.exec();
        EXPECT_FALSE(TConexao::Desistiu);
    }));
}

TEST(Form, AModalWindowIsMinimisedWithWhatItBlocksAndAllComeBackTogether) {
    TForm menu("Menu"), fundo("Fundo"), modal("Modal");
    menu.show();
    Ativa(fundo);
    // Nobody wants them back at once.
    constexpr int Folga = 400;
    TRobo robo;
    robo.Janela("Modal", [&](QWidget&) {
        // Whoever looks at the desktop has all of them minimised, in any order. Some hide a message with its owner.
        for (TForm* escolhida : {&menu, &fundo}) {
            // Modal goes last here, yet restoring either of the other two has to bring back both
            // modal and fundo.
            for (TForm* form : {&menu, &fundo, &modal}) form->showMinimized();
            QTest::qWait(Folga);
            escolhida->showNormal();
            EXPECT_TRUE(EsperaAte([&] { return !modal.isMinimized() && !fundo.isMinimized(); }));
            QTest::qWait(200);
        }

        modal.showMinimized();
        EXPECT_TRUE(fundo.isMinimized());
        // Comes right after the minimising, without the pause, and is therefore undone.
        modal.showNormal();
        EXPECT_TRUE(modal.isMinimized()) << "a desktop that goes on to the next window brings it back";
        // X11 calls it open once more before it has gone.
        fundo.setWindowState(Qt::WindowNoState);
        fundo.setWindowState(Qt::WindowMinimized);
        QTest::qWait(Folga);
        EXPECT_TRUE(modal.isMinimized());
        // After the pause it is meant: restoring the blocked window brings modal back, and modal
        // gets the keyboard.
        fundo.showNormal();
        EXPECT_TRUE(EsperaAte([&] { return !modal.isMinimized() && modal.isActiveWindow(); }));

        // Opened over modal and not blocked by it, so restoring it brings modal back but must
        // leave the keyboard with the calculator.
        TForm calculadora("Calculadora");
        calculadora.TrazParaFrente();
        modal.showMinimized();
        QTest::qWait(Folga);
        Ativa(calculadora);
        calculadora.showNormal();
        EXPECT_TRUE(EsperaAte([&] { return !modal.isMinimized(); }));
        QTest::qWait(200);
        EXPECT_TRUE(EsperaAte([&] { return calculadora.isActiveWindow(); }, 2000));

        // Some desktops minimise a window without the message on it. Once answered, that would leave only blocked ones.
        robo.Janela("Pergunta", [&](QWidget& pergunta) {
            modal.showMinimized();
            // Minimising the window in the middle takes along the question above it and the
            // blocked window below.
            EXPECT_TRUE(pergunta.isMinimized() && fundo.isMinimized());
            QTest::qWait(Folga);
            // Restored from the bottom of the chain, and both windows above it have to follow.
            fundo.showNormal();
            EXPECT_TRUE(EsperaAte([&] { return !modal.isMinimized() && !pergunta.isMinimized(); }));
            QTest::qWait(200);
        });
        TForm("Pergunta").Executa();
    });
    modal.Executa();
}

}  // namespace
}  // namespace torvic
