/*
 * Brings up real database servers in temporary program folders and takes them through their life:
 * first start, crash, hang, upgrade, opening to the network and replacement of the data.
 * RotinaMySql starts or joins the server of the current folder, MudaInstalacao records what kind
 * of station the folder is, and LiberaBanco lets go of it. Changing the program folder lets one
 * process play server and workstation in turn. The connections in TcDb are shared by whatever
 * folder is current, so the order of these calls matters.
 */
#include "db/inicio.h"
#include "db/acesso/tabelas.h"

#include <gmock/gmock.h>

#include <QDir>
#include <QProcess>
#include <QTcpServer>
#include <QTemporaryDir>
#include <QTest>
#include <QWindow>
#include <csignal>
#include <tuple>

#include "db/acesso/comandos.h"
#include "db/encerramento.h"
#include "db/instalacao/conta.h"
#include "db/instalacao/marca.h"
#include "db/instalacao/servidor_local.h"
#include "db/schema/declaracao.h"
#include "platform/sql/pulso.h"
#include "platform/sql/transacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/widgets/form.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "support/robo.h"
#include "support/servidor.h"

namespace torvic {
namespace {

using testing::ElementsAre;

/// Real installations, each in a program folder of its own.
class Inicio : public testing::Test {
protected:
    // The name has a space and 102 characters. A socket inside such a folder would exceed the
    // length that Linux allows for a socket's path, so the server has to be reached in spite of
    // that.
    Inicio() { Usa("Minha Firma " + QString(90, 'x')); }
    ~Inicio() override {
        LiberaBanco();
        // A test may leave servers running in several folders, and they must be stopped before the
        // temporary directory is removed with them inside.
        for (const QString& pasta : QDir(raiz_.path()).entryList(QDir::Dirs | QDir::NoDotAndDotDot)) {
            TServidorPrivado(raiz_.filePath(pasta)).Para();
        }
        DefinePastaPrograma(original_);
        QDir::setCurrent(original_);
    }

