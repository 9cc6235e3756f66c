/*
 * Drives the login through the program's main window, as a user would, and checks the outcome in
 * Variaveis, the database, the log and the files. TRobo holds the messages a test expects, in
 * order, and has to be given them before the action that opens them. Entra types a nickname and a
 * password, and TrocaUsuario logs out again; Variaveis.UsuarioAtivo stays blank while nobody is
 * in. The tests cover first access, refused and older passwords, the master password, the services
 * file, the marker of an unclean end and the connection of a shared folder.
 */
#include <QAbstractItemView>
#include <QScopeGuard>
#include <QTabWidget>
#include <QTest>

#include "app/programa_de_teste.h"
#include "common/chaves/definicoes.h"
#include "common/chaves/direitos.h"
#include "common/servicos/servicos.h"
#include "common/sessao/senha_mestra.h"
#include "core/arquivos.h"
#include "core/estado/marcador.h"
#include "db/segredos.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/trava_arquivo.h"
#include "platform/system/processo.h"
#include "registry/pessoal/cadastro_vendedor.h"
#include "support/x11.h"

namespace torvic {
namespace {

using Login = TTesteDoPrograma;

TEST_F(Login, FirstAccessOnAnEmptyDatabaseMakesTheSupervisor) {
    ConectaBancoDeTeste();
    TRobo robo;
    robo.Ok("primeiro acesso").Ok("não pode ficar em Branco").Ok("estão diferentes");
    Abre();
    EXPECT_TRUE(TextoDaJanela(Menu()).contains("Primeira Senha"));
    SalvaPng(Menu(), "primeira_senha");
    // The e-mail is stored trimmed and in lower case, the nickname in upper case. Going on without
    // a password brings the second message, 123 against 132 the third, and the last pair is
    // accepted.
    Digita(Menu(), " A@b.com\nana\n");
    Clica(Menu(), "Siga");
    Digita(Menu(), "123\n132\n123\n123\n");

    const TLinha ana = AbrirArquivo("select * from vendedor where recno=3").Primeira();
    EXPECT_EQ(ana["apelido"].Texto() + " " + ana["tipousuario"].Texto() + " " + ana["empresa"].Texto(),
              "ANA SUPERVISOR Empresa");
    EXPECT_NE(ana["direitosenha"].Texto(), "123");
    EXPECT_EQ(Variaveis.ListaDireitos.size(), std::ssize(SenhaBase().Todas()));
    EXPECT_EQ(Variaveis.EmpresaPadrao, "Empresa");
    EXPECT_EQ(LinhasDoLog("Senha").filter("Inclusão de Primeira Senha [COBRANCA]").size(), 1);
    EXPECT_EQ(LeTexto(CaminhoPrograma("dsk/email.txt")), "a@b.com");
    EXPECT_TRUE(Variaveis.ArquivoNaoCriado.isEmpty());
    EXPECT_EQ(Modulos().currentItem()->text(), "Cobrança");
}

TEST_F(Login, FirstAccessPromotesAStaffRowOfThatName) {
    // A right refused beforehand, which the promotion to supervisor has to override.
    GravaSql("insert into vensenblob (id_vendedor,nome,status) values (1,'CobrancaVer','F')");
    TRobo robo;
    robo.Ok("primeiro acesso");
    Abre();
    Entra("OTÁVIO", "1");
    // Still two rows: the existing one was promoted and no new one was added.
    EXPECT_EQ(ValorSql("select count(*) from vendedor").Inteiro(), 2);
    EXPECT_EQ(Variaveis.TipoUsuarioAtivo, "SUPERVISOR");
    EXPECT_TRUE(TemDireito("CobrancaVer"));
}

TEST_F(Login, ANicknameWithAnApostropheGetsInAgain) {
    TRobo robo;
    robo.Ok("primeiro acesso");
    Abre();
    Entra("D'ÁVILA", "1");
    TrocaUsuario();
    // The first entry writes the nickname and this one looks it up, so the apostrophe has to
    // survive both statements.
    Entra("D'ÁVILA", "1");
    EXPECT_EQ(Variaveis.UsuarioAtivo, QString("D'ÁVILA"));
}

TEST_F(Login, RefusesWhatIsNotTheUsersPassword) {
    AbreComoAna();
    TrocaUsuario();
    SalvaPng(Menu(), "acesso");
    // What the table holds for the password. Typing that value itself must not let anybody in.
    const QString guardada = ValorSql("select direitosenha from vendedor where apelido='ANA'").Texto();

    TRobo robo;
    robo.Ok("ANA, sua senha não confere").Ok("ANA, sua senha não confere").Ok("ZE, usuário não encontrado");
    Entra("ANA", "999");
    EXPECT_EQ(Menu().focusWidget(), ControleDe(Menu(), "Senha")) << "the next one would be typed in clear";
    Entra("ANA", guardada);
    // Even the master password does not help a nickname that does not exist.
    Entra("ZE", "QUIBERTA");
    GravaSql("update usuario set bloqueio='S'");
    robo.Ok("ANA, este usuário foi bloqueado");
    Entra("ANA", "123");
    EXPECT_EQ(Variaveis.UsuarioAtivo, "");
    // Only the two wrong passwords of ANA are logged this way, neither the unknown user nor the
    // blocked one.
    EXPECT_EQ(LinhasDoLog("Senha").filter("Senha Incorreta").size(), 2);
}

TEST_F(Login, TheOpenListOfUsersGivesWayToAClickOnThePasswordAndToAButtonsLetter) {
    AbreComoAna();
    TrocaUsuario();
    QWidget* senha = ControleDe(Menu(), "Senha");
    Foco(ControleDe(Menu(), "Usuário"));
    QTest::keyClicks(QApplication::focusWidget(), "an");
    QWidget* lista = QApplication::activePopupWidget();
    ASSERT_TRUE(lista);
    // An open popup receives the mouse events, so the click is sent to it, with the centre of the
    // password field translated into its coordinates.
    QTest::mouseClick(lista, Qt::LeftButton, {}, lista->mapFromGlobal(senha->mapToGlobal(senha->rect().center())));
    EXPECT_FALSE(QApplication::activePopupWidget());
    // The focus reaches the password only when the pending events have run.
    QCoreApplication::processEvents();
    EXPECT_EQ(Menu().focusWidget(), senha);

    Ativa(Menu());
    Foco(ControleDe(Menu(), "Usuário"));
    QTest::keyClicks(QApplication::focusWidget(), "a");
    // The key goes to the popup, which has the keyboard while open; it must close and pass Alt+C
    // on to the button of the window.
    QTest::keyClick(QApplication::activePopupWidget(), Qt::Key_C, Qt::AltModifier);
    EXPECT_TRUE(EsperaAte([this] { return TextoDaJanela(Menu()).contains("Configurar Email"); }));
}

TEST_F(Login, APasswordThatStillComesToTheClosedListOfUsersIsNotTypedBehindTheName) {
    AbreComoAna();
    TrocaUsuario();
    Foco(ControleDe(Menu(), "Usuário"));
    QTest::keyClicks(QApplication::focusWidget(), "ana");
    QWidget* lista = QApplication::activePopupWidget();
    ASSERT_TRUE(lista);
    // Taken while the list is open, because the X11 keys below are addressed to its window after
    // Return has closed it.
    const WId numero = lista->winId();
    QTest::keyClick(lista, Qt::Key_Return);
    Menu().activateWindow();  // X11 gives it the keyboard back
    // Real X11 events, which can still arrive at the window of the closed list. They have to end
    // up in the password, not behind ANA.
    TX11().Digita(numero, "12");
    EXPECT_EQ(TextoDoControle(ControleDe(Menu(), "Usuário")), "ANA");
    EXPECT_EQ(TextoDoControle(ControleDe(Menu(), "Senha")), "12");
}

TEST_F(Login, APasswordTypedAfterAClickOnTheNameIsNotShownBehindIt) {
    AbreComoAna();
    TrocaUsuario();
    Foco(ControleDe(Menu(), "Usuário"));
    QTest::keyClicks(QApplication::focusWidget(), "an");
    auto* lista = qobject_cast<QAbstractItemView*>(QApplication::activePopupWidget());
    ASSERT_TRUE(lista);
    const QRect ana = lista->visualRect(lista->model()->index(0, 0));
    // A choice by mouse must move the focus on to the password just as Return does, or the 12
    // would be typed visibly after the name.
    QTest::mouseClick(lista->viewport(), Qt::LeftButton, {}, ana.center());
    Digita(Menu(), "12");
    EXPECT_EQ(TextoDoControle(ControleDe(Menu(), "Usuário")), "ANA");
    EXPECT_EQ(TextoDoControle(ControleDe(Menu(), "Senha")), "12");
}

TEST_F(Login, TakesAPasswordOfAnOlderInstallationOnceAndThenKeepsItsHash) {
    AbreComoAna();
    const std::pair<const char*, const char*> casos[] = {
        {"YU(-))", "123"},
        {"IL;WDM>B7/B9EWDM=87-", "SENHALONGA"},
        {"IL;WDM>B7/", "SENHALONGA"},
        {"SEGREDO", " SEGREDO "},
    };
    for (const auto& [guardada, digitada] : casos) {
        SCOPED_TRACE(guardada);
        TrocaUsuario();
        // Puts a stored value of the older kind in place while nobody is logged in.
        GravaSql({"update vendedor set direitosenha=?", QString(guardada)});
        Entra("ANA", digitada);
        EXPECT_EQ(Variaveis.UsuarioAtivo, "ANA");
        // The first successful login replaces the old value with an Argon2id hash.
        EXPECT_TRUE(ValorSql("select direitosenha from vendedor where apelido='ANA'").Texto().startsWith("$argon2id$"));
        TrocaUsuario();
        // The second login is checked against the new hash. It types the password without the
        // surrounding blanks, which therefore do not count.
        Entra("ANA", QString(digitada).trimmed());
        EXPECT_EQ(Variaveis.UsuarioAtivo, "ANA");
    }
}

TEST_F(Login, TheMasterPasswordIsTheFirmsAndOnlyASupervisorChangesIt) {
    AbreComoAna();
    const auto entraCom = [&](const QString& senha) {
        TrocaUsuario();
        Entra("ana", senha);
        EXPECT_EQ(Variaveis.UsuarioAtivo, "ANA");
    };
    TRobo robo;
    // Opens the staff form on its second tab and presses the button. Both the handling of the
    // window and the closing message are queued before the click that brings them up.
    const auto naSenhaMestra = [&](const std::function<void(QWidget&)>& acao, const QString& aviso) {
        Aciona("Utilitários", "Direitos");
        TForm& cadastro = *FormAberto<TCadastroVendedor>();
        ControleDe<QTabWidget>(cadastro)->setCurrentIndex(1);
        SalvaPng(cadastro, "funcionarios");
        robo.Janela("senha mestra está ligada", acao).Ok(aviso);
        Clica(cadastro, "Senha mestra");
    };
    entraCom("quiberta");
    entraCom("123");
    // Of the two logins only the one with the master password leaves this entry, and its lower
    // case made no difference.
    EXPECT_EQ(LinhasDoLog("Senha").filter("com a Senha Mestra").size(), 1);

    naSenhaMestra(
        [](QWidget& janela) {
            Digita(janela, "nova\nnova"), SalvaPng(janela, "senha_mestra"), Clica(janela, "Gravar");
        },
        "foi alterada");
    EXPECT_FALSE(ConfereSenhaMestra("QUIBERTA"));
    entraCom("nova");
    naSenhaMestra([](QWidget& janela) { Clica(janela, "Desligar"); }, "foi desligada");
    Variaveis.TipoUsuarioAtivo = "USUARIO";
    // The rule sits in the function itself, so it holds even without going through the form.
    EXPECT_THROW(DefineSenhaMestra("MINHA"), TErro);

    // A file that is written anew brings the first value back.
    TrocaUsuario();
    // The file comes back with its first value when the program opens, but a master password that
    // was switched off has to stay off.
    QFile::remove(CaminhoPrograma("servicos.ini"));
    Abre();
    robo.Ok("não confere").Ok("não confere");
    Entra("ANA", "QUIBERTA");
    Clica(Menu(), "Siga");  // with an empty password
    EXPECT_EQ(Variaveis.UsuarioAtivo, "");
}

TEST_F(Login, OnlyTheServersFileGivesTheMasterPasswordItsFirstValue) {
    const QString arquivo = CaminhoPrograma("servicos.ini");
    GravaArquivo(arquivo, "[acesso]\nsenhamestra=Nossa\nemailrecusado=x\n");
    // On a workstation the value in the file is ignored.
    Variaveis.TipoEstacao = TTipoEstacao::Estacao;
    IniciaSenhaMestra();
    EXPECT_FALSE(SenhaMestraLigada());

    Variaveis.TipoEstacao = TTipoEstacao::Servidor;
    IniciaSenhaMestra();
    EXPECT_TRUE(ConfereSenhaMestra("NOSSA"));
    // Once taken over, the value is blanked in the file, so it no longer lies there in clear; the
    // other key is left as it was.
    EXPECT_EQ(LeArquivo(arquivo), "[acesso]\nsenhamestra=\nemailrecusado=x\n");
}

TEST_F(Login, TheServicesFileOfAnOlderVersionGetsTodaysKeysAndKeepsItsValues) {
    const QString arquivo = CaminhoPrograma("servicos.ini");
    GravaArquivo(
        arquivo,
        "; Deixe em branco para desligar.\r\n[acesso]\r\nsenhamestra=\r\n\r\n[downloads]\r\nendereco=ftp.firma\r\n"
        "[programas]\r\nx.zip=abc\r\n[nossa]\r\nchave=1\r\n");
    AtualizaServicos();
    // The first four were in the old file, the firm's own section among them, and are kept; the
    // last two were missing and get their default.
    const std::pair<const char*, const char*> valores[] = {
        {"acesso/senhamestra", ""}, {"downloads/endereco", "ftp.firma"}, {"programas/x.zip", "abc"},
        {"nossa/chave", "1"},       {"cnpj/situacao", "situacao"},       {"versoes/banco", "pravex"}};
    for (const auto& [chave, valor] : valores) EXPECT_EQ(Servico(chave), valor) << chave;
    const QByteArray novo = LeArquivo(arquivo);
    EXPECT_FALSE(novo.contains("Deixe em branco para desligar"));
    // A second run must not change a byte, or the file would be rewritten at each start.
    AtualizaServicos();
    EXPECT_EQ(LeArquivo(arquivo), novo);
}

TEST_F(Login, ADismissedUserStaysOutWhileTheOthersAreAway) {
    AbreComoAna();
    TrocaUsuario();
    GravaSql("update vendedor set demissao='2024-01-10' where apelido='ANA'");
    // BIA is away for the whole of March, so on the day of the test nobody can log in. That must
    // not count as a first access, which would make whoever comes a supervisor.
    GravaSql(
        "insert into vendedor set apelido='BIA',direitosenha='x',ostrelainiciodesativar='2024-03-01',"
        "ostrelafimdesativar='2024-03-31'");
    TRobo robo;
    robo.Ok("usuário não encontrado");
    Entra("ANA", "123");
    EXPECT_EQ(Variaveis.UsuarioAtivo, "");
}

TEST_F(Login, WithoutTheStaffTableItStartsAndOffersNoBackupToAStranger) {
    GravaSql("drop table vendedor");
    TRobo robo;
    robo.Ok("primeiro acesso");
    Abre();
    Clica(Menu(), "Saída");
    EXPECT_FALSE(Menu().isVisible());
}

TEST_F(Login, StopsWhenTheSessionCannotBeRecorded) {
    AbreComoAna();
    TrocaUsuario();
    // Created only after a complete login and logout, since both may need to write to usuario.
    TcDb->Rede.Executa(
        "create trigger nega before update on usuario for each row "
        "signal sqlstate '45000' set message_text='negado'");
    TRobo robo;
    robo.Ok("negado");
    Entra("ANA", "123");
    // The failure comes after the password was accepted, so nothing of the login may remain: no
    // user, no rights, no marker file, and the login page still showing.
    EXPECT_EQ(Variaveis.UsuarioAtivo, "");
    EXPECT_FALSE(TemDireito("CobrancaVer"));
    EXPECT_TRUE(BotaoDe(Menu(), "Siga"));
    EXPECT_FALSE(QFile::exists(MarcadorDoModulo()));
}

TEST_F(Login, ReportsOnlyARunThatDidNotEndWell) {
    AbreComoAna();
    // Opening again without logging out leaves the marker behind, as a crash would. The login
    // after it reports this once; the one after an orderly logout does not.
    Abre();
    TRobo robo;
    robo.Ok("desligado de maneira incorreta");
    Entra("ANA", "123");
    TrocaUsuario();
    Entra("ANA", "123");
    TrocaUsuario();

    // Another instance, in which somebody is logged in, is no crash; until it dies.
    {
        // A shared lock on the marker plays the other running instance. When the block ends the
        // lock is gone but the marker stays, which looks like a crash to the next login.
        const TTravaDeArquivo outra(MarcadorDoModulo(), TTravaDeArquivo::TModo::Partilhada);
        Entra("ANA", "123");
        TrocaUsuario();
    }
    robo.Ok("desligado de maneira incorreta");
    Entra("ANA", "123");
    EXPECT_EQ(LinhasDoLog("ERRO").filter("Desligamento Anormal").size(), 2);
}

TEST_F(Login, ConnectsTheUsersSharedFolderWithThePasswordOffTheCommandLine) {
    AbreComoAna();
    const QString gio = CaminhoPrograma("gio");
    GravaArquivo(
        gio,
        "#!/bin/sh\n[ $2 != --unmount ] || sleep 1\n{ echo \"$@\"; cat; } >\"$0.$$\"; mv \"$0.$$\" \"$0.${2%:*}\"\n");
    // By the first word of what it is given.
    const auto recebeu = [&](const QString& que, const QString& texto) {
        const QString pedido = gio + '.' + que;
        // Compares the text as well as looking for the file, because gio.smb is still there from
        // the first case when the second one waits for its own.
        return QTest::qWaitFor([&] { return QFile::exists(pedido) && QString::fromUtf8(LeArquivo(pedido)) == texto; },
                               20000);
    };
    TornaExecutavel(gio);
    const QByteArray antes = qgetenv("PATH");
    // Puts PATH back on every way out of the test, as the process shares it with the others.
    const auto restaura = qScopeGuard([&] { qputenv("PATH", antes); });
    qputenv("PATH", PastaPrograma().toUtf8() + ':' + antes);

    // A login without a domain gets WORKGROUP. The drive letter and the quotes are dropped, FIRMA
    // before the backslash becomes the domain, and what would break the address is escaped: a@b/c
    // becomes a%40b%2Fc and the blank %20.
    const struct {
        QString Endereco, Login, Url;
    } casos[] = {{R"(\\servidor\docs)", "ana", "smb://WORKGROUP;ana@servidor/docs"},
                 {R"(Z: "\\10.0.0.5\minha pasta")", R"(FIRMA\a@b/c)", "smb://FIRMA;a%40b%2Fc@10.0.0.5/minha%20pasta"}};
    for (const auto& caso : casos) {
        GravaSql({"update configgeral set enderecoservidorloginrede=?", caso.Endereco});
        // The password is sealed in the table but must reach gio in clear, and only on its
        // standard input.
        GravaSql({"update vendedor set loginrede=?,senharede=? where apelido='ANA'", caso.Login, Selado("Aç 1;&x")});
        TrocaUsuario();
        Entra("ANA", "123");
        EXPECT_TRUE(recebeu("smb", "mount " + caso.Url + "\nAç 1;&x\n")) << qPrintable(caso.Url);
    }
    EXPECT_TRUE(QFile::exists(gio + ".--unmount")) << "it could take the next user's along";
    TrocaUsuario();
    EXPECT_TRUE(recebeu("--unmount", "mount --unmount " + casos[1].Url + '\n')) << "it is not the next user's";

    // With no gio to be found the folder cannot be connected, but the login goes through.
    qputenv("PATH", "/nada");
    Entra("ANA", "123");
    EXPECT_EQ(Variaveis.UsuarioAtivo, "ANA");
}

TEST_F(Login, ComingBackFromASidePanelAsksForAMissingEmail) {
    TRobo robo;
    robo.Ok("primeiro acesso").Ok("defina primeiro o email").Ok("defina primeiro o email");
    Abre();
    Clica(Menu(), "Configurar");
    // The panel can be left by the button or by Escape. Each way must ask for the e-mail and put
    // the focus on it, hence the two equal messages.
    Clica(Menu(), "Saída");
    EXPECT_EQ(Menu().focusWidget(), ControleDe(Menu(), "E-mail principal da empresa"));
    Clica(Menu(), "Configurar");
    Tecla(Menu(), Qt::Key_Escape);
    EXPECT_EQ(Menu().focusWidget(), ControleDe(Menu(), "E-mail principal da empresa"));
}

TEST_F(Login, ChangesThePasswordAndTheReturnAddress) {
    AbreComoAna();
    TrocaUsuario();
    TRobo robo;
    Preenche(ControleDe(Menu(), "Usuário"), "ANA\n");
    Clica(Menu(), "Mudar senha");
    SalvaPng(Menu(), "mudar_senha");
    // In order: the master password does not pass as the old one; then, with 123, nova differs
    // from novo; then "nova " ends in a blank; then nova is accepted.
    robo.Ok("ANA sua senha não confere").Ok("diferente do valor repetido").Ok("nem terminar com espaço");
    robo.Ok("sua senha foi alterada");
    Digita(Menu(), "QUIBERTA\nnova\nnovo\n");
    Preenche(ControleDe(Menu(), "Senha Antiga"), "123\n\n\n");
    for (const char* senha : {"nova ", "nova"}) {
        Preenche(ControleDe(Menu(), "Senha Nova"), senha);
        Preenche(ControleDe(Menu(), "Repita Senha Nova"), QString(senha) + "\n");
    }
    EXPECT_EQ(Menu().focusWidget(), ControleDe(Menu(), "Senha")) << "the new one would show in clear";
    EXPECT_EQ(TextoDoControle(ControleDe(Menu(), "Senha")), "");

    Clica(Menu(), "Configurar");
    // First the old 123 is refused, then the address ana, and the corrected one is saved. NOVA is
    // accepted for the nova set above, so case does not matter.
    robo.Ok("senha não confere verifique").Ok("email incorreto").Ok("assinatura de e-mail foi alterada");
    Digita(Menu(), "ANA\n123\n");
    Preenche(ControleDe(Menu(), "Senha"), "NOVA\nana");
    Clica(Menu(), "Gravar");
    Preenche(ControleDe(Menu(), "Email de Retorno de Mensagens"), "ana@b.com");
    Clica(Menu(), "Gravar");

    Clica(Menu(), "Configurar");
    // Reopening the panel and giving the password shows the address that was saved, not the one
    // just typed.
    Digita(Menu(), "ANA\nNOVA");
    Clica(Menu(), "Gravar");
    EXPECT_EQ(TextoDoControle(ControleDe(Menu(), "Email de Retorno de Mensagens")), "ana@b.com");
    Clica(Menu(), "Saída");

    Entra("ANA", "NOVA");
    EXPECT_EQ(Variaveis.EmailAssinaturaUsuario, "ana@b.com");
}

}  // namespace
}  // namespace torvic
