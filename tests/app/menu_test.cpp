/*
 * Drives the main menu as a user would, by logins, clicks and keys, and checks what follows in
 * rights, settings, open windows and backups. Windows that wait for an answer are scripted on a
 * TRobo, which has to know them before the click that opens them. Session and settings are global
 * state that the tests alter through the forms, the database or directly. Where backups are
 * counted, the hook in Navegacao is replaced under a scope guard that puts the real one back.
 */
#include "activities/mensageiro/dialogo.h"
#include "app/acesso/entrada.h"
#include "app/janelas/info_sistema.h"
#include "app/menu/menus.h"
#include "app/programa_de_teste.h"
#include "base/erro.h"
#include "common/chaves/definicoes.h"
#include "common/chaves/direitos.h"
#include "common/chaves/interruptores.h"
#include "config/global/configuracao_global.h"
#include "core/estado/configuracoes.h"
#include "core/estado/marcador.h"
#include "core/navegacao.h"
#include "maintenance/backup/copia.h"
#include "platform/sql/transacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/widgets/controles.h"
#include "platform/widgets/eventos.h"
#include "reports/empresa.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using MenuPrincipal = TTesteDoPrograma;

TEST_F(MenuPrincipal, EveryMenuFitsTheScreenAndNamesKnownRights) {
    AbreComoAna();
    std::vector<TMenu> menus = Menus();
    for (const TMenu& menu : menus) {
        Escolhe(menu.Titulo);
        SalvaPng(Menu(), "menu_" + menu.Icone);
        EXPECT_LE(Menu().minimumSizeHint().height(), 700) << menu.Titulo.toStdString();
    }
    // The bar joins only after the first loop, because it has no title that Escolhe could pick.
    menus.push_back({.Itens = BarraDeAtalhos()});
    for (const TMenu& menu : menus) {
        for (const TItemMenu& item : menu.Itens) {
            // An item may do without a right, but one that is named must be found in SenhaBase, so
            // a misspelt name fails here.
            EXPECT_TRUE(item.Direito.isEmpty() || SenhaBase().Busca(item.Direito)) << item.Direito.toStdString();
        }
    }
}

TEST_F(MenuPrincipal, AMissingRightGreysItsButtonFromTheNextLogin) {
    AbreComoAna();
    // Goes to the stored rights while the session keeps those it loaded at login, which is why the
    // button stays enabled until ANA has entered again.
    GravaDireito(Variaveis.IdUsuario.toInt(), "geralrelatoriover", false);
    // The program has to exist, or the button could be grey for want of it and the test would say
    // nothing about the right.
    GravaArquivo(CaminhoPrograma("torvicdesktoprelatorio.exe"), {});
    Escolhe("Relatórios");
    EXPECT_TRUE(BotaoDe(Menu(), "Relatório")->isEnabled());
    TrocaUsuario();
    Entra("ANA", "123");
    Escolhe("Relatórios");
    EXPECT_FALSE(BotaoDe(Menu(), "Relatório")->isEnabled());
    EXPECT_TRUE(BotaoDe(Menu(), "Gráfico")->isEnabled());
}

TEST_F(MenuPrincipal, SavedSettingsHoldAsSoonAsTheirFormCloses) {
    AbreComoAna();
    TRobo robo;
    // Queued before Aciona, since the form is worked by this handler while it is open.
    robo.Janela<TConfiguracaoGlobal>([](TConfiguracaoGlobal& form) {
        Preenche(form.Revela("PgVariaveisGlobais", "multaatraso"), "2");
        // Typed as four digits; the setting then begins with 23:59.
        Preenche(form.Revela("PgBackupProgramado", "DbHorarioBackup"), "2359");
        Preenche(form.Revela("PgBotoesdeAtalho", "hintbotao3"), "Planilha");
        Tecla(form, Qt::ALT | Qt::Key_S);
    });
    robo.Ok("Alterações Gravadas");
    Aciona("Utilitários", "Configuração");
    // Lets whatever the closing form has queued run before the settings are read.
    QCoreApplication::processEvents();
    EXPECT_EQ(Configuracoes.MultaAtraso, 2);
    EXPECT_TRUE(Configuracoes.BackupProgramado.startsWith("23:59"));
    EXPECT_TRUE(BotaoDe(Menu(), "Planilha"));
}