    void Usa(const QString& pasta) { DefinePastaPrograma(raiz_.filePath(pasta)); }
    static QStringList Linhas(const QString& arquivo) { return LeLinhas(CaminhoPrograma(arquivo)); }

private:
    // Initialised before the constructor's body moves the program folder, so it holds the one to
    // go back to.
    const QString original_ = PastaPrograma();
    QTemporaryDir raiz_;
};

// Gives 0 when the connection is accepted, otherwise the error number, so that a test can tell a
// refused password from a refused database.
unsigned ErroAoConectar(const TParametrosConexao& parametros) {
    try {
        TConexao(parametros).Conecta();
        return 0;
    } catch (const TErroSql& erro) {
        return erro.Numero();
    }
}

TEST_F(Inicio, AnEmptyFolderComesUpAloneAndTheLastInstanceStopsTheServer) {
    RotinaMySql();
    EXPECT_THAT(Linhas("torvic.ini"), ElementsAre("LOCAL IP"));
    EXPECT_THAT(Linhas("enquil.ini"), ElementsAre("InnoDB"));
    EXPECT_TRUE(Linhas("mysqlon.ini").value(0).startsWith("instalado "));
    EXPECT_FALSE(QFile::exists(CaminhoPrograma("torsql.ini")));
    EXPECT_EQ(TcDb->Tmp.Valor("select database()"), "torvictmp");
    EXPECT_EQ(TcDb->Rede.Valor("select @@skip_networking"), 1);
    EXPECT_FALSE(Variaveis.DataHoje.Vazia());
    GravaSql("create table t select 7 n");

    const int processo = Linhas("mysql/mysql.pid").value(0).toInt();
    // An unreadable file would give 0, and a kill of process 0 would strike the test's own process
    // group.
    ASSERT_GT(processo, 0);
    kill(processo, SIGKILL);
    // The death is noticed by the client a little later; going on before that would test nothing.
    ASSERT_TRUE(EsperaAte([] { return !TcDb->Rede.Conectada(); }));
    EXPECT_TRUE(GaranteTabela("banco")) << "a server that died is started again by the first window that needs it";
    EXPECT_EQ(LeSql("select n from t").Valor(), 7);

    QProcess outraInstancia;
    EXPECT_FALSE(OutraCopiaAberta());
    // Plays another running instance by holding a shared lock on the same file. The echo tells
    // that the lock is held, and cat keeps it until its input is closed.
    outraInstancia.start("flock", {"--shared", CaminhoPrograma("mysql/uso.lock"), "sh", "-c", "echo; exec cat"});
    ASSERT_TRUE(outraInstancia.waitForReadyRead());
    EXPECT_TRUE(OutraCopiaAberta());
    // With the other instance still there, leaving must not stop the server. Once the lock is
    // gone, the next to leave is the last and does stop it.
    LiberaBanco();
    EXPECT_TRUE(ServidorLocal().Responde());
    outraInstancia.closeWriteChannel();
    outraInstancia.waitForFinished();
    RotinaMySql();
    LiberaBanco();
    EXPECT_FALSE(ServidorLocal().Responde());

    // A start that fails must end in TAborto; the last text shown on the way is what the user gets
    // to read.
    const auto motivo = [] {
        QString dito;
        EXPECT_THROW(RotinaMySql({.AtivacaoMySql = [&](const QString& texto) { dito = texto; }}), TAborto);
        return dito;
    };
    const QStringList configuracao = Linhas("my.ini");
    GravaLinhas(CaminhoPrograma("my.ini"), configuracao + QStringList{"opcao_inexistente=1"});
    EXPECT_TRUE(motivo().contains("opcao_inexistente"));
    // Whoever has a backup must learn how to get at it.
    GravaLinhas(CaminhoPrograma("my.ini"), configuracao);
    QFile dados(CaminhoPrograma("mysql/data/ibdata1"));
    // Opened for reading too, because opening for writing alone would truncate the file. Here just
    // its first 100,000 bytes are spoilt.
    ASSERT_TRUE(dados.open(QIODevice::ReadWrite));
    dados.write(QByteArray(100'000, 'x'));
    dados.close();
    EXPECT_TRUE(motivo().startsWith("Os dados deste computador estão danificados"));
}

TEST_F(Inicio, AServerThatHangsWithItsConnectionsOpenCanBeGivenUp) {
    RotinaMySql();
    // Opened while the server still answers, since none could be opened later. Each is spent on
    // one of the checks below, as a wait that is given up costs the connection.
    TConexao outra(TcDb->Rede.Parametros), terceira(TcDb->Rede.Parametros);
    outra.Conecta();
    terceira.Conecta();
    const TServidorPendurado pendurado(CaminhoPrograma("mysql/mysql.pid"));
    // Events are let through once the window that waits is there.
    QString janela;
    QObject clique;
    // Queued, so it runs from within the wait, when the window exists. The key pressed before the
    // close must have no effect, and the notice about it is what the robot confirms afterwards.
    QMetaObject::invokeMethod(
        &clique,
        [&] {
            ASSERT_FALSE(FormsAbertos().empty());
            janela = FormsAbertos()[0]->windowTitle();
            QTest::keyClick(FormsAbertos()[0]->windowHandle(), Qt::Key_Down);
            FormsAbertos()[0]->windowHandle()->close();
        },
        Qt::QueuedConnection);
    QElapsedTimer espera;
    espera.start();
    EXPECT_THROW(std::ignore = LeSql("select 1"), TAborto);
    EXPECT_LT(espera.elapsed(), 9000);
    EXPECT_EQ(janela, "Aguardando a resposta do servidor de dados");
    {
        TRobo robo;
        robo.Ok("enquanto o programa aguardava o servidor não teve efeito");
        QCoreApplication::processEvents();
    }

    {
        // Work that can't be cancelled offers no way to give up, so the wait has to end by itself,
        // with an SQL error instead of an abort.
        const TTrabalhoLongo inteiro("Trabalho que não se cancela", TTrabalhoLongo::Inteiro);
        espera.restart();
        EXPECT_THROW(std::ignore = terceira.Consulta("select 1"), TErroSql);
        EXPECT_LT(espera.elapsed(), 60'000);
    }

    // Its process is there, so it is not started again, which would hold the window for a minute at each try.
    TcDb->Rede.Desconecta();
    {
        TRobo robo;
        robo.Nao("Devo continuar tentando");
        espera.restart();
        EXPECT_FALSE(RetomaConexao(TcDb->Rede, "teste"));
        EXPECT_LT(espera.elapsed(), 30'000);
    }
    EXPECT_THAT([] { ServidorLocal().Inicia(1); }, testing::ThrowsMessage<TErro>(testing::HasSubstr("não responde")));

    std::optional<TPulso> pulso(std::in_place, outra);
    // Gives the pulse time to beat against the hung server, so that ending it meets a beat without
    // an answer. It must return soon and leave the connection closed.
    QThread::msleep(2200);
    espera.restart();
    pulso.reset();
    EXPECT_LT(espera.elapsed(), 9000);
    EXPECT_FALSE(outra.Conectada());
}

/// Whoever gives up the wait may have seen that the payment is another client's.
TEST_F(Inicio, ACommandWhoseWaitWasGivenUpStoresNothingWhenTheServerAnswers) {
    TInstalacao servidor{{TTipoEstacao::Servidor, ':' + PortaLivre()}};
    // The first start has no account yet. The second opens the port to firma, so that the
    // connection below can come in over TCP as a workstation's would.
    MudaInstalacao(servidor, false);
    RotinaMySql();
    servidor.Conta = {"firma", "senha"};
    MudaInstalacao(servidor, true);
    RotinaMySql();
    TcDb->Local.Executa("create table t (n int)");
    TConexao estacao({.Host = "127.0.0.1",
                      .Porta = TcDb->Local.Valor("select @@port").Texto().toInt(),
                      .Usuario = "firma",
                      .Senha = "senha",
                      .Banco = "torvic"});
    estacao.Conecta();
    const auto grava = [&](int n) {
        TTransacao transacao(estacao);
        estacao.Executa({"insert into t values (?)", n});
        transacao.Confirma();
    };
    // Hangs the server, runs the command and, from within its wait, closes the window and wakes
    // the server in that order. The command is thus already given up when the answer arrives,
    // which is the moment when a late insert could still be stored.
    const auto desistindo = [&](const TAcao& comando) {
        std::optional<TServidorPendurado> pendurado(std::in_place, CaminhoPrograma("mysql/mysql.pid"));
        QObject clique;
        const auto fecha = [&] {
            FormsAbertos().at(0)->windowHandle()->close();
            pendurado.reset();
        };
        QMetaObject::invokeMethod(&clique, fecha, Qt::QueuedConnection);
        return Protege(comando);
    };
    EXPECT_FALSE(desistindo([&] { grava(1); }));
    EXPECT_FALSE(desistindo([&] {
        // The inner guard swallows the abort and the outer command goes on with a server that
        // answers again. The insert of 2 must fail all the same, because the user gave up the
        // command as a whole.
        Protege([&] { estacao.Consulta("select 1"); });  // as a signal's handler in the middle of the command
        grava(2);
    }));
    EXPECT_TRUE(Protege([&] { grava(3); }));
    // Read through the other connection: 3 alone is there, so giving up barred neither later
    // commands nor left anything of the earlier ones.
    EXPECT_EQ(TcDb->Local.Consulta("select n from t").Textos(), QStringList{"3"});
}

TEST_F(Inicio, TheDataFolderOfAnOlderServerIsUpgradedAndKeepsItsRows) {
    RotinaMySql();
    ASSERT_FALSE(ServidorLocal().DadosDesatualizados());
    TcDb->Rede.Executa("create table t select 7 n");

    // An older series, whose number is the greater as a text, and an older release of the present one.
    for (const QString& versao :
         {QString("10.5.23"), TcDb->Rede.Valor("select version()").Texto().section('.', 0, 1) + ".0"}) {
        SCOPED_TRACE(versao.toStdString());
        // Makes the upgrade visible: the table comes back only if the system tables were really
        // brought up to date, not if the version mark was merely rewritten.
        TcDb->Rede.Executa("drop table mysql.roles_mapping");
        // The server has to let go of its data folder before the version it finds at the next
        // start is changed.
        LiberaBanco();
        GravaLinhas(CaminhoPrograma("mysql/data/mysql_upgrade_info"), {versao + "-MariaDB"});

        RotinaMySql();
        EXPECT_FALSE(ServidorLocal().DadosDesatualizados());
        EXPECT_NO_THROW(TcDb->Rede.Valor("select count(*) from mysql.roles_mapping"));
        EXPECT_EQ(TcDb->Rede.Valor("select n from t"), 7);
        // The upgrade must not open root to other hosts.
        EXPECT_THAT(TcDb->Rede.Consulta("select host from mysql.user where user='root'").Textos(),
                    ElementsAre("localhost"));
    }
}

TEST_F(Inicio, TheFirmsServerLetsInOnlyItsAccountAndServesAWorkstation) {
    const QString porta = PortaLivre(), endereco = "127.0.0.1:" + porta;
    // Takes the port, so that opening the server to the network has to fail.
    QTcpServer ocupante;
    ASSERT_TRUE(ocupante.listen(QHostAddress::Any, porta.toUShort()));
    TInstalacao servidor{{TTipoEstacao::Servidor, ':' + porta}};
    MudaInstalacao(servidor, false);
    RotinaMySql();
    EXPECT_EQ(LeSql("select @@skip_networking").Valor(), 1) << "no account yet";

    servidor.Conta = {"velha", "s'enha"};
    EXPECT_THAT([&] { MudaInstalacao(servidor, true); },
                testing::ThrowsMessage<TErro>(testing::AllOf(
                    testing::HasSubstr("já usa a porta " + porta.toStdString()), testing::HasSubstr("torvic --rede"))));
    // A change that failed must not leave the account recorded.
    EXPECT_FALSE(QFile::exists(CaminhoPrograma("torsql.ini")));
    GravaSql("create table t select 7 n");

    ocupante.close();
    MudaInstalacao(servidor, true);
    // The account passes from velha to root and then to firma. Each change must revoke the one
    // before, as the refusals further down confirm, and the quote in the password must survive
    // being written into commands and files.
    servidor.Conta = {"root", "s'enha"};
    MudaInstalacao(servidor, true);
    RotinaMySql();
    EXPECT_THROW(TcDb->Local.Consulta("select 1 from mysql.user"), TErroSql) << "as a workstation's view would";
    servidor.Conta = {"firma", "s'enha"};
    MudaInstalacao(servidor, true);
    RotinaMySql();
    EXPECT_EQ(TcDb->Local.Valor("select current_user()"), "firma@%");
    EXPECT_THAT(
        [&] {
            MudaInstalacao({{TTipoEstacao::Estacao, endereco}, servidor.Conta}, false);
        },
        testing::ThrowsMessage<TErro>(testing::HasSubstr("é este mesmo micro")));
    EXPECT_EQ(LerIP().Tipo, TTipoEstacao::Servidor);
    // The program lets go, but a server for the firm goes on running: the errors below are its own
    // answers and not failures to reach it.
    LiberaBanco();

    const auto pelaRede = [&](const QString& usuario, const QString& senha, const QString& banco) {
        return ErroAoConectar(
            {.Host = "127.0.0.1", .Porta = porta.toInt(), .Usuario = usuario, .Senha = senha, .Banco = banco});
    };
    // 1045 is a refused login and 1044 a refused database: firma gets in, but not to the server's
    // own tables.
    EXPECT_EQ(pelaRede("root", "", "torvic"), 1045u);
    EXPECT_EQ(pelaRede("velha", "s'enha", "torvic"), 1045u);
    EXPECT_EQ(pelaRede("firma", "s'enha", "mysql"), 1044u);

    Usa("estacao");
    TInstalacao estacao{{TTipoEstacao::Estacao, endereco}, {"firma", "errada"}};
    // The account is tried before it is recorded, so a wrong password leaves no trace of a
    // location.
    EXPECT_THROW(MudaInstalacao(estacao, true), TErroSql);
    EXPECT_FALSE(ExisteLocalizacao());
    estacao.Conta = servidor.Conta;
    MudaInstalacao(estacao, true);
    RotinaMySql();
    EXPECT_EQ(Variaveis.TipoEstacao, TTipoEstacao::Estacao);
    EXPECT_EQ(LeSql("select n from t").Valor(), 7);
    // A workstation's local database is its own, and the firm's tables are not in it.
    EXPECT_FALSE(TabelaExiste(TcDb->Local, "t"));
    // The account's rights must reach beyond the main database, to the temporary one and to a
    // copy.
    GravaSql("create table w (n int)", TcDb->RedeTmp);
    GravaSql("create database torvic_copia");
}

TEST_F(Inicio, AWorkstationLeftOpenWritesNothingToOtherDataThatAnswerAtItsServersAddress) {
    const QString porta = ':' + PortaLivre();
    const TContaBanco conta{"root", "segredo"};
    std::vector<TServidorPrivado> servidores;
    // Both get the same port and account, so the workstation can't tell them apart by address or
    // login. It also means that just one can be up at a time.
    for (const char* pasta : {"matriz", "filial"}) {
        Usa(pasta);
        MudaInstalacao({{TTipoEstacao::Servidor, porta}, conta}, true);
        LiberaBanco();
        servidores.push_back(ServidorLocal());
        ASSERT_TRUE(servidores.back().Para());
    }
    TServidorPrivado &matriz = servidores[0], &filial = servidores[1];
    const auto sobe = [&](TServidorPrivado& servidor) {
        servidor.Inicia();
        TConexao root(servidor.Parametros());
        ConcedeConta(root, {.Conta = conta});  // a start takes root's from the network
    };
    sobe(matriz);
    Usa("estacao");
    MudaInstalacao({{TTipoEstacao::Estacao, "127.0.0.1" + porta}, conta}, true);
    RotinaMySql();
    GravaSql("create table t (n int)");

    // The robot declines to go on with the other data, and the insert must then fail. The values
    // tell the story at the end: 1 is written where a refusal is due, 2 where the data are the
    // known ones.
    const auto recusa = [] {
        TRobo robo;
        robo.Nao("respondem agora outros dados");
        EXPECT_THROW(GravaSql("insert into t values (1)"), TErroSql);
    };
    matriz.Para();
    sobe(filial);
    // With the table present, the insert can fail only for the sake of the data's identity and not
    // for want of a table.
    TConexao(filial.Parametros("torvic")).Executa("create table t (n int)");
    recusa();
    // The mark is kept in the database's comment. Data without a mark are refused just as those
    // with a foreign one.
    TConexao(filial.Parametros()).Executa("alter database torvic comment ''");  // as an older program leaves it
    recusa();
    filial.Para();
    sobe(matriz);
    GravaSql("insert into t values (2)");

    TParametrosConexao doPrograma = matriz.Parametros("torvic");
    doPrograma.Usuario = ContaDoPrograma(conta.Usuario);
    doPrograma.Senha = conta.Senha;
    TConexao restaurada(doPrograma);
    // Saved so that the known mark can be put back after each experiment.
    const QString conhecida =
        restaurada.Valor("select schema_comment from information_schema.schemata where schema_name='torvic'").Texto();
    RemarcaBanco(restaurada);
    recusa();

    // A copy of the folder that is put back. The workstation finds it before the program is opened there.
    restaurada.Executa({"alter database torvic comment ?", conhecida});
    matriz.Para();
    const QString dados = matriz.PastaDeDados() + "/ibdata1";
    // The workstation writes before the mark is examined, as it would if it found the server up
    // before the program was opened there.
    const auto abre = [&] {
        sobe(matriz);
        GravaSql("insert into t values (2)");
        MarcaBanco(restaurada, "torvic");
    };
    abre();
    GravaSql("insert into t values (2)");
    matriz.Para();
    // The same contents in a new file. The insert within the next start still passes, as the mark
    // is the old one until MarcaBanco runs; from then on the workstation must refuse.
    ASSERT_TRUE(QFile::rename(dados, dados + ".antes") && QFile::copy(dados + ".antes", dados));
    abre();
    recusa();
    EXPECT_THAT(restaurada.Consulta("select distinct n from t").Inteiros(), ElementsAre(2));

    // A copy laid over the present files, as an image of the disk would be, keeps the mark.
    restaurada.Executa({"alter database torvic comment ?", conhecida});
    matriz.Para();
    const QString pasta = matriz.PastaDeDados();
    // Copied while the server is stopped, so that the files agree with each other.
    ASSERT_EQ(QProcess::execute("cp", {"-r", pasta, pasta + ".copia"}), 0);
    sobe(matriz);
    // 5000 rows that the copy lacks, after which the check lets the workstation see how far the
    // data have come.
    for (int i = 0; i < 5; ++i) GravaSql("insert into t select 2 from seq_1_to_1000");
    ExigeMesmoBanco(TcDb->Rede);
    matriz.Para();
    // Writes over the existing files, so neither the mark nor the files' identity gives the copy
    // away; what is left to notice is that the data went back.
    ASSERT_EQ(QProcess::execute("cp", {"-r", pasta + ".copia/.", pasta}), 0);
    sobe(matriz);
    recusa();
    // 10,000 rows take the restored data past the 5000 they lost. Having grown again must not make
    // them pass for the known ones.
    restaurada.Executa("insert into t select 2 from seq_1_to_10000");
    recusa();
    EXPECT_THAT(restaurada.Consulta("select distinct n from t").Inteiros(), ElementsAre(2));
}

}  // namespace
}  // namespace torvic
