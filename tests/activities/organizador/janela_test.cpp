/*
 * Works the activity organiser as a user would: the tree that chooses an activity, the fields and
 * panels that change it, the grid with a row for each person involved, and the pages for payments
 * and attachments. Open activities live in atendcli and andamat, and archived ones in concluid and
 * andamhs. Statements run between two gestures stand for colleagues at other workstations, so many
 * tests depend on the exact moment of an update. Message boxes are scripted on the robot before
 * the gesture that raises them, and results are compared with the window and the tables.
 */
#include <QDir>
#include <QTest>
#include <QTreeWidget>

#include "activities/dados/andamentos.h"
#include "activities/dados/conclusao.h"
#include "activities/dados/pendencia.h"
#include "activities/organizador/organizador.h"
#include "common/atividades/cliente_da_atividade.h"
#include "common/sessao/listas.h"
#include "common/titulos/transacao.h"
#include "core/estado/configuracoes.h"
#include "equipe.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "reports/visor/visor.h"
#include "support/gestos.h"
#include "support/gestos_grade.h"
#include "support/impressao/impresso.h"
#include "support/robo.h"
#include "support/servidor_ftp.h"

namespace torvic {
namespace {

using TOrganizador = TOstrelaOrganizerGestaoAtividade;

class OrganizadorDeAtividades : public TTesteDeAtividades {
protected:
    // The windows go in the body of the destructor, while robo_ still exists: members are
    // destroyed only after it.
    ~OrganizadorDeAtividades() override {
        while (!FormsAbertos().empty()) delete FormsAbertos().front();
    }

    // The names of the switches are put together from the field, for example ostrelavalorvisivel.
    // They have to be set before the window is built, so tests call this first.
    static void MostraTodosOsCampos() {
        for (const QString campo :
             {"assuntoespecifico", "solucao", "relacionado", "valor", "prazo", "prioridade", "contato"})
            DefineInterruptor("ostrela" + campo + "visivel");
    }

    static TForm& Abre(const TAberturaOrganizador& abertura = {}) {
        TOrganizador::MostraTela(abertura);
        // Normal state and a fixed size come before the gestures, since positions and pictures
        // depend on the layout.
        Janela().showNormal();
        Janela().resize(1280, 700);
        Ativa(Janela());
        return Janela();
    }

    TForm& AbreComo(const QString& apelido) const {
        // A new window is built for the new user, so that rights and fields are read again.
        // References taken from the former window are no longer valid after this.
        delete FormAberto<TOrganizador>();
        PassaPara(apelido);
        return Abre({.Numero = numero_});
    }

    static TForm& Janela() { return *FormAberto<TOrganizador>(); }
    static QWidget* Campo(const QString& nome) { return ControleDe(Janela(), nome); }
    static TGrade* Grade(const QString& nome = "DbgAcompanhamento") { return ControleDe<TGrade>(Janela(), nome); }

    static void Aciona(const QString& pessoa, const QString& coluna) {
        // The row is looked up by name at the moment of the gesture, because the order in the grid
        // depends on who is looking.
        DuploClique(Grade(), int(TextosDaColuna(Grade(), "atendente").indexOf(pessoa)), coluna);
    }

    static void DuploCliqueEm(const QString& nome) {
        Foco(Campo(nome));
        // A widget that scrolls receives its mouse events in the viewport, so the double click has
        // to go there and not to the widget itself.
        auto* area = qobject_cast<QAbstractScrollArea*>(Campo(nome));
        DuploClique(area ? area->viewport() : Campo(nome));
        QCoreApplication::processEvents();
    }

    static void VaiParaAba(const QString& abas, int indice) {
        ControleDe<QTabWidget>(Janela(), abas)->setCurrentIndex(indice);
    }

    /// Every node, with a dot for each level.
    static QStringList Arvore() {
        QStringList nos;
        // Climbs from the node to the root and adds a dot for each parent. An activity below
        // sector and person therefore begins with three dots.
        for (QTreeWidgetItemIterator no(ControleDe<QTreeWidget>(Janela())); *no; ++no) {
            nos << (*no)->text(0);
            for (const QTreeWidgetItem* pai = (*no)->parent(); pai; pai = pai->parent()) nos.last().prepend('.');
        }
        return nos;
    }