TEST_F(MenuPrincipal, TheFineForLatePaymentAndTheFirmsAddressFollowAColleaguesChangeWithinAMinute) {
    AbreComoAna();
    // Written straight to the database, as from another computer, so the copy in Configuracoes
    // stays old until the timer below runs.
    GravaSql("update configferrolimbado set multaatraso=2");
    GravaSql("update configgeral set empresa='Nova Ltda',enderecoempresa2='Rua Nova, 9'");
    // Calls the timer's handler directly instead of waiting out the minute.
    TTcTempo::TmRelogioTimer();
    EXPECT_EQ(Configuracoes.MultaAtraso, 2);
    const TDadosEmpresa timbre = TimbreDaEmpresa(Variaveis.EmpresaPadrao);
    EXPECT_EQ(timbre.Nome + '|' + timbre.Remetente, "Nova Ltda|Rua Nova, 9");
}

TEST_F(MenuPrincipal, AShortcutWithoutAProgramOpensItsSetting) {
    AbreComoAna();
    TRobo robo;
    // The focus shows which setting the form was opened for. The assertion leaves the handler
    // before a null focus widget could be used.
    robo.Janela<TConfiguracaoGlobal>([](TConfiguracaoGlobal& form) {
        ASSERT_TRUE(form.focusWidget());
        EXPECT_EQ(form.focusWidget()->objectName(), "hintbotao1");
        form.close();
    });
    Aciona("Utilitários", "Configure");
}

TEST_F(MenuPrincipal, ASecondClickBringsThePaymentFormsForward) {
    AbreComoAna();
    Aciona("Tabelas", "Forma Pagam");
    Clica(Menu(), "Forma Pagam");
    // A second copy of the form would raise the count above two.
    EXPECT_EQ(FormsAbertos().size(), 2);
}

TEST_F(MenuPrincipal, LogOffClosesTheOpenWindowsUnlessOneRefuses) {
    struct TTeimosa : TForm {
        TTeimosa() : TForm("Cadastro") {}
        // Runs while the window is closing, and the refusal stops the log-off as a whole: ANA is
        // still the active user afterwards.
        void Fechando() override {
            if (Recusa) Aborta();
        }
        bool Recusa = true;
    } cadastro;
    AbreComoAna();
    cadastro.show();
    Menu().close();
    EXPECT_EQ(Variaveis.UsuarioAtivo, "ANA");
    // Nor does the window open whose Salvar ends the program.
    Aciona("Utilitários", "Rede");

    cadastro.Recusa = false;
    Tecla(Menu(), Qt::Key_Escape);
    EXPECT_FALSE(cadastro.isVisible());
    // Logging off also has to drop the rights, remove the marker file and bring the count of
    // logins in usuario back to zero.
    EXPECT_FALSE(TemDireito("CobrancaVer"));
    EXPECT_FALSE(QFile::exists(MarcadorDoModulo()));
    EXPECT_EQ(ValorSql("select qtde from usuario"), 0);
    TRobo robo;
    // Prepared before the last close, which meets no logged-in user any more and therefore leaves
    // the program after this question.
    robo.Nao("Gostaria de fazer backup");
    EXPECT_TRUE(Menu().close()) << "at the login the close box ends the program";
}

TEST_F(MenuPrincipal, AnEscMeantForAWindowThatClosedByItselfLogsNobodyOff) {
    AbreComoAna();
    // In the first round a window has just closed by itself, and the Esc that follows must not log
    // ANA off. The second opens none, so the same key does log her off and the name becomes empty.
    for (const char* usuario : {"ANA", ""}) {
        if (*usuario) {
            auto* pronta = new TForm("Pronta");
            pronta->Mostra();
            pronta->FechaPronta();
        }
        Tecla(Menu(), Qt::Key_Escape);
        EXPECT_EQ(Variaveis.UsuarioAtivo, usuario);
    }
}

