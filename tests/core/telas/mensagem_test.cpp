/*
 * Drives message boxes, notices, alerts and the progress window as a user would, and checks both
 * the answers and the keys that must not count as one. A handler queued on a TRobo acts on the box
 * while Mensagem, Confirma, Adverte or Informa waits, and the returned answer is then compared.
 * Timing is part of the behaviour: the pauses between keys separate a deliberate answer from
 * typing that was under way when the box appeared. Navegacao and the active user are global, so
 * the tests that set them restore them.
 */
#include "core/mensagem.h"

#include <gmock/gmock.h>

#include <QKeyEvent>
#include <QLineEdit>
#include <QProgressBar>
#include <QPushButton>
#include <QScreen>
#include <QTest>
#include <QTextEdit>

#include "core/avisos.h"
#include "core/estado/variaveis.h"
#include "core/janelas/telas.h"
#include "core/navegacao.h"
#include "support/ambiente.h"
#include "support/robo.h"

namespace torvic {
namespace {

using enum TTipoMensagem;

// Set during static initialisation, before the tests run, so that the loop over the screens has
// two to visit. The variable exists just to carry the assignment.
[[maybe_unused]] const int Telas = TelasDeTeste = 2;

TEST(Mensagem, KeysAnswerAQuestionWhichOpensOnNo) {
    // Return and Space follow the focus, so Return gives No or Yes by where it starts. Esc means
    // No even with the focus on Yes, and Alt+S means Yes even with the focus on No.
    const struct {
        bool FocoNoSim;
        QKeyCombination Tecla;
        TResposta Resposta;
    } casos[] = {{false, Qt::Key_Return, TResposta::Nao},
                 {true, Qt::Key_Return, TResposta::Sim},
                 {true, Qt::Key_Space, TResposta::Sim},
                 {true, Qt::Key_Escape, TResposta::Nao},
                 {false, Qt::ALT | Qt::Key_S, TResposta::Sim}};
    for (const auto& caso : casos) {
        TRobo robo;
        robo.Janela("confirma", [&](QWidget& janela) {
            SalvaPng(janela, "pergunta");
            // Sends the press without its release, since the box has to close on the press itself.
            QTest::keyPress(janela.focusWidget(), Qt::Key(caso.Tecla.key()), caso.Tecla.keyboardModifiers());
            EXPECT_FALSE(janela.isVisible()) << "what is pressed before its release is for the window below";
        });
        EXPECT_EQ(Mensagem({.Texto = "ANA, confirma a baixa ?",
                            .Tipo = Pergunta,
                            .Cor = Cores::Amarelo,
                            .FocoNoSim = caso.FocoNoSim}),
                  caso.Resposta);
    }
}

TEST(Mensagem, OpensOnTheScreenOfTheWindowInUse) {
    TForm contas("Contas");
    for (const QScreen* tela : QGuiApplication::screens()) {
        // The window is moved onto each screen in turn and made active, and the whole frame of the
        // question must then lie on that screen.
        contas.move(tela->geometry().topLeft() + QPoint(50, 50));
        Ativa(contas);
        TRobo robo;
        robo.Janela("Confirma", [&](QWidget& pergunta) {
            EXPECT_TRUE(tela->geometry().contains(pergunta.frameGeometry())) << tela->geometry().x();
            // Closing the box without an answer counts as No, hence the false expected below.
            pergunta.close();
        });
        EXPECT_FALSE(Confirma(", confirma ?"));
    }
}

TEST(Mensagem, WhatIsTypedOnWhileAMessageOpensIsNoAnswer) {
    TRobo robo;
    robo.Janela("diferença", [](QWidget& janela) {
        Ativa(janela);
        // These arrive as soon as the box opens. N, Return and Esc would each be an answer, but
        // they belong to what was being typed before.
        for (const auto& [codigo, texto] :
             {std::pair{Qt::Key_N, "n"}, {Qt::Key_Return, "\r"}, {Qt::Key_Escape, "\x1b"}}) {
            BateTecla(janela, codigo, texto);
        }
        EXPECT_TRUE(janela.isVisible());
        // A lost key also delays the next one: the Tab after 300 ms is ignored, and so is the
        // Return 300 ms later, although the box has been open for twice that time. After 700 ms of
        // quiet a plain S is taken.
        QTest::qWait(300);
        BateTecla(janela, Qt::Key_Tab, "\t");
        QTest::qWait(300);
        BateTecla(janela, Qt::Key_Return, "\r");  // was for the button that the lost Tab would have chosen
        EXPECT_TRUE(janela.isVisible());
        QTest::qWait(700);
        BateTecla(janela, Qt::Key_S, "s");
        EXPECT_FALSE(janela.isVisible());
    });
    EXPECT_TRUE(Confirma("ANA, lança esta diferença ?"));

    robo.Janela("não tem filtro", [](QWidget& janela) {
        Ativa(janela);
        QTest::qWait(700);
        // The pause before the first letter is long enough for an answer, but the rest follows at
        // once, as running text does. The releases are sent too, because a Qt button is clicked
        // when the space bar is released.
        for (const QChar letra : QString("SAO JOAO")) {
            for (const auto tipo : {QEvent::KeyPress, QEvent::KeyRelease})
                BateTecla(janela, Qt::Key(letra.unicode()), letra, tipo);
        }
        EXPECT_TRUE(janela.isVisible());
    });
    Adverte("ANA, esta tabela não tem filtro !!!");

    robo.Janela("peça a baixa", [](QWidget& janela) {
        Ativa(janela);
        BateTecla(janela, Qt::Key_Escape);
        EXPECT_TRUE(janela.isVisible()) << "it was to leave the window below, after a save";
    });
    Informa("ANA, peça a baixa do boleto ao banco !!!");
}

/// The next title, with the eyes on its paper.
TEST(Mensagem, WhatIsTypedWithoutASightOfItIsNoAnswer) {
    TRobo robo;
    // Builds a handler that waits before each key and requires the box to be still open after it.
    // ASSERT_TRUE leaves the handler at the first key that closes the box, so the later ones are
    // not sent to a closed window.
    const auto lancaOutro = [](const QList<QKeyCombination>& teclas, int pausa = 700) {
        // Captures by value, because the handler runs after this call has returned and its
        // arguments are gone.
        return [=](QWidget& janela) {
            Ativa(janela);
            for (const QKeyCombination tecla : teclas) {
                QTest::qWait(pausa);
                // Qt numbers Key_Escape and the other special keys above the printable ones, so a
                // letter or digit carries its character as text and a special key carries none.
                BateTecla(janela, tecla, tecla.key() < Qt::Key_Escape ? QString(QChar(tecla.key())) : QString());
                ASSERT_TRUE(janela.isVisible()) << tecla.key();
            }
        };
    };
    // Both runs begin a new entry, by Insert or by Ctrl+N, and go on with Return. A pause of 700
    // ms is no help here: after such a start the Returns still belong to the entry and not to the
    // question.
    for (const auto& inicio : {QList<QKeyCombination>{Qt::Key_Insert, Qt::Key_Return, Qt::Key_F3, Qt::Key_Return},
                               {Qt::CTRL | Qt::Key_N, Qt::Key_Return}}) {
        robo.Janela("taxa do cartão", lancaOutro(inicio)).Janela("peça a baixa", lancaOutro(inicio));
        // The answer is not compared, since the handler has already checked that no key closed the
        // box.
        Confirma("ANA, abate a taxa do cartão ?");
        Informa("ANA, peça a baixa do boleto ao banco !!!");
    }
    // One digit and eight Returns, 250 ms apart, make over two seconds of steady typing. The
    // length of time alone must not turn one of them into an answer.
    robo.Janela("taxa do cartão",
                lancaOutro(QList<QKeyCombination>{Qt::Key_9} + QList<QKeyCombination>(8, Qt::Key_Return), 250));
    Confirma("ANA, abate a taxa do cartão ?");
    // Whoever answers too soon takes it for answered, and leaves the window below.
    for (const Qt::Key depois : {Qt::Key_Escape, Qt::Key_Return}) {
        robo.Janela("confirma o parcelamento", lancaOutro({Qt::Key_S, depois}, 400));
        Confirma("ANA, confirma o parcelamento ?");
    }
    // Its document, "S/N 12", a value that is compared with the paper before its Enter, and the Salvar at its end.
    // Whoever then sees the question answers it by the same keys.
    const TMensagem trocar{
        .Texto = "ANA, [ACME] já foi gravado. Deseja trocá-lo ?", .Tipo = Pergunta, .SobreODigitado = true};
    // SobreODigitado makes the box stricter: a lone S after 700 ms is not taken, nor is a Return
    // that follows a digit by 1600 ms.
    for (const auto& digitado : {lancaOutro({Qt::Key_S}), lancaOutro({Qt::Key_9, Qt::Key_Return}, 1600)}) {
        robo.Janela("já foi gravado", digitado);
        Mensagem(trocar);
    }
    robo.Janela("já foi gravado", [&](QWidget& janela) {
        // The handler is called directly so that more steps can follow it. It requires the first
        // Alt+S to go unheard; the same keys after another 1600 ms are then accepted as Yes.
        lancaOutro({Qt::Key_9, Qt::ALT | Qt::Key_S}, 1600)(janela);
        QTest::qWait(1600);
        BateTecla(janela, Qt::ALT | Qt::Key_S, "s");
        EXPECT_FALSE(janela.isVisible());
    });
    EXPECT_EQ(Mensagem(trocar), TResposta::Sim);
}

TEST(Mensagem, AnAnswerIsTakenAfterAKeyThatWasMeantForTheMessageOrTheListBelow) {
    TRobo robo;
    // The first key is not an answer, yet it does not block the second, unlike the entry keys of
    // the test before. Down leaves the choice on No and Left moves it to Yes, so the same Return
    // gives false and then true.
    const std::tuple<const char*, Qt::Key, Qt::Key, bool> respondidas[] = {
        // Pressed because the question names it.
        {"ANA, abandona as parcelas ? Para lançá-las, responda Não e tecle F8.", Qt::Key_F8, Qt::Key_S, true},
        // To the next row of the list below.
        {"ANA, este lançamento é de [ACME]. Deseja passá-lo a [BAR] ?", Qt::Key_Down, Qt::Key_Return, false},
        {"ANA, este lançamento é de [ACME]. Deseja passá-lo a [BAR] ?", Qt::Key_Left, Qt::Key_Return, true}};
    for (const auto& [pergunta, antes, responde, resposta] : respondidas) {
        robo.Janela("ANA", [&](QWidget& janela) {
            Ativa(janela);
            for (const Qt::Key codigo : {antes, responde}) {
                QTest::qWait(700);
                BateTecla(janela, codigo, codigo == Qt::Key_S ? "s" : "");
            }
            EXPECT_FALSE(janela.isVisible());
        });
        EXPECT_EQ(Confirma(pergunta), resposta) << pergunta;
    }
}

TEST(Mensagem, CountdownAnswersYesAndAStatusBoxAnswersNothing) {
    TRobo robo;
    robo.Janela("segue", [](QWidget& janela) {
        // The remaining seconds are shown on the Yes button. With Tempo 2 the label passes through
        // 1, and then the box closes by itself.
        EXPECT_TRUE(EsperaAte([&] { return BotaoDe(janela, "Sim [1 seg]"); }));
        EXPECT_TRUE(EsperaAte([&] { return !janela.isVisible(); }));
    });
    EXPECT_EQ(Mensagem({.Texto = "segue ?", .Tipo = Pergunta, .Tempo = 2}), TResposta::Sim);

    robo.Janela("Bloqueado", [](QWidget& janela) { SalvaPng(janela, "stop"); });
    // A Stop box asks nothing, so the result is Nenhuma and not No.
    EXPECT_EQ(Mensagem({.Texto = "Cliente em atraso.", .Titulo = "Bloqueado", .Tipo = Stop}), TResposta::Nenhuma);
}

TEST(Mensagem, FocusesTheControlAndAbandonsAllButAQuestion) {
    TForm form("Teste");
    auto* segundo = new QLineEdit;
    form.Monta({new QLineEdit, segundo});
    Ativa(form);
    QStringList log;
    // Keeps the operation names and ignores the second argument. The lambda refers to the local
    // list, so Navegacao has to be reset before this test returns.
    Navegacao.GravaLog = [&](const QString& operacao, const QString&) { log << operacao; };

    TRobo robo;
    // Both boxes get a Yes, but only the Pergunta returns it. ErroSimNao throws TAborto even so,
    // after logging its opening and its answer, because Registrar is set.
    robo.Sim().Sim();
    EXPECT_EQ(Mensagem({.Texto = "a", .Tipo = Pergunta, .ControleFoco = segundo}), TResposta::Sim);
    EXPECT_EQ(form.focusWidget(), segundo);
    EXPECT_THROW(Mensagem({.Texto = "b", .Tipo = ErroSimNao, .ControleFoco = segundo, .Registrar = true}), TAborto);
    EXPECT_EQ(log, QStringList({"msg:Atenção", "Informativo Recebido"}));
    Navegacao = TNavegacao();
}

TEST(Mensagem, GrowsToShowAllItsLinesAsPlainText) {
    const QString texto = QString(
                              "<b>ANA</b>, a linha é comprida o bastante para ter de ser quebrada em duas pela janela "
                              "que a mostra\n")
                              .repeated(5);
    TRobo robo;
    // The box is found by its literal tags, which would not be in the text if it were shown as
    // HTML.
    robo.Janela("<b>ANA</b>", [](QWidget& janela) {
        SalvaPng(janela, "mensagem");
        const auto* memo = ControleDe<QTextEdit>(janela);
        // A document no taller than the viewport means that the wrapped lines are all visible
        // without scrolling.
        EXPECT_LE(memo->document()->size().height(), memo->viewport()->height());
    });
    Adverte(texto.trimmed());
}

TEST(Mensagem, DateChecksNameTheUserAndTheField) {
    Variaveis.UsuarioAtivo = "ANA";
    ValidaData("15/03/24", "Emissão");
    ValidaData("29/02/1996", "Emissão");
    TRobo robo;
    // One Tolera covers the message for all the refused dates below, where Ok is queued once for
    // each message.
    robo.Tolera("ANA Emissão está Incorreta, por favor Verifique.");
    // A blank mask is refused here, although the date reader accepts it as an empty date.
    for (const char* texto : {"31/04/2024", "29/02/2023", "  /  /    "}) {
        EXPECT_THROW(ValidaData(texto, "Emissão"), TAborto) << texto;
    }
    EXPECT_THROW(ValidaDataHora("10/05/2024 25:00", "Emissão"), TAborto);
    Variaveis.UsuarioAtivo.clear();
}

TEST(Avisos, StepsShareOneWindowAndAFreshNoticeReplacesIt) {
    Aviso("Coletando dados do Usuário");
    Aviso("Montando Empresa Local");
    ASSERT_EQ(FormsAbertos().size(), 1u);
    EXPECT_EQ(TextoDaJanela(*FormsAbertos()[0]), "Aviso\nColetando dados do Usuário\nMontando Empresa Local");
    SalvaPng(*FormsAbertos()[0], "aviso");

    TRobo robo;
    robo.Ok("Pronto");
    // OkNovo starts afresh: the robot sees "Pronto" without the two earlier steps, and no window
    // is left open after the OK.
    Aviso({.Texto = "Pronto", .Tipo = TTipoAviso::OkNovo});
    EXPECT_EQ(robo.Vistas(), QStringList("Aviso\nPronto"));
    EXPECT_TRUE(FormsAbertos().empty());
}

TEST(Avisos, AlertClosesByItselfAndProgressFillsUp) {
    TForm contas("Contas");
    // The alert is shown before the other form is activated. Looking it up by name must then find
    // it without giving it the keyboard; the 50 ms leave time for a late activation to show.
    MostraAlerta("Gravado em /tmp/contas.pdf", 1);
    Ativa(contas);
    EXPECT_TRUE(AtivaFormPorNome("frmalerta"));
    QTest::qWait(50);
    EXPECT_TRUE(contas.isActiveWindow()) << "the alert would get what is typed on there";
    // Closed here so that the alert is the first entry of FormsAbertos below.
    contas.close();
    MostraAlerta("Aguarde, gravando", 1);
    ASSERT_TRUE(AtivaFormPorNome("frmalerta"));
    SalvaPng(*FormsAbertos()[0], "alerta");
    EXPECT_TRUE(EsperaAte([] { return FormsAbertos().empty(); }));

    // It would lie over a message, unless it has to stay.
    for (const int segundos : {0, 30}) {
        MostraAlerta("Gravado", segundos);
        TRobo robo;
        robo.Ok("Pronto");
        Informa("Pronto");
        EXPECT_EQ(AtivaFormPorNome("frmalerta"), segundos == 0);
    }
    // Nor does it stay over what a click opens.
    QPushButton excel("Excel");
    for (const int segundos : {0, 30}) {
        MostraAlerta("Gravado", segundos);
        QTest::mouseClick(&excel, Qt::LeftButton);
        EXPECT_EQ(AtivaFormPorNome("frmalerta"), segundos == 0);
    }
    MostraAlerta({});
    // A click on it is for what it hides.
    bool clicou = false;
    AoClicar(&excel, [&] { clicou = true; });
    MostraAlerta("Gravado", 30);
    QWidget* alerta = FormsAbertos()[0];
    // The button lies exactly below the alert and the click is sent to the window of the alert.
    // The flag can be set only if the alert passes the click on, and it has to close as well.
    excel.setGeometry(alerta->geometry());
    Ativa(excel);
    QTest::mouseClick(alerta->windowHandle(), Qt::LeftButton, {}, alerta->rect().center());
    EXPECT_TRUE(EsperaAte([&] { return clicou && FormsAbertos().empty(); }));

    // Each call advances the bar by one step, so ten calls with Maximo 10 reach 100%.
    for (int i = 0; i < 10; ++i) MostraProgresso({.Titulo = "Baixa", .Texto = "Baixando títulos", .Maximo = 10});
    // Even an exact search by title ignores case: BAIXA finds "Baixa".
    ASSERT_TRUE(AcharForm({.Texto = "BAIXA", .Exato = true}));
    SalvaPng(*FormsAbertos()[0], "progresso");
    EXPECT_EQ(ControleDe<QProgressBar>(*FormsAbertos()[0])->text(), "100%");
    FechaProgresso();
    EXPECT_FALSE(ExisteFormTitulo("Baixa"));
}

}  // namespace
}  // namespace torvic
