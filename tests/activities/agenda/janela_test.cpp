/*
 * Drives the visit agenda window the way a user does, with clicks, keys and typed text, and checks
 * what then stands in the grid, the side panel, the message boxes and the database. The fixture's
 * constructor stores three visits in the week of 11 to 17 May 2026, and Abre() opens the window on
 * that week, so rows inserted before Abre() are part of the first load and rows inserted after it
 * play the colleague at another workstation. Answers to dialogs are queued in robo_ before the
 * action that raises them. The clock stands at Friday 15/03/2024 10:20:30 unless a test moves it,
 * which is where the 10:20 of new visits comes from.
 */
#include <QApplication>
#include <QTest>

#include "activities/agenda/agenda_visita.h"
#include "activities/agenda/grade_semana.h"
#include "activities/agenda/listagem.h"
#include "activities/organizador/equipe.h"
#include "common/dialogs/f3_janela.h"
#include "common/sessao/alcance.h"
#include "common/sessao/listas.h"
#include "core/navegacao.h"
#include "platform/report/leiaute/paginacao.h"
#include "platform/widgets/painel.h"
#include "reports/textos.h"
#include "reports/visor/visor.h"
#include "support/gestos_grade.h"
#include "support/impressao/impresso.h"
#include "support/robo.h"

namespace torvic {
namespace {

class AgendaDeVisitas : public TTesteDeAtividades {
protected:
    AgendaDeVisitas() {
        // The client goes into cliente and the prospect into clipot, while MAR gets a visit but is
        // put in neither table. Tests tell the first two apart by "Rua A" and "Bia".
        Sql("insert into cliente (fantasia,apelido,endereco) values ('PADARIA CENTRAL','Zé','Rua A')");
        Sql("insert into clipot (fantasia,apelido) values ('LOJA SOL','Bia')");
        // Two starts carry 30 seconds that the window never shows: 09:00:30 appears as 09:00. The
        // first test reads 09:00:30 back after a save, so a window that stored what it displays
        // would fail there.
        Sql("insert into agenda (vendedor,fantasia,datainicio,observacao) values "
            "('BRUNO LIMA','PADARIA CENTRAL','2026-05-11 09:00:30','Cobrar'),"
            "('BRUNO LIMA','LOJA SOL','2026-05-13 09:00:30','Conhecer'),('BRUNO LIMA','MAR','2026-05-14 08:00','')");
    }

    // Asks for the front anew in each round, because the loop ends only when deleting a form also
    // takes it off the list. The body runs before the members are destroyed, so robo_ still exists
    // while the forms go.
    ~AgendaDeVisitas() override {
        while (!FormsAbertos().empty()) delete FormsAbertos().front();
    }

    // Besides choosing the week, the day typed here places the cursor: 13/05/2026 is a Wednesday,
    // so the grid starts on CliQua. Tests that press Insert or Incluir without clicking a cell
    // first depend on that.
    static void Abre() {
        TAgendaVisita::AgendaExecutar("BRUNO LIMA");
        Janela().showNormal();
        Janela().resize(1280, 700);
        Preenche(Campo("Escolher dia"), "13052026");
        Clica(Janela(), "Montar");
    }

    // Needs an open agenda, since it dereferences whatever FormAberto finds. A test that expects
    // the window to be gone asks FormAberto itself.
    static TForm& Janela() { return *FormAberto<TAgendaVisita>(); }
    // Accepts a visible label such as "Endereço" as well as a component name such as
    // "EdObservacao"; the tests use whichever the field has.
    static QWidget* Campo(const QString& nome) { return ControleDe(Janela(), nome); }
    static TGrade* Grade() { return ControleDe<TGrade>(Janela(), "DbgAgenda"); }

    /// Types into the list that the focused field has dropped.
    static void Escolhe(const QString& texto) {
        // A failed ASSERT leaves only this helper, not the test, and compiles only because the
        // helper returns void. Without the check a list that failed to drop would be a null
        // dereference on the next line.
        ASSERT_TRUE(QApplication::activePopupWidget());
        Digita(*QApplication::activePopupWidget(), texto + "\n");
    }

