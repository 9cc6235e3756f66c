/*
 * Plays out a chat between colleagues against real tables and real windows. A message starts as a
 * row in conversa, is announced by a pop-up or read into an open chat, and ends in conversahst
 * once it counts as read; presence comes from the heartbeats in usuario. The tests stand in for
 * other workstations by writing those tables directly, and they call the panel's check and the
 * chat's reading themselves, so that the moment of both is known. The current user, the open
 * windows and the database are shared state, and expected message boxes are scripted before the
 * action that raises them.
 */
#include <gmock/gmock.h>

#include <QApplication>
#include <QPushButton>
#include <QTest>
#include <QWindow>

#include "activities/mensageiro/alerta.h"
#include "activities/mensageiro/colegas.h"
#include "activities/mensageiro/dialogo.h"
#include "activities/mensageiro/painel_usuarios.h"
#include "activities/organizador/equipe.h"
#include "activities/organizador/organizador.h"
#include "common/sessao/sessao.h"
#include "core/janelas/mensageiro.h"
#include "db/acesso/comandos.h"
#include "platform/imagem.h"
#include "platform/widgets/grade.h"
#include "support/robo.h"

namespace torvic {
namespace {

using testing::ElementsAre;

class Mensageiro : public TTesteDeAtividades {
protected:
    // ANA is the current user when a test begins, and BRUNO is on line through a heartbeat five
    // seconds old. Tests that need other colleagues add their logins themselves.
    Mensageiro() {
        DefineInterruptor("rumbelativo");
        Login("BRUNO", 5);
    }