TEST_F(MenuPrincipal, ADoubleClickLeavesTheKeyboardToTheWindowThatItsFirstPressOpened) {
    AbreComoAna();
    Escolhe("Cobrança");
    // Mapped into the menu's coordinates because both presses go to its native window and not to
    // the button.
    const QPoint ponto = BotaoDe(Menu(), "Ocorrência")->mapTo(&Menu(), QPoint(9, 9));
    QWindow* janela = Menu().windowHandle();
    QTest::mouseClick(janela, Qt::LeftButton, {}, ponto);
    // A QPointer turns null if the window is destroyed, so the comparison at the end cannot
    // succeed on a stale address.
    QPointer<QWidget> aberta;
    ASSERT_TRUE(EsperaAte([&] { return (aberta = QApplication::activeWindow()) && aberta != &Menu(); }));
    Ativa(Menu());  // as the desktop does at the second press
    // Sent by hand to the menu's window, which is where the second press lands although the first
    // has already opened another.
    QMouseEvent segunda(QEvent::MouseButtonDblClick, ponto, janela->mapToGlobal(ponto), Qt::LeftButton, Qt::LeftButton,
                        {});
    QCoreApplication::sendEvent(janela, &segunda);
    EXPECT_TRUE(EsperaAte([&] { return QApplication::activeWindow() == aberta; })) << "an Esc would log her off";
}

TEST_F(MenuPrincipal, AnEscClosesTheChatThatStaysAboveTheMenuBeforeItLogsOff) {
    AbreComoAna();
    // Minimised, so the first Esc has to pass it by and close the chat with CAIO; the second logs
    // off although this one was not closed by either check.
    TRumbelDialogo::Abre("BIA")->showMinimized();
    TRumbelDialogo::Abre("CAIO");
    Tecla(Menu(), Qt::Key_Escape);
    EXPECT_FALSE(TRumbelDialogo::Aberto("CAIO"));
    EXPECT_EQ(Variaveis.UsuarioAtivo, "ANA");
    Tecla(Menu(), Qt::Key_Escape);
    EXPECT_EQ(Variaveis.UsuarioAtivo, "");
}

TEST_F(MenuPrincipal, LogOffWithTheServerGoneAsksOnce) {
    AbreComoAna();
    // Kept so that the handler can bring the server back in the middle of the log-off.
    const TParametrosConexao servidor = TcDb->Rede.Parametros;
    TcDb->Rede.Parametros.Host = "127.0.0.1";
    TcDb->Rede.Parametros.Porta = 1;
    TRobo robo;
    // By the time of the question the marker file is already gone, so its removal does not wait
    // for the server. The parameters are restored before the answer, which lets the retry succeed
    // and spares a second question.
    robo.Janela("Tentativa (1)", [&](QWidget& pergunta) {
        EXPECT_FALSE(QFile::exists(MarcadorDoModulo()));
        TcDb->Rede.Parametros = servidor;
        Clica(pergunta, "Sim");
    });
    TrocaUsuario();
    EXPECT_EQ(Variaveis.UsuarioAtivo, "");
    EXPECT_TRUE(BotaoDe(Menu(), "Siga"));
}

TEST_F(MenuPrincipal, UtilitiesOpenTheBackupAndTheRestore) {
    AbreComoAna();
    TRobo robo;
    // One chain holds the answers for both actions: the backup is started and confirmed, the
    // restore is only opened and left.
    robo.Responde("Backup de Arquivos", "Siga").Ok("backup/20240315").Responde("Restaurar BackUp", "Esc");
    Aciona("Utilitários", "Backup");
    Aciona("Utilitários", "Restaurar");
    EXPECT_TRUE(QFile::exists(CaminhoPrograma("backup/20240315/vendedor.zip")));
}

TEST_F(MenuPrincipal, TheIntegrityCheckLeavesTheUsersCompaniesInPlace) {
    AbreComoAna();
    TRobo robo;
    robo.Janela("Verificação de Integridade", [](QWidget& janela) {
        Clica(janela, "Indexar arquivos Tmp");
        Clica(janela, "Siga");
        janela.close();
    });
    robo.Sim("deseja fazer a verificação");
    Aciona("Utilitários", "Indexa");
    // The temporary table must still hold the user's one company after the temporary files were
    // indexed with the menu in use.
    EXPECT_THAT(AbrirArquivo("select descricao from tempempresava0", TcDb->Tmp).Textos(), ElementsAre("Empresa"));
}