    // Holds the expected dialogs in order, each with a part of its text and the button to press.
    // Queue them before the click or key that raises them, because the answer is needed while that
    // action is still running.
    TRobo robo_;
};

TEST_F(AgendaDeVisitas, TheCellsFollowConfirmationConclusionAndCancellation) {
    Abre();
    // Columns 0 and 1 are taken by person and hour, so the seven days are columns 2 to 8, Monday
    // to Sunday.
    EXPECT_EQ(Grade()->Colunas()[2]->Titulo() + Grade()->Colunas()[8]->Titulo(), "Seg 11/05/2026Dom 17/05/2026");
    // Three visits fill two rows, as both 09:00 visits share one. The 09:00 row comes first until
    // the title is clicked; after that 08:00 is row 0 and 09:00 is row 1, which the row numbers
    // below rely on.
    EXPECT_EQ(TextosDaColuna(Grade(), "hora"), (QStringList{"09:00", "08:00"}));
    ClicaTitulo(Grade(), "hora");
    EXPECT_EQ(TextosDaColuna(Grade(), "CliQua"), (QStringList{"", "LOJA SOL"}));

    DuploClique(Grade(), 1, "CliSeg");
    EXPECT_EQ(TextoDoControle(Campo("Endereço")), "Rua A");
    SalvaPng(Janela(), "agenda_visita");
    Clica(Janela(), "Confirmado");
    // Moves the cursor off the visit before its colour is read.
    ClicaCelula(Grade(), 0, "CliDom");
    EXPECT_EQ(Grade()->Celula(1, "CliSeg").Fundo, CorDeConfirmada);

    DuploClique(Grade(), 1, "CliQua");
    EXPECT_EQ(TextoDoControle(Campo("Contato")), "Bia");
    DuploClique(Campo("Fim Visita ( Duplo Click )"));
    // Lets whatever the double click has queued run, so that the end is filled in before Gravar is
    // pressed.
    QCoreApplication::processEvents();
    // The first Gravar has an end but no conclusion and is refused. The text window queued next
    // opens only with the click on "Conclusão do agendamento", and the second Gravar then goes
    // through.
    robo_.Ok("sem descrever a Conclusão");
    Clica(Janela(), "Gravar");
    robo_.Janela<TVisualizar>([](TVisualizar& visor) {
        Digita(visor, "Fechou");
        Clica(visor, "Salvar");
    });
    Clica(Janela(), "Conclusão do agendamento");
    Foco(Campo("EdObservacao"));
    Digita(Janela(), "\nVoltar já");
    Clica(Janela(), "Siga");
    Clica(Janela(), "Gravar");
    // The end is the test clock's time although the visit is planned for 2026. The typed line
    // break is stored as \r\n, after the text that was there already.
    EXPECT_EQ(Linhas("select datainicio,datafim,observacao,conclusao from agenda where fantasia='LOJA SOL'"),
              QStringList{"13/05/2026 09:00:30|15/03/2024 10:20:30|Conhecer\r\nVoltar já|Fechou"});
    ClicaCelula(Grade(), 0, "CliDom");
    EXPECT_EQ(Grade()->Celula(1, "CliQua").Fundo, CorDeConcluida);
    SalvaPng(Janela(), "agenda");

    DuploClique(Grade(), 1, "CliQua");
    EXPECT_FALSE(Campo("EdVendedor")->isEnabled());
    // A concluded visit no longer lets its person be changed, yet it can still be cancelled. The
    // question names client, person, weekday and start to the minute.
    robo_.Sim("cancelar o Agendamento de [LOJA SOL] ?\n\nBRUNO LIMA, Quarta, 13/05/2026 09:00")
        .Ok("realizado com sucesso.");
    Clica(Janela(), "Excluir");
    // Both rows outlive the cancellation, because the 08:00 row still holds MAR and the 09:00 row
    // still holds PADARIA CENTRAL.
    EXPECT_EQ(TextosDaColuna(Grade(), "CliQua"), (QStringList{"", ""}));
}

TEST_F(AgendaDeVisitas, AClickIsForTheVisitThatWasOnTheScreen) {
    Abre();
    Grade()->viewport()->repaint();
    const QModelIndex naPadaria = Grade()->model()->index(0, Grade()->IndiceColuna("CliSeg"));
    // The point is measured while PADARIA CENTRAL is painted there. RIO, at 07:00 on the same
    // Monday, then joins the week, and no repaint is requested between Montar and the double
    // click. The click must open what the user was looking at, recognised by "Rua A", and not what
    // the new data holds at that row.
    const QPoint lugar = Grade()->visualRect(naPadaria).center();
    Sql("insert into agenda (vendedor,fantasia,datainicio) values ('BRUNO LIMA','RIO','2026-05-11 07:00')");
    Clica(Janela(), "Montar");
    DuploClique(Grade()->viewport(), lugar);
    EXPECT_EQ(TextoDoControle(Campo("Endereço")), "Rua A");
}

TEST_F(AgendaDeVisitas, ACancellationTellsWhatElseWasBilledForTheVisit) {
    Sql("update agenda set vendagerada='AT-00000009/a0' where fantasia='LOJA SOL'");
    // Four titles belong to the visit's activity: F01 and F02 in recpag, F04 in hstconta and F03
    // in hstcobra. Only F01 and F02 have a boleto, 101 and 102.
    Sql("insert into recpag (tipo,documento,id_titulo) values ('2','AT-00000009/a0-F01',1),"
        "('2','AT-00000009/a0-F02',2)");
    Sql("insert into hstconta (tipo,documento,id_titulo) values ('4','AT-00000009/a0-F04',4)");
    Sql("insert into hstcobra (documento,id_titulo) values ('AT-00000009/a0-F03',3)");
    Sql("insert into fatotitulo (id_titulo,fato,numero) values (1,'E','101'),(2,'E','102')");
    Abre();
    DuploClique(Grade(), 0, "CliQua");
    // The messages follow from those titles. F01 goes with the visit, so its boleto 101 is the one
    // mentioned; F02 and F04 stay and are listed; F03 is reported last, as part of a parcelamento.
    // The activity's number appears in capitals, the titles as they are stored.
    robo_.Sim("cancelar o Agendamento de [LOJA SOL]")
        .Ok("inclusive Financeiro associado.\n\nEle tinha o boleto número 101, que o cliente ainda pode pagar")
        .Ok("ainda há lançamentos de [AT-00000009/A0]: AT-00000009/a0-F02, AT-00000009/a0-F04. Veja se continuam "
            "valendo !!!\n\nSe eles pagam a visita que for marcada no lugar desta, ponha nela só o valor que falta")
        .Ok("já entraram em um parcelamento");
    Clica(Janela(), "Excluir");
}

TEST_F(AgendaDeVisitas, AVisitIsBookedFromTheKeyboardAndKeptUntilItIsWritten) {
    Abre();
    ClicaCelula(Grade(), 0, "CliQui");
    Tecla(Janela(), Qt::Key_Insert);
    // Enter with nothing typed chooses no client, and the same list must still be open to take
    // "loj". After the client comes the person, and then the start has the focus.
    Escolhe("");
    Escolhe("loj");
    Escolhe("bru");
    EXPECT_EQ(Janela().ControleAtivo(), Campo("Data / Hora Ínicio"));
    // The day comes from the clicked column, Thursday the 14th, and the hour from the clock.
    EXPECT_EQ(TextoDoControle(Janela().ControleAtivo()), "14/05/2026 10:20");
    EXPECT_EQ(TextoDoControle(Campo("Contato")), "Bia");
    // MAR already has BRUNO LIMA at 08:00 on that Thursday, so the same start is refused as a
    // duplicate and the panel stays open with what was typed.
    Preenche(Janela().ControleAtivo(), "140520260800");
    robo_.Ok("para [BRUNO LIMA] no dia e horário [14/05/2026 08:00:00] não é possível Duplicar !!!");
    Clica(Janela(), "Gravar");

    Preenche(Campo("Data / Hora Ínicio"), "140520261500");
    // Esc on a changed panel offers to save. Answering yes runs the same checks as Gravar, so the
    // empty observation is refused; the focus must land in that field, as the next line types
    // without choosing one.
    robo_.Sim("deseja gravar").Ok("sem descrever a Observação");
    Tecla(Janela(), Qt::Key_Escape);
    Digita(Janela(), "Proposta");
    robo_.Sim("Novo Agendamento de [LOJA SOL]");
    Clica(Janela(), "Gravar");
    EXPECT_FALSE(Janela().PainelAberto());
    EXPECT_EQ(TextosDaColuna(Grade(), "CliQui"), (QStringList{"", "MAR", "LOJA SOL"}));

    DuploClique(Grade(), 2, "CliQui");
    QString aberta;
    // Replaces the jump to the organizer by a note of what it would have opened. Being found in
    // concluid is what must turn the same number into an archived one.
    Navegacao.AbreOrganizador = [&](const TAberturaOrganizador& abertura) {
        aberta = abertura.Numero + (abertura.Concluidas ? " archived" : "");
    };
    Clica(Janela(), "Documento Associado");
    EXPECT_EQ(aberta, numero_.toUpper());
    Sql({"insert into concluid (numero) values (?)", numero_});
    Clica(Janela(), "Documento Associado");
    EXPECT_EQ(aberta, numero_.toUpper() + " archived");
    Sql("delete from concluid");
    Preenche(Campo("Data / Hora Ínicio"), "150520261500");
    robo_.Sim("Novo Agendamento");
    // Books a copy and leaves the original: 15:00 on Thursday and 15:00 on Friday then share row
    // 2, hence the name twice.
    Clica(Janela(), "Incluir Novo");
    EXPECT_EQ(Grade()->Celula(2, "CliQui").Texto + Grade()->Celula(2, "CliSex").Texto, "LOJA SOLLOJA SOL");

    // A double click on a free cell takes the person without asking, so the client is the only
    // list to answer, unlike after Insert.
    DuploClique(Grade(), 0, "CliDom");
    Escolhe("pad");
    EXPECT_EQ(TextoDoControle(Janela().ControleAtivo()), "17/05/2026 10:20");
    // Clicking elsewhere leaves the panel just as Esc does. With "no" the unsaved visit is dropped
    // and the panel closes.
    robo_.Nao("deseja gravar");
    ClicaCelula(Grade(), 0, "vendedor");
    EXPECT_FALSE(Janela().PainelAberto());
}

TEST_F(AgendaDeVisitas, ANewVisitIsOnTheDayForWhichTheWeekIsShownUnlessAnotherIsClicked) {
    const auto escolhido = [] { return Grade()->CampoAtual()->Nome(); };
    Abre();
    EXPECT_EQ(escolhido(), "CliQua");
    ClicaCelula(Grade(), 0, "CliSex");
    Clica(Janela(), "Refresh");
    EXPECT_EQ(escolhido(), "CliSex");
    // 17/05/2026 is a Sunday, and a Sunday calls up the week that follows, so the cursor goes to
    // Monday the 18th. 19/05/2026 is a Tuesday of that same week and simply gets its own column.
    for (const auto& [dia, coluna] : {std::pair{"17052026", "CliSeg"}, {"19052026", "CliTer"}}) {
        Preenche(Campo("Escolher dia"), dia);
        Clica(Janela(), "Montar");
        EXPECT_EQ(escolhido(), coluna);
    }
    Preenche(Campo("Escolher dia"), "03062026");
    Clica(Janela(), "Incluir");
    EXPECT_EQ(TextoDoControle(Campo("Data / Hora Ínicio")), "03/06/2026 10:20") << "typed, but not shown yet";
}

TEST_F(AgendaDeVisitas, ANewVisitIsForThePersonAndTheWeekChosenAboveAlsoBeforeTheirWeekIsShown) {
    Abre();
    Preenche(Campo("CbVendedor"), "CARLA DIAS");
    Preenche(Campo("Escolher dia"), "03062026");
    // The grid still shows May, where this column is Sunday the 17th. The column only gives the
    // weekday: the week is that of 03/06/2026, which starts on Monday 01/06 and so ends on Sunday
    // 07/06.
    DuploClique(Grade(), 0, "CliDom");
    Escolhe("pad");
    EXPECT_EQ(TextoDoControle(Campo("EdVendedor")), "CARLA DIAS");
    EXPECT_EQ(TextoDoControle(Campo("Data / Hora Ínicio")), "07/06/2026 10:20") << "that week's Sunday";
}

TEST_F(AgendaDeVisitas, TheQuestionBeforeANewVisitTellsWhoGoesWhenAndADayThatIsOver) {
    Abre();
    DuploClique(Grade(), 0, "CliDom");
    Escolhe("pad");
    DefineTextoDoControle(Campo("EdObservacao"), "Proposta");
    // With the clock at 15/03/2024 10:20, the 14th is over and gets the warning. 09:00 on the 15th
    // is past as an hour but not as a day, so the question comes without it. Each "no" leaves the
    // panel open for the next value.
    for (const auto& [inicio, pergunta] :
         {std::pair{"140320241500", "BRUNO LIMA, Quinta, 14/03/2024 15:00\n\nEsse dia já passou"},
          {"150320240900", "Novo Agendamento de [PADARIA CENTRAL] ?\n\nBRUNO LIMA, Sexta, 15/03/2024 09:00"}}) {
        Preenche(Campo("Data / Hora Ínicio"), inicio);
        robo_.Nao(pergunta);
        Clica(Janela(), "Gravar");
    }
    EXPECT_FALSE(robo_.Vistas().last().contains("passou"));

    // 18:00 is still ahead of the clock's 10:20, so a visit cannot have ended then.
    Preenche(Campo("Fim Visita ( Duplo Click )"), "150320241800");
    robo_.Ok("esta visita ainda não terminou");
    Clica(Janela(), "Gravar");
}

TEST_F(AgendaDeVisitas, AVisitPutOffToADayThatIsOverOrOnWhichItsPersonIsAwayIsPointedOut) {
    Abre();
    DuploClique(Grade(), 0, "CliSeg");
    // The right day and month with the wrong year, 2023. The "no" must bring the cursor back to
    // the start field, so that it can be corrected at once.
    Preenche(Campo("Data / Hora Ínicio"), "110520231500");
    robo_.Nao("BRUNO LIMA, Quinta, 11/05/2023 15:00\n\nEsse dia já passou");
    Clica(Janela(), "Gravar");
    EXPECT_EQ(Janela().ControleAtivo(), Campo("Data / Hora Ínicio"));
    Preenche(Campo("Data / Hora Ínicio"), "120520261500");
    Clica(Janela(), "Gravar");
    EXPECT_EQ(Valor("select datainicio from agenda where fantasia='PADARIA CENTRAL'"), "12/05/2026 15:00:00");

    Sql("update vendedor set feriasinicio='2026-05-14',feriasfim='2026-05-15' where nome='BRUNO LIMA'");
    // The visit moved to Tuesday at 15:00 in the save above, so its row is looked up by hour. The
    // new day, 15/05, is the last day of the absence and still counts as one.
    DuploClique(Grade(), static_cast<int>(TextosDaColuna(Grade(), "hora").indexOf("15:00")), "CliTer");
    Preenche(Campo("Data / Hora Ínicio"), "150520261500");
    robo_.Nao("BRUNO LIMA não trabalha nesse dia");
    Clica(Janela(), "Gravar");
}

TEST_F(AgendaDeVisitas, AVisitWhoseConclusionIsWrittenIsOfferedToBeConcludedUnlessItIsPutOff) {
    Abre();
    // Looks for the visit in row 0 of the given day, so it fits only the 09:00 visits. Without a
    // third argument the start stays as it was.
    const auto grava = [](const char* dia, const QString& conclusao, const QString& inicio = {}) {
        DuploClique(Grade(), 0, dia);
        DefineTextoDoControle(Campo("EdConclusao"), conclusao);
        if (!inicio.isEmpty()) Preenche(Campo("Data / Hora Ínicio"), inicio);
        Clica(Janela(), "Gravar");
    };
    // The first two visits in the order of insertion: PADARIA CENTRAL, then LOJA SOL.
    const auto fins = [] { return Linhas("select datafim from agenda order by recno limit 2"); };
    robo_.Nao("Conclui agora o Agendamento de [LOJA SOL]");
    grava("CliQua", "Ausente");
    // No answer is queued here: a conclusion saved together with a new start means the visit was
    // put off, so the offer to conclude it must not come.
    grava("CliQua", "Ausente, voltar dia 15", "150520260900");
    EXPECT_EQ(fins(), (QStringList{"", ""}));
    robo_.Sim("a conclusão foi escrita, mas o fim está em branco");
    grava("CliSeg", "Vendido");
    EXPECT_EQ(fins(), (QStringList{"15/03/2024 10:20:30", ""}));

    DuploClique(Grade(), static_cast<int>(TextosDaColuna(Grade(), "hora").indexOf("08:00")), "CliQui");
    DefineTextoDoControle(Campo("EdConclusao"), "Voltar dia 20");
    // Once with the visit's own start and once with another: in both cases a conclusion already
    // written would end up in a copy, so "Incluir Novo" is refused.
    for (const char* inicio : {"140520260800", "200520261500"}) {
        Preenche(Campo("Data / Hora Ínicio"), inicio);
        robo_.Ok("a conclusão que você escreveu é da visita que está aberta");
        Clica(Janela(), "Incluir Novo");
    }
    // Now the visit has an end, but the start field still says 20/05/2026 15:00. Gravar must ask
    // for the old start, 14/05/2026 08:00, and for the next visit to be booked separately.
    DuploClique(Campo("Fim Visita ( Duplo Click )"));
    QCoreApplication::processEvents();
    robo_.Ok("com o início que ela tinha, 14/05/2026 08:00, e inclua depois a próxima");
    Clica(Janela(), "Gravar");
}

TEST_F(AgendaDeVisitas, AClientWhoseNameAnotherCompanysBearsIsChosenByTheCompany) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    // Two clients now share one name: 80 of MATRIZ in "Rua A" and 90 of FILIAL in "Rua B". The
    // address shows which of them was taken.
    Sql("update cliente set id_cliente=80,empresa='MATRIZ'");
    Sql("insert into cliente (id_cliente,fantasia,empresa,endereco) values (90,'PADARIA CENTRAL','FILIAL','Rua B')");
    Abre();
    for (const bool daFilial : {true, false}) {
        // Both bookings start at 10:20 for the same person, so they need different days or the
        // second would be refused as a duplicate.
        ClicaCelula(Grade(), 0, daFilial ? "CliSex" : "CliSab");
        Tecla(Janela(), Qt::Key_Insert);
        // The company list opens because "pad" fits two clients of one name. Row 1 is FILIAL; Esc
        // leaves the choice at client 80.
        robo_.Janela<TF3AjudaSql>([&](TF3AjudaSql& janela) {
            EXPECT_EQ(TextosDaColuna(janela.DbgF3, "f3coluna1"), (QStringList{"MATRIZ", "FILIAL"}));
            daFilial ? DuploClique(janela.DbgF3, 1, "f3coluna1") : Tecla(janela, Qt::Key_Escape);
        });
        Escolhe("pad");
        Escolhe("bru");
        EXPECT_EQ(Janela().ControleAtivo(), Campo("Data / Hora Ínicio"));
        EXPECT_EQ(TextoDoControle(Campo("Endereço")), daFilial ? "Rua B" : "Rua A");
        Foco(Campo("EdObservacao"));
        Digita(Janela(), "Proposta");
        robo_.Sim("Novo Agendamento de [PADARIA CENTRAL]");
        Clica(Janela(), "Gravar");
    }
    const auto visitados = [] {
        return Linhas("select id_cliente from agenda where observacao='Proposta' order by recno");
    };
    EXPECT_EQ(visitados(), (QStringList{"90", "80"}));