    TRobo robo_;
};

TEST_F(OrganizadorDeAtividades, TheTreeGroupsBySectorAndPerson) {
    // The clock stands at 10:20:30 on 15/03/2024. AT-1 is thus exactly 75 days old (31 in January,
    // 29 in February, 15 in March) and past its deadline, and AT-2 is 20 minutes and 30 seconds
    // old.
    Sql("insert into atendcli (numero,cliente,setor,responsavel,inicio,prazoconclusao) values "
        "('AT-1','LOJA SOL','Vendas','BRUNO','2023-12-31 10:20:30','2024-03-01'),"
        "('AT-2','MAR','Financeiro','bruno','2024-03-15 10:00',null),('ZL-3','RIO',null,null,now(),null)");
    Abre();
    const QString sol = "...AT-1 - Loja Sol ( 75d 00h 00m 00s )";
    // AT-1 appears twice: under Bruno, who belongs to Financeiro, and among the late ones of
    // Vendas, its own sector. That is why Bruno has 2 although his sector counts 1. The lower-case
    // name is the same person, and ZL-3 comes under empty headings.
    EXPECT_EQ(Arvore(), (QStringList{"Setor", ". ( 1 )", "..Atrasado ( 0 )", ".. ( 1 )", "...ZL-3 - Rio ( 00s )",
                                     ".Financeiro ( 1 )", "..Atrasado ( 0 )", "..Bruno ( 2 )", sol,
                                     "...AT-2 - Mar ( 20m 30s )", ".Vendas ( 1 )", "..Atrasado ( 1 )", sol}));

    Clica(Janela(), "Filtro");
    Preenche(Campo("Cliente / Assunto :"), "mar");
    SalvaPng(Janela(), "organizador_filtro");
    Clica(Janela(), "Filtrar");
    EXPECT_EQ(Janela().windowTitle(), " 1 Atividade(s) [Cliente = MAR]");
    Clica(Janela(), "Concluído");
    EXPECT_FALSE(BotaoDe(Janela(), "Insert")->isEnabled());
    // Opening without conditions drops the filter and the view of concluded activities. Doing so
    // once more must change nothing.
    Abre();
    Abre();
    EXPECT_EQ(Janela().windowTitle(), " 3 Atividade(s) ");

    Sql("delete from atendcli where numero='ZL-3'");
    robo_.Ok("[ZL-3] não está mais nesta lista");
    // Four steps down from the root lead to ZL-3: the unnamed sector, its late ones, the unnamed
    // person, the activity. It was deleted meanwhile, so reading it brings the message and
    // shortens the list.
    for (int i = 0; i < 4; ++i) Tecla(Janela(), Qt::Key_Down);
    EXPECT_TRUE(EsperaAte([&] { return robo_.Terminou(); }));
    EXPECT_EQ(Janela().windowTitle(), " 2 Atividade(s) ");
}

TEST_F(OrganizadorDeAtividades, AClickIsForTheActivityThatWasOnTheScreen) {
    Sql("insert into atendcli (numero,cliente,inicio) values ('AT-1','MAR','2024-03-11'),('AT-2','RIO','2024-03-12'),"
        "('AT-3','SOL','2024-03-13')");
    Abre();
    auto* arvore = ControleDe<QTreeWidget>(Janela());
    const auto lugar = [&](const QString& numero) {
        // Finds an activity's place by its number, which the text of the node begins with.
        return arvore->visualItemRect(arvore->findItems(numero, Qt::MatchStartsWith | Qt::MatchRecursive).at(0))
            .center();
    };
    const auto clica = [&](QPointF ponto) {
        QMouseEvent clique(QEvent::MouseButtonPress, ponto, arvore->viewport()->mapToGlobal(ponto), Qt::LeftButton,
                           Qt::LeftButton, {});
        // The event is made by hand to carry the time of this very moment, because the tree has to
        // judge whether the click came before the user could have seen the new list.
        clique.setTimestamp(QDeadlineTimer::current().deadline());
        QCoreApplication::sendEvent(arvore->viewport(), &clique);
        return TextoDaJanela(Janela());
    };
    QTest::qWait(400);
    const QPoint segunda = lugar("AT-2"), terceira = lugar("AT-3");
    EXPECT_TRUE(clica(terceira).contains("AT-3")) << "as ever";
    Sql("delete from atendcli where numero='AT-1'");
    Clica(Janela(), "Refresh");
    // With AT-1 gone, AT-3 has moved up to where AT-2 was. A click there right after the refresh
    // still means AT-2; 400 milliseconds later it means AT-3.
    ASSERT_EQ(lugar("AT-3"), segunda);
    EXPECT_TRUE(clica(segunda).contains("AT-2"));
    QTest::qWait(400);
    EXPECT_TRUE(clica(segunda).contains("AT-3")) << "seen by now";
}

TEST_F(OrganizadorDeAtividades, OnesOwnListMissesNothingThatWaits) {
    // seq_1_to_51 is a sequence table of MariaDB. One more than 50 matters because the general
    // list stops at 50, as the end of the test shows, while one's own must not.
    Sql("insert into atendcli (numero,responsavel,inicio) select concat('AT-',seq),'ANA',now() from seq_1_to_51");
    Sql("insert into andamat (numero,atendente) select numero,'ANA' from atendcli");
    TOrganizador::MostraDoUsuario();
    EXPECT_EQ(Janela().windowTitle(), " 51 Atividade(s) [Responsável  = ANA]");
    Sql("insert into atendcli (numero,responsavel,inicio) values ('AT-52','ANA',now())");
    Sql("insert into andamat (numero,atendente) values ('AT-52','ANA')");
    // The window is already open. Calling for the user's list again has to read it again, or the
    // 52nd would not show.
    TOrganizador::MostraDoUsuario();
    EXPECT_EQ(Janela().windowTitle(), " 52 Atividade(s) [Responsável  = ANA]") << "handed to her since";
    // Going to the concluded ones and back must lose neither the filter nor the complete list.
    Clica(Janela(), "Concluído");
    Clica(Janela(), "Atendimento");
    EXPECT_EQ(Janela().windowTitle(), " 52 Atividade(s) [Responsável  = ANA]");
    Abre();
    EXPECT_EQ(Janela().windowTitle(), " 50 Atividade(s) ");
}

TEST_F(OrganizadorDeAtividades, ANewActivityIsCheckedAndKeptUntilItIsWritten) {
    MostraTodosOsCampos();
    Sql("insert into cliente (fantasia,apelido,fonecomercial,historico) values ('PADARIA','Zé','3333','Pagar antes')");
    Sql("insert into icatividade (nomeatividade,prazo) values ('Cobrar',3)");
    Sql("insert into priori (prioridade) values ('Alta')");
    // Without a sector MARIANA cannot be made responsible, which the third refusal below relies
    // on.
    Sql("update vendedor set setor='' where apelido='MARIANA'");
    TForm& janela = Abre();
    Tecla(janela, Qt::Key_Insert);
    robo_.Ok("nome do cliente não pode ficar em branco").Sim("Pagar antes, Tecle em (SIM)");
    // The first Enter is pressed on the empty client field and brings the refusal. The second
    // confirms the client, whose history is then shown as a question.
    Digita(janela, "\npadaria\n");
    Digita(janela, "Cobrar\n");
    Digita(janela, "Avulso\n");
    Digita(janela, "Ligar <b>hoje</b>");
    Tecla(janela, Qt::Key_Tab);
    Digita(janela, "1234.5");
    // The kind of activity brings its own term of 3 days, so the deadline cannot be typed. From
    // 15/03/2024 it gives 18/03/2024 10:20:00, without the seconds.
    EXPECT_FALSE(Campo("Prazo :")->isEnabled());
    robo_.Nao("deseja sair sem gravar");
    Tecla(janela, Qt::Key_Escape);

    for (const auto& [recusa, campo, texto] : {std::tuple{"Prioridade não pode", "Prioridade :", "Alta"},
                                               {"Responsável não pode", "Responsável :", "MARIANA"},
                                               {"definir [MARIANA] como Responsável", "Responsável :", "BRUNO"}}) {
        // Each turn expects one refusal and then fills in the field it complains of. That leads to
        // the next complaint, so the order of the rows is the order of the checks.
        robo_.Ok(recusa);
        Clica(janela, "Siga");
        ControleDe<TCombo>(janela, campo)->DefineTexto(texto);
    }
    ControleDe<QTabWidget>(janela, "Cópia")->setCurrentIndex(1);
    // The second page ticks whole sectors. Financeiro stands for BRUNO and CARLA, and BRUNO,
    // already responsible, must not get a second row.
    dynamic_cast<TListaMarcavel&>(*ControleDe<QTabWidget>(janela, "Cópia")->currentWidget()).Marca("Financeiro");
    SalvaPng(janela, "organizador_inclusao");

    // The panel and all that was typed must survive a failed write, and then a client who was
    // renamed before the third attempt. That third attempt types nothing again.
    Sql("create trigger falha before insert on andamat for each row signal sqlstate '45000'");
    robo_.Ok();
    Clica(janela, "Siga");
    Sql("drop trigger falha");
    Sql("update cliente set fantasia='MERCEARIA'");
    robo_.Ok("[PADARIA] mudou de nome");
    Clica(janela, "Siga");
    Sql("update cliente set fantasia='PADARIA'");
    Clica(janela, "Siga");

    EXPECT_EQ(
        Linhas("select numero,cliente,contato,resumoproblema,assunto,problema,prazoconclusao,total from atendcli"),
        QStringList{numero_ + "|PADARIA|Zé-3333|Cobrar|Avulso|Ligar <b>hoje</b>|18/03/2024 10:20:00|1234,5"});
    EXPECT_EQ(Situacoes(), (QStringList{"ANA lcf", "BRUNO ---", "CARLA ---"}));
    EXPECT_EQ(janela.windowTitle(), " 1 Atividade(s) ");

    Tecla(janela, Qt::Key_Insert);
    // Nothing was typed, so leaving asks no question.
    Clica(janela, "Saída (Esc)");
    EXPECT_EQ(janela.PainelAberto(), nullptr);
}

TEST_F(OrganizadorDeAtividades, AColleagueRegisteredWhileAPanelIsOpenCanBeChosenThere) {
    const auto registra = [](int id, const QString& apelido) {
        // A window for registering colleagues is opened and is gone again when the function
        // returns, so the organiser gets the focus back with a new name in the table.
        TForm vendedores("Vendedores", "Vendedores");
        Ativa(vendedores);
        Sql({"insert into vendedor (id_vendedor,apelido,setor,direitosenha) values (?,?,'Vendas','x')", id, apelido});
    };
    TForm& janela = Abre();
    Tecla(janela, Qt::Key_Insert);
    // The last field takes several lines, so Tab and not Enter leaves it.
    Digita(janela, "PADARIA\nCobrar\nLigar\t");
    // Ticked before the lists are filled again. The tick must still be there afterwards, as
    // CARLA's row shows.
    dynamic_cast<TListaMarcavel&>(*ControleDe<QTabWidget>(janela, "Cópia")->currentWidget()).Marca("CARLA");
    registra(14, "BRUNA");
    Digita(janela, "bruna");
    Clica(janela, "Siga");
    ASSERT_EQ(Linhas("select responsavel from atendcli"), QStringList{"BRUNA"});
    EXPECT_THAT(Situacoes(), testing::Contains("CARLA ---"));

    TForm& daBruna = AbreComo("BRUNA");
    Clica(daBruna, "Responsabilizar");
    registra(15, "CARLOS");
    // The same holds for the panel that hands an activity over: the colleague registered while it
    // was open can be typed, in lower case too.
    Digita(daBruna, "carlos\nAssuma");
    Clica(daBruna, "Siga");
    EXPECT_EQ(Linhas("select responsavel from atendcli"), QStringList{"CARLOS"});
}

TEST_F(OrganizadorDeAtividades, AClientsContactDoesNotStayForWhoeverTakesHisPlace) {
    MostraTodosOsCampos();
    Sql("insert into cliente (id_cliente,fantasia,apelido,fonecomercial) values (20,'PADARIA','Zé','3333'),"
        "(21,'MERCADO','Ana','4444')");
    TForm& janela = Abre();
    Tecla(janela, Qt::Key_Insert);
    const auto contatoDe = [](const char* quem) {
        Preenche(Campo("IncluirCliente"), quem);
        // Moving on to the contact field makes the window take in the client just typed, which is
        // when the contact is filled.
        Foco(Campo("Contato :"));
        return TextoDoControle(Campo("Contato :"));
    };
    EXPECT_EQ(contatoDe("PADARIA"), "Zé-3333");
    EXPECT_EQ(contatoDe("MERCADO"), "Ana-4444");
    // FAXINA is no registered client, so the contact that came with the former one is cleared.
    EXPECT_EQ(contatoDe("FAXINA"), "");
    // A contact typed by hand is another matter: it did not come from a client's record, and so it
    // stays when the client changes.
    Preenche(Campo("Contato :"), "Rui");
    EXPECT_EQ(contatoDe("PINTURA"), "Rui");
    robo_.Sim("deseja sair sem gravar");
    Clica(janela, "Saída (Esc)");

    TNovaAtividade nova = ParaBruno();
    nova.Cliente = "PADARIA";
    nova.Contato = "Zé-3333";
    CriaAtividade(nova);
    AbreComo("ANA");
    // The same rule when an existing activity is saved: registered clients bring their contact,
    // and the last, unregistered one leaves it empty.
    for (const auto& [quem, contato] : {std::pair{"MERCADO", "Ana-4444"}, {"PADARIA", "Zé-3333"}, {"FAXINA", ""}}) {
        Preenche(Campo("DbResumoProblema"), quem);
        Clica(Janela(), "Salvar");
        EXPECT_EQ(Valor("select contato from atendcli"), contato);
    }

    // Nor where somebody changes him who may see clients' names alone.
    Sql("update atendcli set cliente='PADARIA',id_cliente=20,contato='Zé-3333'");
    DefineDireito("aeivercliente", false);
    AbreComo("ANA");
    // Without this right the contact of a new client is not revealed, so the field is emptied.
    // Going back to the client the activity already had brings back the contact stored with it.
    for (const auto& [quem, contato] : {std::pair{"MERCADO", ""}, {"PADARIA", "Zé-3333"}, {"MERCADO", ""}}) {
        Preenche(Campo("DbResumoProblema"), quem);
        Foco(Campo("DbContato"));
        EXPECT_EQ(TextoDoControle(Campo("DbContato")), contato);
    }
    Clica(Janela(), "Salvar");
    EXPECT_EQ(Valor("select contato from atendcli"), "");
}

TEST_F(OrganizadorDeAtividades, ANewActivityShowsWhateverTheFilterAndIsNotLostToAnotherView) {
    // The filter asks for what ANA has not concluded. Her row as creator is born concluded, so the
    // new activity does not match it and has to be shown all the same.
    TForm& janela = Abre({.Acompanhamento = "ANA", .Situacao = TSituacaoAndamento::NaoConcluido});
    Tecla(janela, Qt::Key_Insert);
    Digita(janela, "Padaria\nCobrar\nLigar hoje");
    // A second Insert while the panel is open must not start over; the text typed so far stays.
    robo_.Ok("esta inclusão ainda não terminou");
    Tecla(janela, Qt::Key_Insert);
    ControleDe<TCombo>(janela, "Responsável :")->DefineTexto("BRUNO");
    // Two attempts to leave follow, one by the button and one by a call from elsewhere in the
    // program. Both are answered with no, so the activity can still be written.
    robo_.Nao("deseja sair sem gravar").Nao("deseja sair sem gravar");
    Clica(janela, "Concluído");
    Protege([] { TOrganizador::MostraTela({.Concluidas = true}); });
    Clica(janela, "Siga");
    EXPECT_TRUE(Arvore().last().contains(numero_)) << Arvore().join('\n').toStdString();
    EXPECT_EQ(TextosDaColuna(Grade(), "atendente"), (QStringList{"BRUNO", "ANA"}));
}

TEST_F(OrganizadorDeAtividades, TheGridLeadsFromSeenToArchived) {
    DefineInterruptor("ostrelasolucaodataretorno");
    CriaAtividade(ParaBruno());
    AbreComo("BRUNO");
    // Leaving the grid and returning to it must not write the mark of having been seen a second
    // time.
    for (QWidget* controle : {Campo("DbgAcompanhamento"), Campo("TreeAtividade"), Campo("DbgAcompanhamento")})
        Foco(controle);
    EXPECT_EQ(Valor("select andamento from andamat where atendente='BRUNO'").count("-- Visto --> BRUNO - "), 1);
    EXPECT_EQ(Situacoes(), (QStringList{"ANA lcf", "BRUNO l--", "CARLA ---"}));
    EXPECT_EQ(TextosDaColuna(Grade(), "atendente"), (QStringList{"BRUNO", "CARLA", "ANA"})) << "no row moved";
    SalvaPng(Janela(), "organizador");

    // Two refusals in the order of the gestures: the creator's own row is not to be changed, and
    // BRUNO may not conclude before he is aware. The second takes the cursor to the column he
    // needs.
    robo_.Ok("lançamento original").Ok("BRUNO só pode dar conclusão depois de dar Ciente !!!");
    Aciona("ANA", "prazo");
    Aciona("BRUNO", "fim");
    EXPECT_TRUE(Grade()->NaColuna("ciente"));
    Aciona("BRUNO", "ciente");
    EXPECT_FALSE(Campo("TreeAtividade")->isEnabled());
    SalvaPng(Janela(), "organizador_alerta");
    // The date is incomplete with two digits for the year. With four it is read as 18/03/2024
    // 10:00.
    Preenche(Campo("alerta"), "1803241000");
    robo_.Ok("Data Invalida");
    Clica(Janela(), "Siga");
    Preenche(Campo("alerta"), "180320241000");
    Clica(Janela(), "Siga");

    Aciona("CARLA", "alerta");
    Digita(Janela(), "Já resolvi");
    robo_.Nao("descarta o que não foi gravado");
    Tecla(Janela(), Qt::Key_Escape);
    // Another row becomes the current one while the panel is open. The text still has to go to
    // CARLA, for whom the panel was opened.
    ClicaCelula(Grade(), int(TextosDaColuna(Grade(), "atendente").indexOf("ANA")), "inicio");
    Clica(Janela(), "Siga");
    EXPECT_TRUE(Valor("select andamento from andamat where atendente='CARLA'").endsWith("Já resolvi"));

    // A panel left with Escape must leave no trace of a conclusion for a later save to write.
    Aciona("BRUNO", "fim");
    Tecla(Janela(), Qt::Key_Escape);
    Clica(Janela(), "Salvar");
    EXPECT_EQ(Valor("select fim from atendcli"), "");
    Aciona("BRUNO", "fim");
    robo_.Ok("necessário preencher solução");
    Clica(Janela(), "Siga");
    EXPECT_FALSE(TextoDaJanela(Janela()).contains("clique em Reabrir"));
    Digita(Janela(), "Pago");
    SalvaPng(Janela(), "organizador_conclusao");
    Clica(Janela(), "Siga");
    // With the switch set at the start of the test, concluding with a solution also records the
    // return to the client.
    EXPECT_EQ(Linhas("select solucao,fim>0,retornocliente>0 from atendcli"), QStringList{"Pago|1|1"});
    Aciona("BRUNO", "fim");
    SalvaPng(Janela(), "organizador_reativacao");
    Clica(Janela(), "Reabrir");
    EXPECT_EQ(Linhas("select solucao,fim>0,retornocliente>0 from atendcli"), QStringList{"Pago||"});
    // Reopening clears only BRUNO's end; that he has seen the activity and is aware of it remains.
    EXPECT_EQ(Situacoes(), (QStringList{"ANA lcf", "BRUNO lc-", "CARLA ---"}));
    Aciona("BRUNO", "fim");
    Clica(Janela(), "Siga");

    AbreComo("CARLA");
    Aciona("CARLA", "ciente");
    Clica(Janela(), "Siga");
    // CARLA's was the last row still open. With the return already recorded, her conclusion
    // archives the activity, which leaves the tree and moves its rows to andamhs.
    Aciona("CARLA", "fim");
    EXPECT_EQ(Arvore(), QStringList{"Setor"});
    EXPECT_EQ(Situacoes("andamhs"), (QStringList{"ANA lcf", "BRUNO lcf", "CARLA lcf"}));
    Abre({.Numero = numero_, .Concluidas = true});
    EXPECT_EQ(TextosDaColuna(Grade(), "atendente").size(), 3);
}

TEST_F(OrganizadorDeAtividades, WhoeverWritesInAnArchivedActivityLearnsThatNobodyIsTold) {
    // The archived activity is written directly, with a row for BRUNO and one for ANA, who is the
    // current user.
    Sql({"insert into concluid (numero,atendente,responsavel,fim,retornocliente) values (?,'ANA','BRUNO',now(),now())",
         numero_});
    Sql({"insert into andamhs (numero,atendente,inicio,fim) values (?,'BRUNO',now(),now()),(?,'ANA',now(),now())",
         numero_, numero_});
    Abre({.Numero = numero_, .Concluidas = true});
    for (const char* dono : {"BRUNO", "ANA"}) {
        // Only somebody else's row brings the warning. For her own there is nobody to be told, and
        // none is scripted.
        if (dono == QString("BRUNO")) robo_.Ok("já está arquivada, e ninguém é avisado");
        Aciona(dono, "atendente");
        Preenche(Campo("DadosAndamento"), "O cliente reclamou");
        Clica(Janela(), "Siga");
    }
    EXPECT_EQ(Valor("select count(*) from andamhs where andamento like '%reclamou%'"), "2");
}

TEST_F(OrganizadorDeAtividades, AnOpenWindowFollowsWhatColleaguesDid) {
    CriaAtividade(ParaBruno());
    TForm& janela = AbreComo("BRUNO");
    // The window was opened while BRUNO was responsible and does not know of this change yet.
    Sql("update atendcli set responsavel='CARLA'");
    Sql("insert into vendedor (id_vendedor,apelido,setor,direitosenha) values (14,'NOVATO','Vendas','x')");
    ClicaCelula(Grade(), int(TextosDaColuna(Grade(), "atendente").indexOf("CARLA")), "inicio");
    Sql("update andamat set andamento='Ele paga no dia 10' where atendente='CARLA'");
    // The row is read again before the question is asked, so whoever answers sees what CARLA has
    // written since.
    robo_.Nao("Deseja Excluir este o acompanhamento de [CARLA]");
    Clica(janela, "Excluir Acompanhamento");
    EXPECT_TRUE(TextoDaJanela(janela).contains("Ele paga no dia 10")) << "before the answer";
    // The question comes from the fresh reading: by now CARLA is responsible, while the window
    // still had BRUNO.
    robo_.Sim("Deseja Ficar Responsável");
    Clica(janela, "Capturar");
    EXPECT_EQ(Valor("select responsavel from atendcli"), "BRUNO");
    Clica(janela, "Responsabilizar");
    EXPECT_GE(ControleDe<TCombo>(*janela.PainelAberto())->findText("NOVATO"), 0);
    Digita(janela, "NOVATO\nLigue hoje");
    // The activity vanishes while its panel is open. Turning a page must not close the panel and
    // throw away the text; only the next action reports that the activity is gone.
    Sql("delete from atendcli");
    VaiParaAba("PgSub", 1);
    ASSERT_TRUE(janela.PainelAberto()) << "with what was typed";
    robo_.Sim("descarta o que não foi gravado");
    Tecla(janela, Qt::Key_Escape);
    robo_.Ok("não está mais nesta lista");
    Clica(janela, "Capturar");
}

TEST_F(OrganizadorDeAtividades, ForwardingAPrivateActivityTakesItFromView) {
    TNovaAtividade nova = ParaBruno();
    nova.Privado = true;
    CriaAtividade(nova);
    TForm& janela = AbreComo("BRUNO");
    Clica(janela, "Responsabilizar");
    // The two refusals belong to two presses of Siga: first nobody is chosen, then the description
    // is empty.
    robo_.Ok("defina o Responsável").Ok("defina o Descrição");
    Clica(janela, "Siga");
    ControleDe<TCombo>(*janela.PainelAberto())->DefineTexto("MARIANA");
    // Involves those who already take part. ANA's row had been concluded and is open again below,
    // along with CARLA's and a new one for MARIANA, while BRUNO's is ended.
    Clica(janela, "Envolvidos");
    Clica(janela, "Siga");
    Digita(janela, "Assuma");
    SalvaPng(janela, "organizador_encaminhar");
    Clica(janela, "Siga");
    EXPECT_EQ(Situacoes(), (QStringList{"ANA ---", "BRUNO lcf", "CARLA ---", "MARIANA ---"}));
    // BRUNO no longer has a part in the private activity, so it leaves his tree at once and the
    // grid goes with it.
    EXPECT_EQ(Arvore(), QStringList{"Setor"});
    EXPECT_FALSE(Grade()->isVisible());
}

TEST_F(OrganizadorDeAtividades, NothingIsHandedToASectorThatIsAway) {
    // MARIANA is the only one in Vendas, and her holiday lasts just today, which is enough to
    // leave the sector without anybody.
    Sql("update vendedor set feriasinicio=curdate(),feriasfim=curdate() where apelido='MARIANA'");
    CriaAtividade(ParaBruno());
    TForm& janela = AbreComo("ANA");
    Clica(janela, "Acompanhamento");
    Digita(janela, "Veja isto hoje");
    auto* destinos = ControleDe<QTabWidget>(*janela.PainelAberto());
    destinos->setCurrentIndex(1);
    auto& setores = dynamic_cast<TListaMarcavel&>(*destinos->currentWidget());
    for (const char* setor : {"Financeiro", "Vendas"}) setores.Marca(setor);
    // One sector without people stops the whole entry, and nothing is written for the other
    // either. With it unticked, the two of Financeiro get the text.
    robo_.Ok("ninguém do setor [Vendas]");
    Clica(janela, "Siga");
    ASSERT_TRUE(janela.PainelAberto()) << "with what was typed";
    setores.Marca("Vendas", false);
    Clica(janela, "Siga");
    EXPECT_EQ(Valor("select count(*) from andamat where andamento like '%Veja isto hoje'"), "2");
}

TEST_F(OrganizadorDeAtividades, FieldsObeyTheirRulesAndASaveKeepsOthersWork) {
    MostraTodosOsCampos();
    // ANA is the creator but lacks both special rights, so she is refused the deadline and the
    // kind of activity, while the others are refused what belongs to the creator.
    DefineDireito("ostrelaalterarprazo", false);
    DefineDireito("ostrelaalteraratividade", false);
    Sql("insert into cliente (id_cliente,fantasia) values (20,'PADARIA CENTRAL'),(22,'MERCADO')");
    CriaAtividade(ParaBruno());
    const struct {
        const char *Usuario, *Campo, *Texto, *Recusa;
    } casos[] = {
        {"BRUNO", "DbResumoProblema", "MERCADO\n", "só pode ser alterado por [ANA]"},
        {"BRUNO", "DbResumoProblema", "x\n", "só pode ser alterado por [ANA]"},
        {"BRUNO", "DbContato", "x\n", "só pode ser alterado por [ANA]"},
        {"ANA", "DbPrazo", "200320241000\n", "não tem direito a alterar este campo"},
        {"ANA", "DbNomeAtividade", "x\n", "ou com direitos especiais"},
        {"ANA", "DbPrioridade", "x\n", "Prioridade não Cadastrado"},
        {"ANA", "DbCriador", "x", "Campos em Cinza"},
        {"ANA", "DbConcluido", "200320241000\n", "Campos em Cinza"},
        {"AN", "DbRetornoCliente", "200320241000\n", "A Baixa da Atividade só pode"},
        {"BRUNO", "DbRetornoCliente", "200320241000\n", "Solução deve ser Preenchido"},
    };
    const QStringList antes = Linhas("select * from atendcli");
    for (const auto& caso : casos) {
        SCOPED_TRACE(caso.Campo);
        AbreComo(caso.Usuario);
        // Taken before typing: a refused field has to go back to what it showed, and saving
        // afterwards must leave the whole row as it was.
        const QString exibido = TextoDoControle(Campo(caso.Campo));
        robo_.Ok(caso.Recusa);
        Preenche(Campo(caso.Campo), caso.Texto);
        EXPECT_EQ(TextoDoControle(Campo(caso.Campo)), exibido);
        Clica(Janela(), "Salvar");
        EXPECT_EQ(Linhas("select * from atendcli"), antes);
    }

    // This priority is stored but not registered. A refused change cannot put it back, so the
    // field is left empty and the save writes just that.
    Sql("update atendcli set prioridade='Alta'");
    AbreComo("ANA");
    robo_.Ok("Prioridade não Cadastrado");
    Preenche(Campo("DbPrioridade"), "x\n");
    EXPECT_EQ(TextoDoControle(Campo("DbPrioridade")), "");
    Clica(Janela(), "Salvar");
    EXPECT_EQ(Valor("select prioridade from atendcli"), "") << "as it shows";

    VaiParaAba("PgEsquerdo", 0);
    SalvaPng(Janela(), "organizador_atividade");
    robo_.Ok("sem a descrição da Solução");
    // Without a solution the conclusion is refused and the cursor goes to the solution, which is
    // where the typing on the next line ends up. The second double click then succeeds.
    DuploCliqueEm("DbConcluido");
    Digita(Janela(), "Feito");
    DuploCliqueEm("DbConcluido");
    SalvaPng(Janela(), "organizador_prazos");
    // A colleague changes two fields that were not touched here. The save keeps both and adds the
    // note of the client's return to the new text, not to the one on the screen.
    Sql("update atendcli set responsavel='CARLA',problema='Outro texto'");
    DuploCliqueEm("DbRetornoCliente");
    Clica(Janela(), "Salvar");
    EXPECT_EQ(Linhas("select responsavel,problema,solucao,fim>0,retornocliente>0 from atendcli"),
              QStringList{"CARLA|Outro texto\r\n[ Retorno Cliente = ANA]|Feito|1|1"});

    robo_.Ok("já foi Concluído");
    DuploCliqueEm("DbProblema");
    Sql("update vendedor set demissao=curdate() where apelido='CARLA'");
    robo_.Ok("foi reaberta, mas o Responsável [CARLA] não entra mais no sistema");
    // Deleting the date of conclusion reopens the activity. It is done although CARLA has been
    // dismissed, with a warning that the person responsible no longer comes in.
    Preenche(Campo("DbConcluido"), "\b\n");
    EXPECT_EQ(Valor("select fim is null from atendcli"), "1");
    // The description was refused while the activity was concluded and can be added to now that it
    // is open.
    DuploCliqueEm("DbProblema");
    Digita(Janela(), "Mais");
    Clica(Janela(), "Siga");
    EXPECT_TRUE(TextoDoControle(Campo("DbProblema")).endsWith("Mais"));
}

TEST_F(OrganizadorDeAtividades, AValueTypedAfterALookAtAnotherPageReplacesTheFormerOne) {
    MostraTodosOsCampos();
    TNovaAtividade nova = ParaBruno();
    nova.Total = 500;
    CriaAtividade(nova);
    AbreComo("ANA");
    Foco(Campo("DbValor"));
    // Leaves the page by the keyboard and comes back to the same field. Its content has to be
    // selected again, or the figures typed would be added to the 500.
    Tecla(Janela(), Qt::CTRL | Qt::Key_Tab);
    Tecla(Janela(), Qt::CTRL | Qt::SHIFT | Qt::Key_Backtab);
    Digita(Janela(), "600");
    Clica(Janela(), "Salvar");
    EXPECT_EQ(Valor("select total from atendcli"), "600");
}

TEST_F(OrganizadorDeAtividades, TheKeysToAnotherActivityAskForTheOneInEditFirst) {
    MostraTodosOsCampos();
    CriaAtividade(ParaBruno());
    AbreComo("ANA");
    Foco(Campo("DbContato"));
    Digita(Janela(), "Lia");
    // Both keys would lead away from an activity with an unsaved contact, so they are refused
    // until the edit is saved or cancelled.
    robo_.Ok("[Insert] não está disponível").Ok("[Filtro] não está disponível");
    // The type is written out for the first element because a plain key and a key with a modifier
    // have different types, and the list needs a single one.
    for (const QKeyCombination tecla : {QKeyCombination(Qt::Key_Insert), Qt::ALT | Qt::Key_F}) Tecla(Janela(), tecla);
    Clica(Janela(), "Cancelar");
}

TEST_F(OrganizadorDeAtividades, ReopeningKeepsWhatWasTypedBefore) {
    MostraTodosOsCampos();
    CriaAtividade(ParaBruno());
    Sql("update atendcli set fim=now(),solucao='Feito'");
    Sql("update andamat set fim=now()");
    AbreComo("ANA");
    // Contact and solution are typed but not saved when the next field reopens the activity.
    // Reading it again for that must not replace them with the stored values.
    Preenche(Campo("DbContato"), "RITA\n");
    Preenche(Campo("DbSolucao"), "Falta a segunda via");
    Preenche(Campo("DbConcluido"), "\b\n");
    Clica(Janela(), "Salvar");
    EXPECT_EQ(Linhas("select contato,solucao,fim>0 from atendcli"), QStringList{"RITA|Falta a segunda via|"});
    EXPECT_EQ(Situacoes()[1], "BRUNO ---");
}

TEST_F(OrganizadorDeAtividades, TheCreatorReopensOneWhoseConclusionFieldIsHidden) {
    CriaAtividade(ParaBruno());
    AbreComo("ANA");
    // The button is offered only while the activity is concluded: it is absent here, there after
    // the conclusion, and absent again at the end.
    EXPECT_FALSE(BotaoDe(Janela(), "Reabrir"));
    Sql("update atendcli set fim=now(),solucao='Feito'");
    Sql("update andamat set fim=now()");
    AbreComo("ANA");
    robo_.Sim("Deseja Reabrir a atividade [" + numero_ + "]");
    Clica(Janela(), "Reabrir");
    EXPECT_EQ(Linhas("select solucao,fim>0 from atendcli"), QStringList{"Feito|"});
    EXPECT_EQ(Situacoes()[1], "BRUNO ---");
    EXPECT_FALSE(BotaoDe(Janela(), "Reabrir"));
}

TEST_F(OrganizadorDeAtividades, ReopeningDoesNotFirstSaveAReturnThatWouldArchiveTheActivity) {
    MostraTodosOsCampos();
    // Without copies, BRUNO's is the only row besides the creator's. Once both are ended, a
    // recorded return would be all it takes to archive the activity.
    CriaAtividade({.Cliente = "PADARIA", .ResumoProblema = "Cobrar", .Problema = "Ligar", .Responsavel = "BRUNO"});
    Sql("update atendcli set fim=now(),solucao='Feito'");
    Sql("update andamat set fim=now()");
    AbreComo("ANA");
    VaiParaAba("PgEsquerdo", 4);
    // Fills in the return without saving it. Reopening has to leave this aside, or the save would
    // archive what is about to be reopened.
    DuploCliqueEm("DbRetornoCliente");
    robo_.Sim("Deseja Reabrir");
    Clica(Janela(), "Reabrir");
    EXPECT_EQ(Linhas("select fim>0,retornocliente>0 from atendcli"), QStringList{"|"});
    // The return is still in the field, but the activity is open again, so saving is refused and
    // Cancelar discards it.
    robo_.Ok("Não é possível Retornar ao cliente sem ter concluído");
    Clica(Janela(), "Salvar");
    EXPECT_EQ(Linhas("select fim>0,retornocliente>0 from atendcli"), QStringList{"|"});
    Clica(Janela(), "Cancelar");
}

TEST_F(OrganizadorDeAtividades, OneThatIsReopenedWhileItsSolutionIsRevisedIsConcludedAsTheNoticeSays) {
    CriaAtividade(ParaBruno());
    Sql("update atendcli set fim=now(),solucao='Feito'");
    Sql("update andamat set lido=now(),ciente=now(),fim=now()");
    AbreComo("BRUNO");
    Aciona("BRUNO", "fim");
    // The panel starts with the stored solution, and the typing is added to it.
    Digita(Janela(), " de novo");
    // ANA reopens the activity while BRUNO's panel stays on the screen. The current user is
    // switched just for that call and back before the panel is used again.
    PassaPara("ANA");
    ReabreAtividade(numero_);
    PassaPara("BRUNO");
    robo_.Ok("Para concluir mesmo assim, clique em Siga de novo");
    // The first press only tells what has happened and the second goes through, with the text
    // typed earlier.
    Clica(Janela(), "Siga");
    Clica(Janela(), "Siga");
    EXPECT_EQ(Linhas("select solucao,fim>0 from atendcli"), QStringList{"Feito de novo|1"});
}

TEST_F(OrganizadorDeAtividades, AsksBeforeAChangeOfTheSameFieldElsewhereIsLost) {
    MostraTodosOsCampos();
    CriaAtividade(ParaBruno());
    AbreComo("ANA");
    Preenche(Campo("DbContato"), "RITA\n");
    Sql("update atendcli set contato='CARLA',resumoproblema='Outro'");
    robo_.Ok("foi alterado em outra estação para [CARLA]");
    // The first save stops because the same field has changed elsewhere, and it writes nothing.
    // The second counts as consent: RITA replaces CARLA, while the other field keeps the
    // colleague's value.
    Clica(Janela(), "Salvar");
    EXPECT_EQ(Linhas("select contato from atendcli"), QStringList{"CARLA"});
    Clica(Janela(), "Salvar");
    EXPECT_EQ(Linhas("select contato,resumoproblema from atendcli"), QStringList{"RITA|Outro"});
}

TEST_F(OrganizadorDeAtividades, ASolutionThatAColleagueWroteMeanwhileIsToldBeforeItIsReplaced) {
    CriaAtividade(ParaBruno());
    Sql("update andamat set lido=now(),ciente=now()");
    Sql("update atendcli set solucao='Avisado'");
    AbreComo("BRUNO");
    Aciona("BRUNO", "fim");
    Digita(Janela(), " e pago");
    // Written after the panel was opened with \"Avisado\". The first press shows the colleague's
    // text and leaves the table alone; the second replaces it with \"Avisado e pago\".
    Sql("update atendcli set solucao='Trocado o boleto 12'");
    robo_.Ok("Trocado o boleto 12");
    Clica(Janela(), "Siga");
    EXPECT_EQ(Linhas("select solucao,fim>0 from atendcli"), QStringList{"Trocado o boleto 12|"});
    Clica(Janela(), "Siga");
    EXPECT_EQ(Linhas("select solucao,fim>0 from atendcli"), QStringList{"Avisado e pago|1"});
}

TEST_F(OrganizadorDeAtividades, ReopeningKeepsTheSolutionThatAColleagueWroteMeanwhile) {
    CriaAtividade(ParaBruno());
    Sql("update atendcli set fim=now(),solucao='Feito'");
    Sql("update andamat set lido=now(),ciente=now(),fim=now()");
    // Both texts grew from \"Feito\". Where hers still begins with it, the two additions are
    // joined after the common start. Where she replaced it, both texts are kept on lines of their
    // own, hers first; the slash stands for the line break.
    for (const auto& [dela, ficou] : {std::pair{"Feito. Ligar para RITA", "Feito, mas parou. Ligar para RITA|"},
                                      {"Trocado o boleto 12", "Trocado o boleto 12/Feito, mas parou|"}}) {
        Sql("update atendcli set fim=now(),solucao='Feito'");
        AbreComo("BRUNO");
        Aciona("BRUNO", "fim");
        Digita(Janela(), ", mas parou");
        Sql({"update atendcli set solucao=?", QString(dela)});
        Clica(Janela(), "Reabrir");
        EXPECT_EQ(Linhas("select replace(solucao,'\\r\\n','/'),fim>0 from atendcli"), QStringList{ficou});
        // Reopening cleared the ends of the follow-ups, so they are set again for the next turn.
        Sql("update andamat set lido=now(),ciente=now(),fim=now()");
    }
}

TEST_F(OrganizadorDeAtividades, TurningThePageFromInsideAFieldShowsThatPageAlone) {
    CriaAtividade(ParaBruno());
    AbreComo("ANA");
    Foco(Campo("DbResumoProblema"));
    VaiParaAba("PgEsquerdo", 4);
    // Leaving the field may queue further work. It has to run before the check, since it could
    // bring the former page's controls back into sight.
    QCoreApplication::processEvents();
    EXPECT_TRUE(Campo("DbNumero")->isVisible());
    EXPECT_FALSE(Campo("RicAndamento")->isVisible());
}

TEST_F(OrganizadorDeAtividades, TheListAndItsFilterFollowWhoeverIsRenamed) {
    CriaAtividade(ParaBruno());
    Abre({.Acompanhamento = "CARLA"});
    Sql("update vendedor set apelido='CACAU' where apelido='CARLA'");
    // The follow-ups carry the name as well, so the rename is complete in the tables while the
    // filter in the window still has the old one.
    Sql("update andamat set atendente='CACAU' where atendente='CARLA'");
    Clica(Janela(), "Refresh");
    EXPECT_TRUE(Janela().windowTitle().contains("1 Atividade(s) [Responsável  = CACAU]"));
    Clica(Janela(), "Filtro");
    EXPECT_EQ(ControleDe<TCombo>(Janela(), "FtAcompanhamento")->Itens(),
              (QStringList{"ANA", "BRUNO", "CACAU", "MARIANA"}));
}

TEST_F(OrganizadorDeAtividades, APaymentIsPostedOnceAndNoted) {
    bool porUmColega = true;
    // Takes the place of the window that posts payments. It writes the title in either case, and
    // its result tells whether the user posted it or a colleague got there first.
    Navegacao.LancaPagamentoDeAtividade = [&](const TPagamentoDeAtividade& pagamento) {
        Sql({"insert into recpag (documento,empresa,valorprevisto) select concat(numero,'-1'),?,total from ?",
             pagamento.Empresa, Identificador(pagamento.Tabela)});
        return !porUmColega;
    };
    CriaAtividade(ParaBruno());
    AbreComo("BRUNO");
    VaiParaAba("PgSub", 2);
    // The first press is refused because the activity has no value. For the second the function
    // above reports a colleague's payment, so no note is added to the description.
    robo_.Ok("Valor zerado").Ok("já existem pagamentos");
    Clica(Janela(), "Associar Pagamento no Financeiro");
    Sql("update atendcli set total=1500");
    Clica(Janela(), "Associar Pagamento no Financeiro");
    EXPECT_EQ(Valor("select problema from atendcli"), "Ligar para o cliente");
    Sql("delete from recpag");
    porUmColega = false;
    Clica(Janela(), "Associar Pagamento no Financeiro");
    EXPECT_EQ(TextosDaColuna(Grade("DbgRecPag"), "valorprevisto"), QStringList{"1.500,00"});

    // The title becomes type 2, and one each of types 3 and 5 join it under the same document.
    // Only the type 2 row may be handed over for a slip.
    Sql("update recpag set tipo='2'");
    Sql("insert into recpag (documento,tipo) select documento,'3' from recpag");
    Sql("insert into recpag (documento,tipo) select documento,'5' from recpag limit 1");
    size_t boletos = 0;
    Navegacao.ImprimeBoletos = [&](const QString&, const std::vector<qint64>& recnos) { boletos = recnos.size(); };
    Clica(Janela(), "Emitir Boleto Bancário");
    EXPECT_EQ(boletos, 1u) << "a card's fee and a commission get none";

    // The title has left recpag but is known in hstconta. Another press must neither post it again
    // nor add a second note.
    Sql("insert into hstconta (documento) select documento from recpag");
    Sql("delete from recpag where tipo='2'");
    Foco(Grade("DbgRecPag"));
    BotaoDe(Janela(), "Associar Pagamento no Financeiro")->click();
    EXPECT_EQ(Valor("select problema from atendcli"),
              "Ligar para o cliente\r\nPagamento " + numero_ + "-1 R$ 1.500,00  Usuário:BRUNO");

    // The title now exists only in hstcobra, after an agreement. It still counts as a payment of
    // this activity, and posting is refused with a reason of its own.
    Sql("insert into hstcobra (documento) select documento from hstconta");
    Sql("delete from hstconta");
    EXPECT_TRUE(TemTitulos(numero_)) << "or the activity could not be concluded";
    robo_.Ok("já entraram em um parcelamento");
    Clica(Janela(), "Associar Pagamento no Financeiro");
}

TEST_F(OrganizadorDeAtividades, ThePaymentsAreThoseThatCountAndWhatIsOwedAfterASplit) {
    CriaAtividade(ParaBruno());
    const auto lanca = [](const QString& documento, const char* cliente, int valor, const char* tipo, bool pago,
                          const char* grupo = "", const char* vinculo = "") {
        // An unpaid title gets a null date, and an empty vinculo is stored as null.
        Sql(
            {"insert into recpag (documento,cliente,valorprevisto,tipo,datapagamento,documentoauxiliar,vinculo) values "
             "(?,?,?,?,if(?,'2024-03-15',null),?,nullif(?,''))",
             documento, cliente, valor, tipo, int(pago), grupo, vinculo});
    };
    lanca(numero_ + "-F01", "ACME", 120, "4", true);
    // These two carry a vinculo of D and repeat the 120 of the title before them as 100 and 20.
    // They must not show beside it.
    lanca(numero_ + "-F01-D", "ACME", 100, "4", true, "", "D");
    lanca(numero_ + "-F01-D", "ACME", 20, "4", true, "", "D");
    // F02 was replaced by the agreement in its documentoauxiliar. In place of its 100 the list
    // shows the 60 and 40 owed by the same client; the 70 under that number belong to another
    // client.
    lanca(numero_ + "-F02", "ACME", 100, "4", true, "DT-00000001/a0{M}");
    lanca("DT-00000001/a0", "ACME", 60, "2", false, "DT-00000001/a0");
    lanca("DT-00000001/a0", "ACME", 40, "2", false, "DT-00000001/a0");
    lanca("DT-00000001/a0", "OUTRO", 70, "2", false, "DT-00000001/a0");
    AbreComo("ANA");
    VaiParaAba("PgSub", 2);
    EXPECT_EQ(TextosDaColuna(Grade("DbgRecPag"), "valorprevisto"), (QStringList{"120,00", "60,00", "40,00"}));
    EXPECT_EQ(TextosDaColuna(Grade("DbgRecPag"), "datapagamento"), (QStringList{"15/03/2024", "", ""}));

    // Stands for the accounts window: when the transaction is confirmed the payments on show are
    // read again, without a gesture in this window.
    TTransacaoDeTitulos noContasAReceber;
    Sql("update recpag set datapagamento='2024-03-14' where valorprevisto=60");
    noContasAReceber.Confirma();
    QCoreApplication::processEvents();
    EXPECT_EQ(TextosDaColuna(Grade("DbgRecPag"), "datapagamento"), (QStringList{"15/03/2024", "14/03/2024", ""}));
}

/// Whoever saw it there would not have billed the second one.
TEST_F(OrganizadorDeAtividades, PagesThatWereNotReadShowNothingOfTheActivityBefore) {
    CriaAtividade(ParaBruno());
    Sql("insert into atendcli (numero,cliente,responsavel,inicio) values ('AT-2','MAR','BRUNO',now())");
    Sql({"insert into recpag (documento,valorprevisto) values (?,100)", numero_});
    Abre();
    const auto escolhe = [](const QString& atividade) {
        auto* arvore = ControleDe<QTreeWidget>(Janela());
        arvore->setCurrentItem(arvore->findItems(atividade, Qt::MatchStartsWith | Qt::MatchRecursive).at(0));
    };
    escolhe(numero_);
    // Visits both pages so that they hold the first activity's data, and ends on page 0 so that
    // choosing the next activity does not read them.
    for (const int pagina : {1, 2, 0}) VaiParaAba("PgSub", pagina);
    EXPECT_EQ(Grade("DbgRecPag")->model()->rowCount(), 1);
    EXPECT_NE(ControleDe<TMemo>(Janela(), "RicCompleto")->Texto(), "");
    escolhe("AT-2");
    for (const int pagina : {1, 2}) {
        Protege([&] {
            // With this set the page is turned but its data cannot be read. The page has to be
            // empty then, and not keep what it had of the other activity.
            TConexao::Desistiu = true;
            VaiParaAba("PgSub", pagina);
        });
    }
    EXPECT_EQ(Grade("DbgRecPag")->model()->rowCount(), 0);
    EXPECT_EQ(ControleDe<TMemo>(Janela(), "RicCompleto")->Texto(), "");
}

TEST_F(OrganizadorDeAtividades, ANewValueThatNobodyWillBillIsPointedOut) {
    MostraTodosOsCampos();
    CriaAtividade(ParaBruno());
    Sql({"insert into recpag (documento) values (?)", numero_});
    Sql("insert into concluid (numero,atendente) values ('AT-00000001/23','ANA')");
    Sql("insert into vendedor (apelido,direitosenha,demissao) values ('DIEGO','x',curdate())");
    Sql("insert into atendcli (numero,atendente,responsavel,solucao,fim) values "
        "('AT-00000002/23','ANA','DIEGO','Feito',now())");
    // Three reasons why a changed value would go unbilled: payments already posted, an archived
    // activity, and a responsible person who has been dismissed. The flag says in which list the
    // activity is opened.
    const std::tuple<QString, bool, const char*> casos[] = {
        {numero_, false, "pagamentos dele já foram lançados"},
        {"AT-00000001/23", true, "já está arquivada"},
        {"AT-00000002/23", false, "[DIEGO] não entra mais no sistema. Lance agora o Pagamento"}};
    for (const auto& [numero, arquivada, aviso] : casos) {
        Abre({.Numero = numero, .Concluidas = arquivada});
        VaiParaAba("PgEsquerdo", 4);
        Preenche(Campo("DbValor"), "800");
        robo_.Ok(aviso);
        Clica(Janela(), "Salvar");
    }
}

TEST_F(OrganizadorDeAtividades, TitlesThatStayWithAFormerClientArePointedOut) {
    CriaAtividade(ParaBruno());
    Sql({"insert into recpag (documento,cliente,tipo) values (?,'PADARIA CENTRAL','2')", numero_});
    Abre({.Numero = numero_});
    Sql("insert into cliente (fantasia) values ('MERCADO')");
    Preenche(Campo("DbResumoProblema"), "MERCADO");
    // Leaving the field takes in the client. He is renamed only after that, so the save has to
    // check him again and refuses.
    Foco(Campo("DbNomeAtividade"));
    Sql("update cliente set fantasia='MERCEARIA'");
    robo_.Ok("[MERCADO] mudou de nome");
    Clica(Janela(), "Salvar");
    Sql("update cliente set fantasia='MERCADO'");
    // The change of client is saved, and the notice says that the title already posted still bears
    // the former name.
    robo_.Ok("continuam em nome de [PADARIA CENTRAL]");
    Clica(Janela(), "Salvar");
    EXPECT_EQ(Valor("select cliente from atendcli"), "MERCADO");

    // An agreement has replaced them.
    Sql("delete from recpag");
    // The same notice has to come when the title is found only in hstcobra.
    Sql({"insert into hstcobra (documento,cliente) values (?,'MERCADO')", numero_});
    Preenche(Campo("DbResumoProblema"), "PADARIA CENTRAL");
    Foco(Campo("DbNomeAtividade"));
    robo_.Ok("continuam em nome de [MERCADO]");
    Clica(Janela(), "Salvar");

    // Without follow-ups the activity may be deleted, and what remains is the question about its
    // payments. It is answered with no.
    Sql("delete from andamat");
    Abre({.Numero = numero_});
    robo_.Nao("pagamentos dele continuam no Financeiro");
    Clica(Janela(), "Excluir Item");
}

TEST_F(OrganizadorDeAtividades, NobodyNamesAClientWhomTheyMayNotSee) {
    Sql("insert into cliente (fantasia,vendedor) values ('MERCADO','RUI LIMA')");
    // Without this right, clients of another seller are not for her, and MERCADO belongs to one.
    DefineDireito("cliveroutrovendedor", false);
    CriaAtividade(ParaBruno());
    TForm& janela = Abre({.Numero = numero_});
    Preenche(Campo("DbResumoProblema"), "mercado");
    Foco(Grade("DbgAcompanhamento"));
    robo_.Ok("é de outra empresa ou de outro vendedor");
    Clica(janela, "Salvar");
    // The cursor returns to the field that has to be corrected, although the grid had the focus.
    EXPECT_EQ(janela.focusWidget(), Campo("DbResumoProblema"));
    Clica(janela, "Cancelar");
    EXPECT_EQ(Valor("select cliente from atendcli"), "PADARIA CENTRAL");

    Tecla(janela, Qt::Key_Insert);
    robo_.Ok("é de outra empresa ou de outro vendedor");
    Digita(janela, "mercado\n");
    // A name that is not registered at all brings no message: only a client who exists and may not
    // be seen is refused.
    Preenche(Campo("IncluirCliente"), "Mudança de loja");
    Foco(Campo("Descrição da Atividade"));

    // Her own company's MERCADO has another seller, the one of FILIAL has none. The activity is
    // tied to the second although the first would be nearer.
    Sql("update cliente set id_cliente=20,empresa='MATRIZ' where fantasia='MERCADO'");
    Sql("insert into cliente (id_cliente,fantasia,empresa) values (21,'MERCADO','FILIAL')");
    TNovaAtividade doMercado = ParaBruno();
    doMercado.Cliente = "MERCADO";
    CriaAtividade(doMercado);
    EXPECT_EQ(Valor("select id_cliente from atendcli where cliente='MERCADO'"), "21") << "the one whom she sees";
}

TEST_F(OrganizadorDeAtividades, AnActivityIsForTheNamesakeWhoWasChosen) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    Sql("insert into cliente (id_cliente,fantasia,empresa,apelido) values (21,'PADARIA CENTRAL','FILIAL','Bia'),"
        "(20,'PADARIA CENTRAL','MATRIZ','Zé'),(22,'MERCADO','FILIAL','')");
    // Client and id of each row in the order of creation, joined by spaces, so that the last
    // activity is at the end.
    const auto deQuem = [](const char* tabela = "atendcli") {
        return Linhas({"select cliente,id_cliente from ? order by recno", Identificador(tabela)}).join(' ');
    };
    const auto contato = [] { return Valor("select contato from atendcli"); };
    QString proposta;
    // Takes the place of the window for choosing a client. It notes what was proposed and picks
    // the namesake of FILIAL.
    Navegacao.EscolheClienteDaAtividade = [&](const QString& cliente, const QString& empresa) {
        proposta = cliente + " " + empresa;
        return TClienteEscolhido{"PADARIA CENTRAL", "FILIAL"};
    };
    const auto escolhe = [](const QString& campo) {
        Foco(Campo(campo));
        Tecla(Janela(), Qt::Key_F3);
    };
    TNovaAtividade atividade = ParaBruno();
    atividade.Contato = "Zé";
    CriaAtividade(atividade);
    EXPECT_EQ(deQuem(), "PADARIA CENTRAL|20") << "the one of the user's company";
    AbreComo("CARLA");
    // The key must not get round the rule that only the creator may change the client: CARLA's
    // choice is refused and nothing changes.
    robo_.Ok("só pode ser alterado por [ANA]");
    escolhe("DbResumoProblema");
    Clica(Janela(), "Salvar");
    EXPECT_EQ(deQuem(), "PADARIA CENTRAL|20");