TEST_F(MenuPrincipal, BackupsRunOnScheduleAndAtExit) {
    AbreComoAna();
    std::vector<TModoBackup> modos;
    QString carimbo;
    // The recorder also stands in for the stamp: while carimbo is empty, a run looks like one that
    // did not succeed.
    const QScopedValueRollback<decltype(Navegacao.BackupGenerico)> backup(
        Navegacao.BackupGenerico,
        [&](TModoBackup modo) { modos.push_back(modo), Configuracoes.UltimoBackup = carimbo; });
    Configuracoes.BackupProgramado = "10:20";
    {
        // An open transaction on the network connection holds the backup back; it ends with this
        // block, before the next call.
        const TTransacao transacao(TcDb->Rede);
        TTcTempo::TmRelogioTimer();
        EXPECT_TRUE(modos.empty());
    }
    TTcTempo::TmRelogioTimer();
    TTcTempo::TmRelogioTimer();  // nothing was stamped, as after a failure
    EXPECT_EQ(LinhasDoLog("BACKUP PROGRAMADO").size(), 0);
    FixaRelogio(HojeDoTeste + 30);  // the clock was ahead once
    TTcTempo::TmRelogioTimer();
    FixaRelogio(HojeDoTeste + 1);
    // The stamp bears the day that the clock now shows, one after HojeDoTeste, so this run counts
    // as made and is the first to reach the log.
    carimbo = "16/03/2024 10:20:30";
    TTcTempo::TmRelogioTimer();
    EXPECT_EQ(LinhasDoLog("BACKUP PROGRAMADO").size(), 1);

    GravaConfigLocal("backupautomatico", true);
    TrocaUsuario();
    TRobo robo;
    robo.Sim("Gostaria de fazer backup");
    Clica(Menu(), "Saída");
    // Five timer calls give three scheduled runs: none inside the transaction, and one of the
    // other four passes without any. The last two are the automatic one that backupautomatico
    // turns on and the one agreed to by Sim.
    EXPECT_THAT(modos, ElementsAre(TModoBackup::Programado, TModoBackup::Programado, TModoBackup::Programado,
                                   TModoBackup::NaSaida, TModoBackup::Manual));
    EXPECT_FALSE(Menu().isVisible());
}

TEST_F(MenuPrincipal, TheScheduledBackupRunsOnAServerWhereNobodyHasLoggedIn) {
    GravaSql("update configgrla0 set backupprogramado='10:20'");
    // Emptied so that the schedule can come only from the row written above, not from memory.
    Configuracoes = {};
    TRobo robo;
    robo.Ok("primeiro acesso");
    Abre();
    int backups = 0;
    const QScopedValueRollback<decltype(Navegacao.BackupGenerico)> backup(Navegacao.BackupGenerico,
                                                                          [&](TModoBackup) { ++backups; });
    {
        // The lock is held over a connection of its own, as another copy of the program would hold
        // it, and is let go at the end of the block.
        TConexao outra(TcDb->Local.Parametros);
        const TTrava emCurso(outra, TravaDoBackup, 0);
        TTcTempo().Tique();
        EXPECT_EQ(backups, 0) << "another copy of the program is making it";
    }
    TTcTempo().Tique();
    EXPECT_EQ(backups, 1);
    // The date goes to the database and not to Configuracoes, so the tick has to look there before
    // it decides.
    GravaSql({"update configgrla0 set ultimobackup=?", HojeDoTeste});
    TTcTempo().Tique();
    EXPECT_EQ(backups, 1) << "another copy has made it";
}

TEST_F(MenuPrincipal, TheScheduledBackupDoesNotInterruptTyping) {
    AbreComoAna();
    int backups = 0;
    const QScopedValueRollback<decltype(Navegacao.BackupGenerico)> backup(Navegacao.BackupGenerico,
                                                                          [&](TModoBackup) { ++backups; });
    Configuracoes.BackupProgramado = "10:20";
    // Created before the key is pressed and ticked itself, whereas the ticks further down use
    // instances made after that key.
    const TTcTempo digitando;
    Tecla(Menu(), Qt::Key_1);
    digitando.Tique();
    EXPECT_EQ(backups, 0);
    {
        TForm visita("Visita");
        visita.Monta({{"Assunto", new TEdit}});  // which belongs to no record yet
        visita.Mostra();
        TTcTempo().Tique();
        EXPECT_EQ(backups, 0);
        // With the wait cut to zero, the tick that was held back a moment ago goes through
        // although the form is still open. The guard restores the wait at the end of the block.
        const QScopedValueRollback esquecida(TTcTempo::EsperaPeloTrabalho, std::chrono::milliseconds(0));
        TTcTempo().Tique();
        EXPECT_EQ(backups, 1) << "a window left open overnight";
    }
    TTcTempo().Tique();
    EXPECT_EQ(backups, 2);

    GravaSql("update configgrla0 set backupprogramado='10:20'");
    TrocaUsuario();
    // A name half typed at the login holds the backup back just as work in a form does.
    Digita(Menu(), "BRUNO");
    TTcTempo().Tique();
    EXPECT_EQ(backups, 2) << "somebody is logging in";
    TRobo robo;
    robo.Nao("Gostaria de fazer backup");
    // Leaving makes the backup that was still due: the count rises to 3 even though the question
    // is answered with no.
    Clica(Menu(), "Saída");
    EXPECT_EQ(backups, 3) << "nobody left it a pause";
}