    // Whoever changes their mind leaves the visit as it was.
    Sql("insert into cliente (id_cliente,fantasia) values (91,'ZEBRA')");
    DuploClique(Grade(), static_cast<int>(TextosDaColuna(Grade(), "hora").indexOf("10:20")), "CliSex");
    for (const char* nome : {"zeb", "pad"}) {
        // ZEBRA is unique and opens no company list, so only the way back to "pad" needs an
        // answer. Esc there must restore client 90, which the visit had, and not 80.
        if (nome[0] == 'p') robo_.Janela<TF3AjudaSql>([](TF3AjudaSql& janela) { Tecla(janela, Qt::Key_Escape); });
        Foco(Campo("EdCliente"));
        Escolhe(nome);
    }
    Clica(Janela(), "Gravar");
    EXPECT_EQ(visitados(), (QStringList{"90", "80"}));

    // Somebody who may not see the client would ring up the other one.
    Sql("insert into visiemp (apelido,descricao) values ('ANA','MATRIZ')");
    // ANA may now see MATRIZ only, so client 90 of FILIAL keeps its name in the panel but loses
    // its address.
    AtualizaAlcance();
    DuploClique(Grade(), static_cast<int>(TextosDaColuna(Grade(), "hora").indexOf("10:20")), "CliSex");
    EXPECT_EQ(TextoDoControle(Campo("EdCliente")), "PADARIA CENTRAL");
    EXPECT_EQ(TextoDoControle(Campo("Endereço")), "");