    AbreComo("ANA");
    escolhe("DbResumoProblema");
    EXPECT_EQ(proposta, "PADARIA CENTRAL MATRIZ");
    Clica(Janela(), "Salvar");
    EXPECT_EQ(deQuem(), "PADARIA CENTRAL|21");
    EXPECT_EQ(contato(), "Bia");
    // The company typed decides between the namesakes. VENDAS is no company, so the one of the
    // user's own company is taken, and the contact changes with the client.
    for (const auto& [setor, id, dele] :
         {std::tuple{"MATRIZ", "20", "Zé"}, {"VENDAS", "20", "Zé"}, {"FILIAL", "21", "Bia"}}) {
        Preenche(Campo("DbSetor"), setor);
        Clica(Janela(), "Salvar");
        EXPECT_EQ(deQuem(), QString("PADARIA CENTRAL|") + id) << "the one of the company that is to bill him";
        EXPECT_EQ(contato(), dele);
    }
    // MERCADO is the only one of his name and is found although he belongs to FILIAL. An
    // unregistered name is stored with id 0, and both leave the contact empty.
    for (const auto& [nome, id] : {std::pair{"mercado", "MERCADO|22"}, {"Mudança", "MUDANÇA|0"}}) {
        Preenche(Campo("DbResumoProblema"), nome);
        Clica(Janela(), "Salvar");
        EXPECT_EQ(deQuem().toUpper(), id);
        EXPECT_EQ(contato(), "");
    }