TEST_F(MenuPrincipal, InformationWindowChoosesTheCompany) {
    GravaSql("insert into empresa (descricao,empresanomecompleto) values ('Filial','Filial Ltda')");
    AbreComoAna();
    TRobo robo;
    robo.Janela("Informações do sistema", [](QWidget& janela) {
        SalvaPng(janela, "informacoes");
        // Sent before the company field is given the focus, these keys must not change the choice;
        // the same letter does so once the field has it.
        for (const auto tecla : {Qt::Key_Down, Qt::Key_F, Qt::Key_Down}) Tecla(janela, tecla);
        EXPECT_EQ(Variaveis.EmpresaPadrao, "Empresa") << "opened to read the version";
        Foco(ControleDe(janela, "Empresa"));
        Digita(janela, "f");
        Tecla(janela, Qt::Key_Escape);
    });
    Clica(Menu(), "Informações do sistema");
    EXPECT_EQ(Variaveis.EmpresaPadrao, "Filial");
    EXPECT_EQ(TimbreDaEmpresa("Filial").Nome, "Filial Ltda");

    // Settings and tables that are saved meanwhile leave it in use, unless it is this computer's company that changed.
    const auto configura = [&](const QString& pagina, const QString& campo, const QString& texto) {
        robo.Janela<TConfiguracaoGlobal>([=](TConfiguracaoGlobal& form) {
            Preenche(form.Revela(pagina, campo), texto);
            Tecla(form, Qt::ALT | Qt::Key_S);
        });
        robo.Ok("Alterações Gravadas");
        Aciona("Utilitários", "Configuração");
        return Variaveis.EmpresaPadrao;
    };
    EXPECT_EQ(configura("PgVariaveisGlobais", "multaatraso", "2"), "Filial");
    EXPECT_EQ(Variaveis.EmpresaNomeCompleto, "Filial Ltda");
    GravaSql("insert into empresa (descricao) values ('Norte')");
    EXPECT_EQ(configura("PgMicroLocal", "CbEmpresaPadrao", "Norte\n"), "Norte");

    // The pairs fit the first digit less one: 3 gives 2 and 25 gives 1. An empty rule gives 0.
    for (const auto& [regra, tipo] : {std::pair{"", 0}, {"1", 0}, {"3", 2}, {"25", 1}}) {
        EXPECT_EQ(TipoPrecoDaRegra(regra), tipo) << regra;
    }
}

TEST_F(MenuPrincipal, WhatIsNeitherInstalledNorFetchableIsGreyUntilItIs) {
    AbreComoAna();
    Escolhe("Fiscal");
    for (const char* botao : {"Curso", "Suporte", "Sped Fiscal"}) {
        EXPECT_FALSE(BotaoDe(Menu(), botao)->isEnabled()) << botao;
        EXPECT_TRUE(BotaoDe(Menu(), botao)->toolTip().contains("servicos.ini")) << botao;
    }
    // Activates another window and then the menu, which looks again for programs and addresses
    // when it comes to the front.
    const auto volta = [this] {
        TForm outra("Outra");
        Ativa(outra);
        Ativa(Menu());
    };
    GravaArquivo(CaminhoPrograma("torvicdesktopsped.exe"), {});
    volta();
    EXPECT_TRUE(BotaoDe(Menu(), "Sped Fiscal")->isEnabled());
    EXPECT_FALSE(BotaoDe(Menu(), "Sintegra")->isEnabled());
    // The program behind Sintegra is still absent; this time an address to fetch it from is what
    // enables the button.
    GravaArquivo(CaminhoPrograma("servicos.ini"), "[downloads]\nendereco=127.0.0.1:1\n");
    volta();
    EXPECT_TRUE(BotaoDe(Menu(), "Sintegra")->isEnabled());
}

}  // namespace
}  // namespace torvic