    // The loop ends only because a form leaves the list of open forms when it is deleted, so the
    // front one has to be fetched anew on each turn.
    ~Mensageiro() override {
        while (!FormsAbertos().empty()) delete FormsAbertos().front();
        // Windows that closed themselves with deleteLater are still waiting here. No event loop
        // runs between two tests, so they are disposed of now, or they would live on into the next
        // one.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }

    /// A login row whose last heartbeat is that many seconds old; with null, of somebody who is away.
    static void Login(const QString& apelido, const TValor& segundos = {}) {
        // In SQL an interval of NULL makes the whole subtraction NULL, so the default argument
        // leaves dataatividade empty without a second statement.
        Sql({"insert into usuario (usuario,sistema,dataatividade) values (?,'COBRANCA',now()-interval ? second)",
             apelido, segundos});
    }

    // Writes the row as a sender's workstation would, addressed to the current user of these
    // tests. datahorarecebido stays null, which is how a message that nobody has received is told
    // from the others.
    static void Chega(const QString& de, const QString& texto) {
        Sql({"insert into conversa (usuarioorigem,usuariodestino,datahoraenviado,assunto) values (?,'Ana',now(),?)", de,
             texto});
    }

    static TRumbellUsuario& Painel() {
        AbreRumbellUsuario();
        return *FormAberto<TRumbellUsuario>();
    }

    static QString Conversa(TRumbelDialogo& dialogo) { return ControleDe<QTextEdit>(dialogo, "rich")->toPlainText(); }
    static void ClicaNoAlerta() {
        auto* alerta = FormAberto<TRumbelDisplay>();
        // The press goes to the parent of whatever lies in the middle of the pop-up. Both the
        // pop-up and that child must exist, so a test has to be sure of the announcement before it
        // calls this.
        QTest::mouseClick(alerta->childAt(alerta->rect().center())->parentWidget(), Qt::LeftButton);
    }
    // Runs one reading pass on demand, so that a test decides what lies over the chat, and where
    // the pointer is, at that very moment.
    static void Le(TRumbelDialogo& dialogo) {
        ExecutaVez([&] { dialogo.LeituraTimer(); });
    }
};

TEST_F(Mensageiro, AMessageIsAnnouncedShownAsTypedAndFiled) {
    TRumbelDialogo& deAna = *TRumbelDialogo::Abre("BRUNO");
    // The first Enter comes after two blanks and must send nothing, as the single entry expected
    // below shows. The apostrophe and the tag check that the text reaches table and window exactly
    // as typed.
    Digita(deAna, "  \n\b\bd'água <b>\n");
    EXPECT_EQ(Conversa(deAna), " Ana [ Escreve em 15/03/2024 10:20:30 ]\nd'água <b>\n \n");
    Tecla(deAna, Qt::Key_Escape);

    PassaPara("BRUNO");
    Login("ANA", 1);
    TRumbellUsuario& painel = Painel();
    TForm trabalho("Trabalho");
    // Larger than the window can become in this test, so that a click which gets through to the
    // window anywhere lands on the button and is counted.
    QPushButton coberto(&trabalho);
    coberto.setFixedSize(2000, 2000);
    int cliques = 0;
    AoClicar(&coberto, [&] { ++cliques; });
    Ativa(trabalho);
    painel.VerificaMensagem();
    auto* alerta = FormAberto<TRumbelDisplay>();
    ASSERT_TRUE(alerta);
    // Lets the pop-up finish appearing before the active window is compared: it must not have
    // taken the keyboard from the work in progress.
    QCoreApplication::processEvents();
    EXPECT_EQ(QApplication::activeWindow(), &trabalho);
    EXPECT_TRUE(TextoDaJanela(*alerta).contains("Mensagem\nde\nAna"));
    SalvaPng(*alerta, "rumbel_alerta");

    // The list changes under the pop-up.
    Login("CARLA", 0);
    painel.MontaX();
    // Puts the button exactly beneath the pop-up, so that the click below has something to fall
    // through to.
    trabalho.setGeometry(alerta->geometry());
    painel.VerificaMensagem();
    ClicaNoAlerta();
    EXPECT_EQ(cliques, 1) << "that click was meant for what the pop-up has just covered";
    EXPECT_FALSE(TRumbelDialogo::Aberto("Ana"));
    // Whatever the first click left waiting for deletion goes now, before the panel looks for
    // messages again and the next click searches for a pop-up.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    painel.VerificaMensagem();
    // The earlier click came right after the pop-up appeared and was passed on to the button.
    // After half a second the same click counts as meant for the pop-up and opens the chat.
    QTest::qWait(500);
    ClicaNoAlerta();
    EXPECT_TRUE(FormAberto<TRumbelDisplay>()) << "a double click's second press would reach the field below";
    ASSERT_TRUE(EsperaAte([] { return TRumbelDialogo::Aberto("Ana") != nullptr; }));
    EXPECT_TRUE(EsperaAte([] { return !FormAberto<TRumbelDisplay>(); }));
    EXPECT_EQ(Conversa(*TRumbelDialogo::Aberto("Ana")), " Ana [ Escreve em 15/03/2024 10:20:30 ]\nd'água <b>\n \n");
    // Reading moves the row instead of copying it: conversa is empty, and conversahst has the
    // message with the time of receipt.
    EXPECT_EQ(Valor("select count(*) from conversa"), "0");
    EXPECT_THAT(Linhas("select usuarioorigem,usuariodestino,datahorarecebido,assunto from conversahst"),
                ElementsAre("ANA|BRUNO|15/03/2024 10:20:30|d'água <b>"));

    painel.close();
    EXPECT_FALSE(TRumbelDialogo::Aberto("Ana"));
}

TEST_F(Mensageiro, ARenamedUserStaysOnePersonWithTheirMessages) {
    AtivaSessaoUsuario();
    TRumbelDialogo& deBruno = *TRumbelDialogo::Abre("BRUNO");
    // At another workstation ANA becomes ANINHA, and BRUNO becomes BETO.
    for (const auto& [antigo, novo] : {std::pair{"ANA", "ANINHA"}, {"BRUNO", "BETO"}}) {
        // Both tables change, as a rename elsewhere would leave them, while this session still
        // goes by the old name.
        Sql({"update vendedor set apelido=? where apelido=?", novo, antigo});
        Sql({"update usuario set usuario=? where usuario=?", novo, antigo});
    }
    // Addressed to the new name before the session knows of it. Only after the renewal on the next
    // line can the message be found as one for her.
    Sql("insert into conversa (usuarioorigem,usuariodestino,assunto) values ('BETO','ANINHA','oi')");
    RenovaSessaoUsuario();
    EXPECT_EQ(RemetenteEmEspera(), "BETO");
    EXPECT_THAT(Linhas("select usuario from usuario order by 1"), ElementsAre("ANINHA", "BETO"));
    TRobo robo;
    // Two refusals in this order: the chat opened under the old name has lost its partner, and the
    // check mark cannot be stored. Neither text may reach conversa, which is counted at the end.
    robo.Ok("[BRUNO] saiu do mensageiro").Ok("O caractere [✓] não pode ser gravado");
    Digita(deBruno, "Olá\n");
    ControleDe<TMemo>(*TRumbelDialogo::Abre("BETO"), "MemoDigitacao")->DefineTexto("Feito ✓");
    Clica(*TRumbelDialogo::Abre("BETO"), "Enviar");
    EXPECT_THAT(Linhas("select usuariodestino,assunto from conversahst"), ElementsAre("ANINHA|oi"));
    EXPECT_EQ(Valor("select count(*) from conversa"), "0");
}

TEST_F(Mensageiro, SomebodyDeletedWhileLoggedInIsGoneAndNobodyElse) {
    AtivaSessaoUsuario();
    Sql("delete from vendedor where apelido='ANA'");
    Sql("delete from usuario where usuario='ANA'");
    // The newcomer takes over the id of the deleted user, with a later date of inclusion. A
    // session that recognised its user by id alone would turn into his.
    Sql({"insert into vendedor (id_vendedor,apelido,inclusao) values (?,'DIEGO',now()+interval 1 day)",
         Variaveis.IdUsuario});
    RenovaSessaoUsuario();
    EXPECT_EQ(Variaveis.UsuarioAtivo, "ANA") << "the newcomer got her id, and not her session";
    EXPECT_EQ(Valor("select count(*) from usuario where usuario in ('ANA','DIEGO')"), "0");
}

TEST_F(Mensageiro, AnOpenChatTakesOnlyItsPartnersMessagesAndLosesNoneToAFailedFiling) {
    TRumbellUsuario& painel = Painel();
    TRumbelDialogo& dialogo = *TRumbelDialogo::Abre("bruno");
    // Names are compared without regard to case, so one partner has one window however the name
    // was written.
    EXPECT_EQ(TRumbelDialogo::Abre("BRUNO"), &dialogo);
    Chega("BRUNO", "primeira");
    Chega("CARLA", "de outra");
    Chega("Bruno", "segunda");
    // With the chat already open there is no pop-up; the check restores the minimised window
    // instead.
    dialogo.showMinimized();
    painel.VerificaMensagem();
    EXPECT_FALSE(FormAberto<TRumbelDisplay>());
    EXPECT_FALSE(dialogo.isMinimized());

    // Filing fails here after the messages were picked. All three must still count as not
    // received, or the two from BRUNO would be lost between the tables.
    Sql("create trigger recusa before insert on conversahst for each row signal sqlstate '45000'");
    Le(dialogo);
    EXPECT_EQ(Valor("select count(*) from conversa where datahorarecebido is null"), "3");
    Sql("drop trigger recusa");
    Le(dialogo);
    // Headings in the conversation begin with a space and message texts do not, so keeping the
    // lines that start with a word character leaves the texts alone.
    EXPECT_THAT(Conversa(dialogo).split('\n').filter(QRegularExpression("^\\w")), ElementsAre("primeira", "segunda"));
    EXPECT_THAT(Linhas("select assunto from conversa"), ElementsAre("de outra"));
    EXPECT_THAT(Linhas("select assunto from conversahst"), ElementsAre("primeira", "segunda"));
    Digita(dialogo, "Já vou ver\n");
    SalvaPng(dialogo, "rumbel_dialogo");

    Digita(dialogo, "Traga a nota");
    TRobo robo;
    // Answering no to the question keeps both the window and the unsent text.
    robo.Nao("descarta o que não foi gravado");
    Tecla(dialogo, Qt::Key_Escape);
    EXPECT_EQ(TRumbelDialogo::Aberto("BRUNO"), &dialogo);
    EXPECT_EQ(ControleDe<TMemo>(dialogo)->Texto(), "Traga a nota");
}

TEST_F(Mensageiro, AMessageWaitsForItsReaderWhoLeftTheChatOpenAtAnotherWorkstation) {
    TRumbellUsuario& painel = Painel();
    TRumbelDialogo& dialogo = *TRumbelDialogo::Abre("BRUNO");
    Chega("BRUNO", "Ligue ao banco");
    Le(dialogo);
    // A second pass over the same waiting row must not show it twice. The row stays in conversa
    // until the reader gives a sign of having been there, here by closing the chat with Escape.
    Le(dialogo);
    EXPECT_EQ(Conversa(dialogo).count("Ligue ao banco"), 1);
    EXPECT_EQ(RemetenteEmEspera(), "BRUNO") << "where she is now, nothing would announce it";
    painel.VerificaMensagem();
    EXPECT_FALSE(FormAberto<TRumbelDisplay>());
    Chega("CARLA", "Oi");
    painel.VerificaMensagem();
    EXPECT_TRUE(EsperaAte([] { return FormAberto<TRumbelDisplay>() != nullptr; })) << "the one on show hides no other";

    Tecla(dialogo, Qt::Key_Escape);
    EXPECT_THAT(Linhas("select assunto from conversahst"), ElementsAre("Ligue ao banco"));
    EXPECT_EQ(RemetenteEmEspera(), "CARLA");
}

TEST_F(Mensageiro, AMessageCoversNoChatInWhichSomebodyWrites) {
    Login("CARLA", 5);
    TRumbellUsuario& painel = Painel();
    TRumbelDialogo& deBruno = *TRumbelDialogo::Abre("BRUNO");
    TRumbelDialogo& deCarla = *TRumbelDialogo::Abre("CARLA");
    Ativa(deCarla);
    Chega("BRUNO", "Quanto ganha a Carla?");
    // CARLA's chat is the active window, so the message for the other chat is held back and left
    // to the pop-up. Clicking that brings BRUNO's chat forward, and only then is the text shown.
    Le(deBruno);
    EXPECT_EQ(Conversa(deBruno), "") << "the answer to what is on top would go to CARLA";
    painel.VerificaMensagem();
    ASSERT_TRUE(EsperaAte([] { return FormAberto<TRumbelDisplay>() != nullptr; }));

    QTest::qWait(500);
    ClicaNoAlerta();
    EXPECT_TRUE(EsperaAte([&] { return Conversa(deBruno).contains("Quanto ganha a Carla?"); }));
    EXPECT_EQ(QApplication::activeWindow(), &deBruno);
}

TEST_F(Mensageiro, AMessageCoversNoButtonOrCellThatWouldGetTheAnswerToIt) {
    TRumbellUsuario& painel = Painel();
    TRumbelDialogo& dialogo = *TRumbelDialogo::Abre("BRUNO");
    // The chat's centre serves twice: the working window is moved there to overlap the chat, and
    // later the pointer is placed there.
    const QPoint centro = dialogo.frameGeometry().center();
    TDataset titulos;
    // One row in memory is enough to give the grid a cell that can hold the focus.
    titulos.AbreEmMemoria(LeSql("select 'NF1' documento,100 valor"));
    TGrade grade(titulos);
    QPushButton nao("Não");
    for (QWidget* controle : std::initializer_list<QWidget*>{&nao, &grade}) {
        TForm janela("Em uso");
        janela.Monta({controle});
        Ativa(janela);
        controle->setFocus();
        janela.move(centro);
        // The two texts differ so that the second turn cannot be satisfied by the first message:
        // \"Posso?\" does not occur in \"Posso mandar a proposta?\".
        const QString recado = controle == &nao ? "Posso mandar a proposta?" : "Posso?";
        Chega("BRUNO", recado);
        Le(dialogo);
        EXPECT_FALSE(Conversa(dialogo).contains(recado));
        painel.VerificaMensagem();
        EXPECT_TRUE(EsperaAte([] { return FormAberto<TRumbelDisplay>() != nullptr; }));

        // Now the window begins 120 pixels to the left of the chat and 80 above it, so that its
        // control shows while the chat lies over the rest. Only the pointer still stands in the
        // way.
        janela.move(dialogo.pos() - QPoint(120, 80));
        QCursor::setPos(centro);
        Le(dialogo);
        EXPECT_FALSE(Conversa(dialogo).contains(recado)) << "a click on what lies there would go to the chat";
        QCursor::setPos(0, 0);
        Le(dialogo);
        EXPECT_TRUE(Conversa(dialogo).contains(recado)) << "the chat hides only the rest of the window";
        // The button and the grid are locals that outlive the window. Taken out of it here, they
        // are not deleted as its children when it goes at the end of the turn.
        controle->setParent(nullptr);
    }
}

TEST_F(Mensageiro, AMessageThatComesToAnOpenChatLeavesTheKeyboardToWhoeverTypes) {
    /// On some desktops a window that is raised takes the keyboard.
    struct TSubidas : QObject {
        // Counts the changes of stacking order and returns false, so that the chat still gets the
        // events it would get without the filter.
        bool eventFilter(QObject*, QEvent* evento) override {
            Total += evento->type() == QEvent::ZOrderChange;
            return false;
        }
        int Total = 0;
    } subidas;
    TForm trabalho("Contas a Receber");
    trabalho.Monta({new TEdit});
    TRumbelDialogo& dialogo = *TRumbelDialogo::Abre("BRUNO");
    trabalho.move(0, 0);
    Ativa(trabalho);
    // Opening and activating the windows changes their order too. The filter goes in after that
    // has settled, so that just the changes caused by reading are counted.
    QTest::qWait(200);
    dialogo.installEventFilter(&subidas);
    Chega("BRUNO", "Posso?");
    Le(dialogo);
    EXPECT_TRUE(Conversa(dialogo).contains("Posso?"));
    EXPECT_EQ(subidas.Total, 0);
    dialogo.removeEventFilter(&subidas);
}

TEST_F(Mensageiro, AChatStaysAboveAllButWhereSomebodyWrites) {
    Login("CARLA", 5);
    // Asks the native window for the flag and not the widget, because the native window is what
    // the desktop keeps on top.
    const auto acima = [](const TRumbelDialogo& chat) {
        return chat.windowHandle()->flags().testFlag(Qt::WindowStaysOnTopHint);
    };
    TRumbelDialogo& deBruno = *TRumbelDialogo::Abre("BRUNO");
    TForm trabalho("Contas a Receber"), lista("Empresas do Grupo");
    for (TForm* janela : {&trabalho, &lista}) janela->Monta({new TEdit});
    trabalho.move(0, 0);
    Ativa(trabalho);
    EXPECT_TRUE(acima(deBruno));
    // Laid over the chat's centre, the second form has its field where the chat would cover it.
    // The first form, in the corner, left the chat on top.
    lista.move(deBruno.frameGeometry().center());
    Ativa(lista);
    EXPECT_TRUE(EsperaAte([&] { return !acima(deBruno); })) << "what is typed there could not be seen";
    lista.close();
    Ativa(trabalho);
    EXPECT_TRUE(EsperaAte([&] { return acima(deBruno); }));

    TRumbelDialogo& deCarla = *TRumbelDialogo::Abre("CARLA");
    // CARLA's chat is the last one used before the work window comes back, so it keeps its place
    // on top and BRUNO's gives way. Closing hers and using his reverses that.
    Ativa(deCarla);
    Ativa(trabalho);
    EXPECT_TRUE(EsperaAte([&] { return !acima(deBruno); })) << "whoever comes back to CARLA would write to BRUNO";
    EXPECT_TRUE(acima(deCarla));
    deCarla.close();
    Ativa(deBruno);
    EXPECT_TRUE(EsperaAte([&] { return acima(deBruno); }));
}

TEST_F(Mensageiro, ADistributionReachesEachTickedUserOnceOrNobody) {
    Login("BRUNO");
    Login("CARLA");
    // CARLA and BRUNO have two rows apiece, one of them without a heartbeat. Both must be listed
    // once, and as on line.
    Login("CARLA", 2);
    Login("D'AVILA");
    Login("MARIANA");
    Login("QUILAR ROBO", 1);
    TRumbelDialogo& dialogo = *TRumbelDialogo::Abre("BRUNO");
    Digita(dialogo, "Reunião");
    Clica(dialogo, "Distribuir");
    // Those on line are ticked beforehand, the latest heartbeat first: Carla with 2 seconds, then
    // Bruno with 5.
    EXPECT_THAT(ControleDe<TListaMarcavel>(dialogo, "CbOnLine")->Marcados(), ElementsAre("Carla", "Bruno"));
    SalvaPng(dialogo, "rumbel_distribuir");
    Clica(dialogo, "Marcar Todos");

    // The refusal strikes the last of the four recipients, when the other three rows are already
    // written. Those must be undone with it.
    Sql("create trigger recusa before insert on conversa for each row "
        "if new.usuariodestino='Mariana' then signal sqlstate '45000'; end if");
    TRobo robo;
    robo.Ok("Erro");
    Clica(dialogo, "Enviar");
    // One comparison covers two things: a count of 0 followed by an empty conversation gives
    // \"0\", and a leftover row or line on screen would change it.
    EXPECT_EQ(Valor("select count(*) from conversa") + Conversa(dialogo), "0");

    Sql("drop trigger recusa");
    Clica(dialogo, "Enviar");
    EXPECT_THAT(Linhas("select usuariodestino,assunto from conversa"),
                ElementsAre("Carla|Reunião", "Bruno|Reunião", "D'AVILA|Reunião", "Mariana|Reunião"));
    EXPECT_FALSE(dialogo.PainelAberto());
    EXPECT_TRUE(ControleDe<TMemo>(dialogo)->Vazio());

    const QString antes = Conversa(dialogo);
    Clica(dialogo, "Distribuir");
    // The first send has no text, the second has text but nobody ticked. In both cases the panel's
    // conversation and the table stay as they were.
    robo.Ok("escreva antes a mensagem").Ok("marque quem deve receber");
    Clica(dialogo, "Enviar");
    ControleDe<TMemo>(dialogo)->DefineTexto("Adiada");
    Clica(dialogo, "Desmarcar Todos");
    Clica(dialogo, "Enviar");
    EXPECT_EQ(ControleDe<TMemo>(dialogo)->Texto(), "Adiada");
    EXPECT_EQ(Conversa(dialogo), antes);
    EXPECT_EQ(Valor("select count(*) from conversa"), "4");

    // MARIANA is away and so not ticked. The conversation names those who did get the message, or
    // her own chat would suggest that she had it.
    TRumbelDialogo& comAusente = *TRumbelDialogo::Abre("MARIANA");
    Digita(comAusente, "Quem está aí");
    Clica(comAusente, "Distribuir");
    Clica(comAusente, "Enviar");
    EXPECT_TRUE(Conversa(comAusente).contains("Para Carla, Bruno:\nQuem está aí")) << "she does not get it";
}

TEST_F(Mensageiro, NobodyWritesToSomebodyWhoHasJustLeft) {
    Login("CARLA");
    // Two ways to have left: a dismissal date, and an emptied direitosenha. Either removes the
    // person from the list even though a row in usuario remains.
    Sql("update vendedor set demissao=now() where apelido='BRUNO'");
    Sql("update vendedor set direitosenha='' where apelido='CARLA'");
    EXPECT_TRUE(LeColegas().empty());
    TRobo robo;
    for (const char* saiu : {"BRUNO", "CARLA"}) {
        TRumbelDialogo& dialogo = *TRumbelDialogo::Abre(saiu);
        robo.Ok("saiu do mensageiro");
        Digita(dialogo, "Oi\n");
        // The refused text is still there to be copied, without the Enter that tried to send it.
        EXPECT_EQ(ControleDe<TMemo>(dialogo)->Texto(), "Oi");
    }
}

TEST_F(Mensageiro, TheLatestHeartbeatDecidesWhoIsOnLine) {
    // The limit lies between these figures: 181 seconds still count as on line and 182 do not.
    // MARIANA's second row, without a heartbeat, must not hide her valid one.
    Login("CARLA", 182);
    Login("MARIANA");
    Login("MARIANA", 181);
    Login("ABEL");
    // Only the picture with sides of 32 pixels is expected back as a photo; the one of 48 is not.
    for (const auto& [apelido, lado] : {std::pair{"BRUNO", 48}, {"MARIANA", 32}}) {
        QImage foto(lado, lado, QImage::Format_RGB32);
        foto.fill(Qt::darkCyan);
        Sql({"update usuario set foto32x32=? where usuario=?", ComoJpeg(foto), apelido});
    }
    TRumbellUsuario& painel = Painel();
    SalvaPng(painel, "rumbel_painel");
    QStringList lista;
    for (const TColega& colega : LeColegas())
        lista << colega.Apelido + (colega.OnLine() ? " on" : "") + (colega.Foto.isNull() ? "" : " foto");
    EXPECT_THAT(lista, ElementsAre("BRUNO on", "MARIANA on foto", "ABEL", "CARLA"));
    EXPECT_EQ(Valor("select idfoto22 from usuario where usuario='BRUNO'"), "8");

    // ANA's row is released by a later login, and her next heartbeat takes it back.
    FixaRelogio(HojeDoTeste, {10, 30, 0});
    PassaPara("BRUNO");
    AtivaSessaoUsuario();
    PassaPara("ANA");
    const auto ana = [] { return Linhas("select sistema,dataatividade from usuario where usuario='ANA'"); };
    RenovaSessaoUsuario();
    EXPECT_THAT(ana(), ElementsAre("COBRANCA|15/03/2024 10:30:00"));
    RegistraLogoff();
    EXPECT_THAT(ana(), ElementsAre("|"));
    // The panel's check also renews the heartbeat, so the row that the logoff emptied is filled
    // again while she still works here.
    painel.VerificaMensagem();
    EXPECT_THAT(ana(), ElementsAre("COBRANCA|15/03/2024 10:30:00")) << "she logged off at another workstation only";
}

TEST_F(Mensageiro, NobodyTakesTheRowOfAColleagueUnderThePointer) {
    Login("CARLA", 60);
    TRumbellUsuario& painel = Painel();
    auto* colegas = ControleDe<QListWidget>(painel, "Tree");
    // Rebuilds the list before it is read, so a call shows what the next refresh would put on the
    // screen.
    const auto nomes = [&] {
        painel.MontaX();
        QStringList nomes;
        for (int i = 0; i < colegas->count(); ++i) nomes << colegas->item(i)->text();
        return nomes;
    };
    EXPECT_THAT(nomes(), ElementsAre("Bruno", "Carla"));
    Sql("update usuario set dataatividade=now() where usuario='CARLA'");
    Login("DIEGO", 2);
    // Sets by hand what Qt sets while the pointer is over a widget. With it, known rows keep their
    // places and newcomers go to the end; without it the order is by heartbeat again: 0, 2 and 5
    // seconds.
    colegas->setAttribute(Qt::WA_UnderMouse);
    EXPECT_THAT(nomes(), ElementsAre("Bruno", "Carla", "Diego"));
    colegas->setAttribute(Qt::WA_UnderMouse, false);
    EXPECT_THAT(nomes(), ElementsAre("Carla", "Diego", "Bruno"));
}

TEST_F(Mensageiro, ItsButtonShowsWorkHandedOnSinceTheActivitiesWereOpened) {
    TRumbellUsuario& painel = Painel();
    // The first click opens the activities with nothing in them. The second finds that window
    // already open and has to read it again.
    Clica(painel, "Comunicação Interna");
    Sql("insert into atendcli (numero,responsavel,inicio) values ('AT-1','ANA',now())");
    Sql("insert into andamat (numero,atendente) values ('AT-1','ANA')");
    Clica(painel, "Comunicação Interna");
    EXPECT_THAT(FormAberto<TOstrelaOrganizerGestaoAtividade>()->windowTitle().toStdString(),
                testing::StartsWith(" 1 Atividade(s)"));
}

TEST_F(Mensageiro, ThePanelCanBeMinimisedButNotClosed) {
    TRumbellUsuario& painel = Painel();
    Tecla(painel, Qt::Key_Escape);
    QCloseEvent doSistema;
    // A close from the window system is spontaneous, while close() in the program is not; only the
    // former is turned into minimising. notify is called directly because sendEvent would clear
    // the mark.
    QSpontaneKeyEvent::setSpontaneous(&doSistema);
    qApp->notify(&painel, &doSistema);
    EXPECT_TRUE(painel.isVisible() && painel.isMinimized());
    painel.showNormal();

    auto* colegas = ControleDe<QListWidget>(painel, "Tree");
    colegas->setCurrentRow(0);
    // The list is rebuilt between selecting and pressing Enter, and the selection has to survive
    // that for the right chat to open.
    painel.MontaX();
    Tecla(painel, Qt::Key_Return);
    EXPECT_TRUE(TRumbelDialogo::Aberto("BRUNO"));
    EXPECT_TRUE(painel.isMinimized());
    Login("CARLA", 5);
    MostraRumbellUsuario();
    EXPECT_FALSE(painel.isMinimized());
    EXPECT_TRUE(EsperaAte([&] { return colegas->count() == 2; })) << "it came back with who was there before";

    // One that leaves it in sight opens one that does not.
    TForm ponto("Ponto"), folha("Folha");
    ponto.move(0, 0);
    ponto.resize(100, 100);
    folha.setWindowState(Qt::WindowMaximized);
    TRobo robo;
    // The step runs while the small window is open, and it opens the maximised one inside it. The
    // panel must go away for the inner window and come back when both are closed.
    robo.Janela("Ponto", [&](QWidget&) {
        EXPECT_FALSE(painel.isMinimized());
        folha.Executa();
    });
    robo.Janela("Folha", [&](QWidget&) { EXPECT_TRUE(EsperaAte([&] { return painel.isMinimized(); })); });
    ponto.Executa();
    EXPECT_TRUE(EsperaAte([&] { return !painel.isMinimized(); }));

    TForm cadastro("Clientes");
    // The form begins 300 pixels to the left of the panel. With a width of 200 it ends 100 short
    // of it, with 400 it covers 100 of it. The narrow case comes first, since the wide one
    // minimises the panel.
    cadastro.move(painel.frameGeometry().topLeft() - QPoint(300, 0));
    for (const int largura : {200, 400}) {
        cadastro.resize(largura, 200);
        RecolheMensageiro(cadastro);
        EXPECT_EQ(painel.isMinimized(), largura > 300);
    }
}

}  // namespace
}  // namespace torvic