    const auto muda = [](const QString& cliente, const QString& setor) {
        Preenche(Campo("DbResumoProblema"), cliente);
        Preenche(Campo("DbSetor"), setor);
    };
    muda("Padaria Central", "FILIAL");
    Clica(Janela(), "Salvar");
    EXPECT_EQ(deQuem().toUpper(), "PADARIA CENTRAL|21") << "the one of the company typed with him";
    // Puts an unrelated client in between, so that the next result cannot be left over from the
    // one before.
    muda("Mudança", "VENDAS");
    Clica(Janela(), "Salvar");
    // MATRIZ alone would lead to client 20. A client picked from the list weighs more than the
    // company typed.
    muda("Padaria", "MATRIZ");
    escolhe("DbResumoProblema");
    Clica(Janela(), "Salvar");
    EXPECT_EQ(deQuem(), "PADARIA CENTRAL|21") << "the one who was picked";
    EXPECT_EQ(contato(), "Bia");
    muda("Mudança", "VENDAS");
    Clica(Janela(), "Salvar");

    Tecla(Janela(), Qt::Key_Insert);
    escolhe("IncluirCliente");
    Digita(Janela(), "\nCobrar\nLigar hoje");
    EXPECT_TRUE(TextoDoControle(Campo("Contato :")).contains("Bia"));
    ControleDe<TCombo>(Janela(), "Responsável :")->DefineTexto("ANA");
    // Client 20 still bears this name. The activity was meant for 21, so the save must refuse and
    // not fall back on the namesake.
    Sql("update cliente set fantasia='PADARIA B' where id_cliente=21");
    robo_.Ok("[PADARIA CENTRAL] mudou de nome");
    Clica(Janela(), "Siga");
    Sql("update cliente set fantasia='PADARIA CENTRAL' where id_cliente=21");
    Clica(Janela(), "Siga");
    EXPECT_TRUE(deQuem().endsWith(" PADARIA CENTRAL|21")) << deQuem().toStdString();