    // Renamed at another workstation, to tell the two apart, while the panel shows the old name.
    Sql("update cliente set fantasia='PADARIA B' where id_cliente=90");
    Sql("update agenda set fantasia='PADARIA B' where id_cliente=90");
    Preenche(Campo("Data / Hora Ínicio"), "150520261730");
    // The client is followed by its id 90, so the question and the copy use the new name although
    // the panel still shows the old one.
    robo_.Sim("Novo Agendamento de [PADARIA B]");
    Clica(Janela(), "Incluir Novo");
    EXPECT_EQ(visitados(), (QStringList{"90", "80", "90"}));
}

TEST_F(AgendaDeVisitas, AfterASaveItShowsVisitsAlsoOfWhoeverWasRenamedMeanwhile) {
    Abre();
    Sql("update vendedor set nome='BRUNO REIS' where nome='BRUNO LIMA'");
    Sql("update agenda set vendedor='BRUNO REIS'");
    DuploClique(Grade(), 0, "CliSeg");
    Preenche(Campo("Local"), "Loja");
    Clica(Janela(), "Gravar");
    // Nobody is called BRUNO LIMA any more, so the week of that name would be empty after the
    // save. The choice of person is cleared instead, and the visit stays in sight.
    EXPECT_TRUE(TextosDaColuna(Grade(), "CliSeg").contains("PADARIA CENTRAL"));
    EXPECT_EQ(TextoDoControle(Campo("CbVendedor")), "");
}

TEST_F(AgendaDeVisitas, ShowsTheWeekOfWhoeverWasRegisteredWhileItWasOpen) {
    Abre();
    Sql("insert into vendedor (id_vendedor,nome) values (14,'BRUNA REIS')");
    // The person was registered after the window had opened, so the list must be read again for
    // "bruna" to be completed to the full name.
    Foco(Campo("CbVendedor"));
    Digita(Janela(), "bruna");
    Clica(Janela(), "Montar");
    EXPECT_EQ(TextoDoControle(Campo("CbVendedor")), "BRUNA REIS");
}

TEST_F(AgendaDeVisitas, TheCursorStaysWithWhoeverGetsTheFirstVisitOfTheWeek) {
    Abre();
    Preenche(Campo("CbVendedor"), "");
    Clica(Janela(), "Montar");
    // Without visits CARLA DIAS has a row with no hour. Her first visit turns it into a 10:00 row,
    // so a cursor kept by person and hour together would lose her.
    ClicaCelula(Grade(), static_cast<int>(TextosDaColuna(Grade(), "vendedor").indexOf("CARLA DIAS")), "CliQua");
    Sql("insert into agenda (vendedor,fantasia,datainicio) values ('CARLA DIAS','LOJA SOL','2026-05-13 10:00')");
    Clica(Janela(), "Refresh");
    EXPECT_EQ((*Grade()->Dataset())["vendedor"].Texto(), "CARLA DIAS");
}

TEST_F(AgendaDeVisitas, ComingBackToItShowsWhatColleaguesBookedSince) {
    Abre();
    Sql("insert into agenda (vendedor,fantasia,datainicio) values ('BRUNO LIMA','LOJA SOL','2026-05-16 09:00')");
    TAgendaVisita::MostraDoUsuario();
    EXPECT_TRUE(TextosDaColuna(Grade(), "CliSab").contains("LOJA SOL"));

    TAgendaVisita::AgendaExecutar("BRUNO LIMA");
    // Moves the clock from Friday the 15th to Monday 18/03/2024. A window left on its current week
    // must move on to the new one when the user comes back.
    FixaRelogio({2024, 3, 18}, {8, 0});
    TAgendaVisita::MostraDoUsuario();
    EXPECT_EQ(Grade()->Colunas()[2]->Titulo(), "Seg 18/03/2024") << "open since Friday";
}

TEST_F(AgendaDeVisitas, ASecondEscStillBelongsToTheAgendaThatTheFirstOneClosedWithItsPanel) {
    Abre();
    DuploClique(Grade(), 0, "CliSeg");
    // Nothing was changed in the panel, so no question comes and this one key closes panel and
    // window together.
    Tecla(Janela(), Qt::Key_Escape);
    EXPECT_FALSE(FormAberto<TAgendaVisita>());
    EXPECT_TRUE(TForm::FechouPronta());
}

TEST_F(AgendaDeVisitas, TheValueOfARepeatedVisitThatWasMadeIsPointedOut) {
    Sql("update agenda set vendagerada='AT-00000009/a0',valor=300 where fantasia='LOJA SOL'");
    Sql("insert into atendcli (numero,total) values ('AT-00000009/a0',300)");
    Abre();
    DuploClique(Grade(), 0, "CliQua");
    Preenche(Campo("Data / Hora Ínicio"), "120520261500");
    // The end will be 16:00 of the same day, after the 15:00 typed as the start, so the copy is
    // entered as a visit already made.
    FixaRelogio({2026, 5, 12}, {16, 0});
    DuploClique(Campo("Fim Visita ( Duplo Click )"));
    QCoreApplication::processEvents();
    ControleDe<TMemo>(Janela(), "EdConclusao")->DefineTexto("Vendido");
    // The copy keeps the value of 300 but not the number of the original's activity, so nothing
    // would bill it; the second message says so. The row checked below shows the value with
    // vendagerada empty.
    robo_.Sim("BRUNO LIMA, Terça, 12/05/2026 15:00, R$ 300,00").Ok("nenhuma atividade para cobrá-lo");
    Clica(Janela(), "Incluir Novo");
    EXPECT_EQ(Linhas("select valor,vendagerada from agenda where datafim>0"), QStringList{"300|"});
}

TEST_F(AgendaDeVisitas, ItFiltersAndPrints) {
    Abre();
    Clica(Janela(), "Filtro");
    Digita(Janela(), "loja");
    SalvaPng(Janela(), "agenda_filtro");
    Clica(Janela(), "Siga");
    EXPECT_EQ(Janela().Status()->Texto(), " 1 Agendamentos de Visitas no filtro");
    Clica(Janela(), "Filtro");
    Clica(Janela(), "Cancelar Filtro");
    EXPECT_EQ(Janela().Status()->Texto(), " 3 Agendamentos de Visitas");

    Clica(Janela(), "Imprimir");
    SalvaPng(Janela(), "agenda_impressao");
    // Empties the person who was filled in, to reach the refusal.
    Tecla(Janela(), Qt::Key_Delete);
    robo_.Ok("é necessário definir o nome do Vendedor");
    Clica(Janela(), "Siga");
    ControleDe<TCombo>(Janela(), "CbVendedorImpressao")->DefineTexto("BRUNO LIMA");
    // Without an upper limit the visits of 2026 are listed although the clock is in 2024.
    ControleDe<TEdit>(Janela(), "Fim")->Limpa();
    Clica(Janela(), "Siga");
    ASSERT_TRUE(FormAberto<TVisorRelatorio>());
    EXPECT_TRUE(TextoDoDocumento(FormAberto<TVisorRelatorio>()->Documento()).contains("Rua A | PADARIA CENTRAL"));

    // Renamed while the agenda is open, he must not seem to have no visits.
    Sql("update vendedor set nome='BRUNO REIS' where nome='BRUNO LIMA'");
    Sql("update agenda set vendedor='BRUNO REIS'");
    robo_.Ok("[BRUNO LIMA] não está mais na agenda, ou mudou de nome");
    Clica(Janela(), "Imprimir");
    DefineTextoDoControle(Campo("CbVendedor"), "BRUNO REIS");
    Clica(Janela(), "Montar");
    EXPECT_EQ(Janela().Status()->Texto(), " 3 Agendamentos de Visitas");

    Preenche(Campo("Escolher dia"), "03062026");
    Clica(Janela(), "Imprimir");
    // The week's Monday for the typed 03/06/2026, with no click on Montar.
    EXPECT_EQ(TextoDoControle(Campo("Início")), "01/06/2026 00:00") << "typed, but not shown yet";
}

TEST_F(AgendaDeVisitas, WhoMaySeeOnlyClientsNamesReadsNoAddress) {
    // Withdraws the right before the window opens. Both the panel and the printed listing have to
    // leave the address out, since each could give it away by itself.
    DefineDireito("aeivercliente", false);
    Abre();
    DuploClique(Grade(), 0, "CliSeg");
    EXPECT_EQ(TextoDoControle(Campo("EdCliente")), "PADARIA CENTRAL");
    EXPECT_EQ(TextoDoControle(Campo("Endereço")), "");
    const TDocumento listagem = Prepara(ListagemDeVisitas(TListagemDeVisitas::ComEndereco, "BRUNO LIMA", {}));
    EXPECT_FALSE(TextoDoDocumento(listagem).contains("Rua A")) << qPrintable(TextoDoDocumento(listagem));
}

TEST_F(AgendaDeVisitas, AVisitShowsTheWhatsAppNumberOfWhoeverHasNoMobile) {
    // The blank masks hold only punctuation and spaces; they have to count as empty, or they would
    // hide the WhatsApp number.
    Sql("update cliente set foneresidencial='(  )     -    ',celular='(  )     -    ',whatsapp='71988887777'");
    Abre();
    DuploClique(Grade(), 0, "CliSeg");
    EXPECT_EQ(TextoDoControle(Campo("Fone Residencial / Celular")), "71988887777");
}

TEST_F(AgendaDeVisitas, TheAddressOfAClientTakenFromTheUserLeavesAnOpenVisit) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    Sql("update cliente set empresa='FILIAL',celular='71988887777'");
    Abre();
    DuploClique(Grade(), 0, "CliSeg");
    EXPECT_EQ(TextoDoControle(Campo("Endereço")), "Rua A");
    EXPECT_EQ(TextoDoControle(Campo("Fone Residencial / Celular")), "71988887777");
    // From here on the user sees MATRIZ only, while the client belongs to FILIAL. The open panel
    // has to be emptied of address and phone without being opened again; processEvents gives it
    // the chance to do so.
    Sql({"insert into visiemp (apelido,descricao) values (?,'MATRIZ')", Variaveis.UsuarioAtivo});
    AtualizaAlcance();
    QCoreApplication::processEvents();
    EXPECT_EQ(TextoDoControle(Campo("Endereço")), "");
    EXPECT_EQ(TextoDoControle(Campo("EdCliente")), "PADARIA CENTRAL");
}

TEST_F(AgendaDeVisitas, AProspectWhoIsHiddenOrGoneIsNotStoodInForByOneWhoseNameBeginsAlike) {
    DefineDireito("cliveroutrovendedor", false);
    Sql("update clipot set vendedor='BRUNO LIMA'");
    Sql("insert into clipot (fantasia,apelido) values ('LOJA SOLAR','Rui')");
    Abre();
    // First LOJA SOL exists but is hidden, being BRUNO LIMA's; then it is deleted. LOJA SOLAR
    // stays visible both times, so a search by the beginning of the name would show "Rui" as the
    // contact.
    for (const bool existe : {true, false}) {
        if (!existe) Sql("delete from clipot where fantasia='LOJA SOL'");
        DuploClique(Grade(), 0, "CliQua");
        EXPECT_TRUE(Janela().PainelAberto());
        EXPECT_EQ(TextoDoControle(Campo("Contato")), "");
        // Closes the panel, so that the next round opens the visit afresh.
        ClicaCelula(Grade(), 0, "vendedor");
    }
}

}  // namespace
}  // namespace torvic