    const QString nova = Valor("select max(numero) from atendcli");
    // The return date is given along with the conclusion, so the activity is archived, and the id
    // has to go with it into concluid.
    ConcluiAtividade({nova}, "Feito", Variaveis.DataHoraHoje, Variaveis.DataHoraHoje);
    EXPECT_EQ(deQuem("concluid"), "PADARIA CENTRAL|21");
}

TEST_F(OrganizadorDeAtividades, ACompanyRenamedSinceItWasTypedStillBillsTheActivity) {
    Sql("insert into empresa (descricao,ativo) values ('FILIAL','S')");
    // Makes the new company known to this session before it is typed into the field.
    AtualizaAlcance();
    CriaAtividade(ParaBruno());
    AbreComo("ANA");
    Preenche(Campo("DbSetor"), "Filial");
    // The company is renamed between typing and saving. What is written must lead to the company
    // under its new name, or nobody could be billed.
    Sql("update empresa set descricao='SUL' where descricao='FILIAL'");
    Clica(Janela(), "Salvar");
    EXPECT_EQ(EmpresaDaAtividade(LeSql("select * from atendcli").Primeira()), "SUL");
}

TEST_F(OrganizadorDeAtividades, AClientTypedAgainAfterAnotherWasPickedIsStillHimself) {
    Sql("insert into cliente (id_cliente,fantasia) values (20,'PADARIA'),(21,'MERCADO')");
    Navegacao.EscolheClienteDaAtividade = [](const QString&, const QString&) {
        return TClienteEscolhido{"MERCADO", ""};
    };
    Tecla(Abre(), Qt::Key_Insert);
    Digita(Janela(), "PADARIA\nCobrar\nLigar hoje");
    ControleDe<TCombo>(Janela(), "Responsável :")->DefineTexto("ANA");
    // The first client is replaced by one picked from the list, and then typed again by hand. The
    // id that came with the pick has to go, or PADARIA would be stored with 21.
    Foco(Campo("IncluirCliente"));
    Tecla(Janela(), Qt::Key_F3);
    Preenche(Campo("IncluirCliente"), "PADARIA");
    Clica(Janela(), "Siga");
    EXPECT_EQ(Linhas("select cliente,id_cliente from atendcli"), QStringList{"PADARIA|20"});
}

TEST_F(OrganizadorDeAtividades, AnAttachmentsRowFollowsItsTransfer) {
    TNovaAtividade nova = ParaBruno();
    // The name contains path characters because it becomes part of the folder for received files.
    nova.Cliente = "../../AÇÃO";
    CriaAtividade(nova);
    const QString arquivo = PreparaCaminho("carta.txt");
    GravaArquivo(arquivo, "texto");
    const TServidorFtp servidor;
    // A new window for the user, opened at the page of the attachments.
    const auto abreComo = [&](const QString& apelido) {
        AbreComo(apelido);
        VaiParaAba("PgEsquerdo", 5);
    };
    const auto aperta = [](const QString& botao) { BotaoDe(Janela(), botao)->click(); };
    const auto remotos = [&] { return QDir(servidor.Caminho("anexos")).entryList(QDir::Files); };
    abreComo("CARLA");
    robo_.Ok("defina primeiro na configuração de FTP do quilar");
    aperta("Enviar");

    TContaFtp errada = servidor.Conta("anexos");
    errada.Senha = "errada";
    Configuracoes.FtpAtividades = errada;
    // The wrong password lets the transfer fail. No row may be written for a file that is not on
    // the server, as the comparison below confirms.
    robo_.Arquivo(arquivo).Ok().Ok("transferência não foi efetivada");
    aperta("Enviar");
    Configuracoes.FtpAtividades = servidor.Conta("anexos");
    // The same file is sent twice and must get two names on the server, so that the second does
    // not replace the first.
    for (int vez = 0; vez < 2; ++vez) {
        robo_.Arquivo(arquivo);
        aperta("Enviar");
    }
    EXPECT_EQ(Linhas("select concat(arquivotipo,'.zip') from atendclianexo order by 1"), remotos());
    ASSERT_EQ(remotos().size(), 2);

    abreComo("BRUNO");
    robo_.Janela("Acessar arquivo baixado", [](QWidget&) {})
        .Sim("remove o anexo")
        .Ok("só quem pode remover esse arquivo é [CARLA] ou [ANA]");
    aperta("Trazer");
    aperta("Remover");
    const QString nome = Valor("select arquivotipo from atendclianexo order by recno");
    // The folder shows how the names are cleaned: the four dots become underscores, the slashes
    // disappear, and accents and capitals go. The client is followed by the number and the sender.
    const QString copia = CaminhoPrograma("ostrela/anexo/recebido/____acao_at-00000123a0_carla") + "/" + nome + ".txt";
    EXPECT_EQ(LeArquivo(copia), "texto");
    // The user's own changes to the received copy must survive fetching the same attachment again.
    GravaArquivo(copia, "texto revisto");
    robo_.Janela("Acessar arquivo baixado", [](QWidget&) {});
    aperta("Trazer");
    EXPECT_EQ(LeArquivo(copia), "texto revisto");

    abreComo("ANA");
    // While the file cannot be deleted from the server, its row has to stay, or the file would be
    // left there with nothing that leads to it.
    Configuracoes.FtpAtividades = errada;
    robo_.Sim("remove o anexo").Ok().Ok("transferência não foi efetivada");
    aperta("Remover");
    EXPECT_EQ(Valor("select count(*) from atendclianexo"), "2");
    Configuracoes.FtpAtividades = servidor.Conta("anexos");
    // Archived by a colleague while this list was open.
    Sql("update atendclianexo set recno=recno+100 order by recno desc");
    robo_.Sim("remove o anexo").Ok("ou a atividade arquivada, em outra máquina");
    aperta("Remover");
    EXPECT_EQ(remotos().size(), 2);
    Sql("update atendclianexo set recno=recno-100 order by recno");
    // One file is already missing on the server. Its row must still be removable, while the first
    // answer, no, removes nothing.
    QFile::remove(servidor.Caminho("anexos/" + nome + ".zip"));
    robo_.Nao("remove o anexo").Sim("remove o anexo").Sim("remove o anexo");
    for (int vez = 0; vez < 3; ++vez) aperta("Remover");
    EXPECT_EQ(Valor("select count(*) from atendclianexo"), "0");
    EXPECT_EQ(remotos(), QStringList());
}

TEST_F(OrganizadorDeAtividades, PrintsTheListAndTheOpenActivity) {
    TNovaAtividade nova = ParaBruno();
    nova.Total = 1300;
    CriaAtividade(nova);
    // A second, private activity without copies, whose client also begins with PAD. CARLA has no
    // part in it, so no listing may show it to her.
    nova.Cliente = "PADARIA SECRETA";
    nova.Privado = true;
    nova.Copias.clear();
    CriaAtividade(nova);
    // Two telephones hold only the empty mask and must not be printed; the third has a number.
    Sql("insert into clipot (fantasia,apelido,endereco,numero,bairro,fonecomercial,celular,whatsapp) values "
        "('PADARIA CENTRAL','Zé','Rua A','12','Centro','(  )     -    ','(  )     -    ','71988887777')");
    Sql("insert into concluid (numero,empresa,cliente) values ('AT-00000001/23','FILIAL','PADARIA CENTRAL')");
    Sql("insert into andamhs (numero,andamento) values ('AT-00000001/23','Arquivado')");
    GravaArquivo(
        PreparaCaminho("fastreport/varnel.fr3"),
        "modelo 1\ndetalhe frxDBDandamat\n  linha 5\n    texto 0 0 90 5 \"[andamento] para [TituloPrincipal]\"\n");
    QStringList enderecados;
    // The function is a global that other tests use too, so the former one is put back when this
    // test ends.
    const QScopedValueRollback compositor(Navegacao.CriarEmailUnico);
    Navegacao.CriarEmailUnico = [&](const TEmailRelatorio& email) { enderecados << email.Associado; };
    const auto imprime = [](int escolha) {
        Clica(Janela(), "Preview");
        ControleDe<QListWidget>(Janela(), "CbTipoListagem")->setCurrentRow(escolha);
        Clica(Janela(), "Siga");
        // Takes ownership of the viewer so that it is gone before the next print. There is none
        // when printing was refused, and the text is then empty.
        const std::unique_ptr<TVisorRelatorio> visor(FormAberto<TVisorRelatorio>());
        if (visor && escolha == 3) Clica(*visor, "E-mail");
        if (visor) SalvaPng(visor->Documento(), QString("atividades_%1").arg(escolha));
        return visor ? TextoDoDocumento(visor->Documento()) : QString();
    };
    PassaPara("CARLA");
    Abre({.Cliente = "PAD"});
    for (int listagem = 0; listagem < 3; ++listagem) {
        const QString texto = imprime(listagem);
        EXPECT_TRUE(texto.contains(numero_) && texto.contains("(Cliente=PAD)") && !texto.contains("SECRETA"))
            << texto.toStdString();
        // The first listing leaves out the description, and the other two include it.
        EXPECT_EQ(texto.contains("Ligar para o cliente"), listagem > 0);
    }
    // This print is for one activity. With the list open but none chosen it is refused.
    robo_.Ok("você precisa entrar no Atendimento");
    imprime(3);
    Abre({.Numero = numero_});
    // The window still shows 1300. The print has to read the value again, and it bears the amount
    // twice.
    Sql("update atendcli set total=1234.5");  // by a colleague
    const QString nota = imprime(3);
    EXPECT_TRUE(nota.count("R$ 1.234,50") == 2 && nota.contains("Rua A, 12 Centro") && nota.contains("Zé") &&
                nota.contains("71988887777") && !nota.contains("(  )"))
        << nota.toStdString();
    // The address comes from the register of potential clients here, so without this right it
    // disappears.
    DefineDireito("clientepotencialver", false);
    EXPECT_FALSE(imprime(3).contains("Rua A"));
    // When the client who would be billed is another seller's, no namesake of another company takes their place.
    Sql("insert into cliente (fantasia,empresa,endereco,vendedor) values "
        "('PADARIA CENTRAL','FILIAL','Rua C',''),('PADARIA CENTRAL','MATRIZ','Rua B','RUI LIMA')");
    // The registered clients now come before the potential one, and the activity belongs to
    // MATRIZ, hence Rua B. Nothing yet forbids her another seller's clients.
    EXPECT_TRUE(imprime(3).contains("Rua B"));
    Sql("insert into empresa (descricao,empresanomecompleto) values ('FILIAL','Filial Ltda')");
    Sql("update atendcli set empresa='FILIAL'");
    Abre({.Numero = numero_});
    const QString daFilial = imprime(3);
    EXPECT_TRUE(daFilial.count("Filial Ltda") == 2 && daFilial.contains("Rua C")) << "what the client signs and pays";
    Sql("update atendcli set empresa='MATRIZ'");
    Abre({.Numero = numero_});
    // Without this right the client of MATRIZ is not for her. No street at all may appear, neither
    // his nor that of the namesake in FILIAL.
    DefineDireito("cliveroutrovendedor", false);
    EXPECT_FALSE(imprime(3).contains("Rua "));

    Abre({.Numero = "AT-00000001/23", .Concluidas = true});
    // Scripted beforehand because this viewer is dealt with while the print is still running. The
    // text comes from the small model written above, with the follow-up and the company's full
    // name filled in.
    robo_.Janela<TVisorRelatorio>([](TVisorRelatorio& visor) {
        EXPECT_EQ(TextoDoDocumento(visor.Documento()).trimmed(), "Arquivado para Filial Ltda");
        Clica(visor, "E-mail");
    });
    imprime(4);
    // Several prints were sent by e-mail, and all of them have to offer the same client's
    // addresses.
    enderecados.removeDuplicates();
    EXPECT_EQ(enderecados, QStringList("PADARIA CENTRAL")) << "whose addresses are offered";
}

}  // namespace
}  // namespace torvic
