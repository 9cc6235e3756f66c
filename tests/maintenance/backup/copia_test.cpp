/*
 * Runs table backup and restore against a live database server. The fixture fills two small
 * tables, FazBackup writes one zip for each into a temporary folder, and RestauraTabelas puts them
 * back. Between those two steps the tests change live rows, spoil archives, kill connections,
 * limit file sizes or damage the server's own files, so that what remains shows which data won. A
 * fault in one table's archive is expected in the returned list, while trouble with the server,
 * the disk or the swap is expected as an exception.
 */
#include <sys/resource.h>

#include <QElapsedTimer>
#include <QScopeGuard>
#include <QStorageInfo>
#include <QTest>
#include <QWindow>
#include <atomic>
#include <csignal>
#include <filesystem>
#include <thread>

#include "apoio.h"
#include "core/estado/variaveis.h"
#include "db/instalacao/conta.h"
#include "maintenance/myisam/montagem.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/arquivos/zip.h"
#include "platform/widgets/form.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "support/gestos.h"
#include "support/servidor.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::Field;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::ThrowsMessage;

// Compares the table name alone, so a test does not depend on the reason given for the failure.
auto Falha(const QString& tabela) {
    return Field(&TFalhaDeTabela::Tabela, tabela);
}

class Copia : public TTesteComBanco {
protected:
    Copia() { Variaveis.MotorTabela = "InnoDB"; }
    // Runs after the locals of the test body are destroyed, so a TBancoProvisorio held by a test
    // has already ended when this demands that no provisional database remains.
    void TearDown() override { EXPECT_THAT(BancosProvisorios(), IsEmpty()); }

    // Replaces both tables, so a loop can call it again for a fresh start. recpag gets recno and n
    // from 1 to 3, and contador gets a single row whose n, 3, equals the highest n in recpag.
    static void Cria(const QString& motor) {
        // The setting goes along with the tables because the archives hold MyISAM files even for
        // an InnoDB source, and the restored table is expected to have the engine it had.
        Variaveis.MotorTabela = motor;
        for (const char* tabela : {"recpag", "contador"}) {
            Executa(
                {"create or replace table ? (recno int auto_increment primary key, n int, cliente varchar(60), "
                 "index (n)) engine=? charset=latin1",
                 Identificador(tabela), Identificador(motor)});
        }
        Executa("insert into recpag (n, cliente) values (1, 'JOÃO'), (2, 'MARIA'), (3, 'JOSÉ')");
        Executa("insert into contador (n) values (3)");
    }
    static void Executa(const TSql& sql) { TcDb->Local.Executa(sql); }

    QString Zip(const QString& tabela) const { return pasta.filePath(tabela + ".zip"); }
    std::vector<TFalhaDeTabela> Backup() const { return FazBackup({.Tabelas = ambas, .Destino = pasta.path()}); }
    std::vector<TFalhaDeTabela> Restaura() const {
        // contador is listed before recpag, so a failure in recpag would reveal a contador that
        // had already been replaced.
        return RestauraTabelas({{"contador", {Zip("contador")}}, {"recpag", {Zip("recpag")}}}, [](auto&&...) {});
    }

    void Adultera(const std::function<void(TArquivos&)>& muda) const { ReescreveZip(Zip("recpag"), muda); }

    // Backup takes recpag first and contador second, the opposite of Restaura. The tests that stop
    // a backup midway count on this order.
    const QStringList ambas = {"recpag", "contador"};
    const QTemporaryDir pasta;
};

class CopiaPorMotor : public Copia, public testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(Engines, CopiaPorMotor, testing::Values("InnoDB", "MyISAM"));

TEST_P(CopiaPorMotor, RowsIndexesEngineAndNextKeyComeBack) {
    Cria(GetParam());
    // The key moves on after the twin was made, and its last rows are gone.
    const auto avancaChave = [](const QString& tabela, double) {
        // Acts when contador's turn comes, and once: afterwards recpag has two rows, so later
        // calls return here.
        if (tabela != "contador" || Valores("select n from recpag").size() != 3) return;
        // Key 40 moves the next key to 41. The delete then takes rows 3 and 40, leaving 1 and 2,
        // so the highest remaining row no longer tells what the next key is.
        Executa("insert into recpag (recno) values (40)");
        Executa("delete from recpag where recno > 2");
    };
    EXPECT_THAT(FazBackup({.Tabelas = ambas, .Destino = pasta.path(), .Copiando = avancaChave}), IsEmpty());
    EXPECT_THAT(NomesEm(pasta.path()), ElementsAre("contador.zip", "recpag.zip"));
    EXPECT_THAT(ListaZip(Zip("recpag")), ElementsAre("recpag.frm", "recpag.myi", "recpag.myd"));

    // One table is changed and the other is missing, so the restore has to replace as well as
    // create.
    Executa("update contador set n=99");
    Executa("drop table recpag");
    ASSERT_THAT(Restaura(), IsEmpty());
    // Must receive key 41. A next key worked out from the restored rows would be 3.
    Executa("insert into recpag (n, cliente) values (9, 'NOVO')");
    // Forcing the index on n makes the query read through the restored index, not just the rows.
    EXPECT_THAT(Valores("select concat(recno, cliente) from recpag force index (n) where n > 0 order by n"),
                ElementsAre("1JOÃO", "2MARIA", "41NOVO"));
    EXPECT_THAT(Valores("select n from contador"), ElementsAre("3"));
    EXPECT_EQ(Motor("recpag"), GetParam());
}

TEST_P(CopiaPorMotor, HoldsOneMomentWhileAnotherStationWrites) {
    Cria(GetParam());
    std::atomic<int> gravados = 3;
    // Each round writes n to recpag and then the same n to contador. At any one moment the highest
    // n in recpag is therefore equal to contador's or one ahead of it.
    std::jthread estacao([&](std::stop_token parar) {
        TConexao conexao(TcDb->Local.Parametros);
        for (int n = 4; !parar.stop_requested(); gravados = n++) {
            conexao.Executa({"insert into recpag (n) values (?)", n});
            conexao.Executa({"update contador set n=?", n});
        }
    });
    ASSERT_TRUE(EsperaAte([&] { return gravados > 50; }));
    // Time for the other station to get ahead between the two tables, were it free to.
    const auto demora = [](auto&&...) { std::this_thread::sleep_for(std::chrono::milliseconds(10)); };
    EXPECT_THAT(FazBackup({.Tabelas = ambas, .Destino = pasta.path(), .Copiando = demora}), IsEmpty());
    // Assigning an empty jthread asks the old one to stop and joins it, so no write can land
    // during or after the restore.
    estacao = {};

    ASSERT_THAT(Restaura(), IsEmpty());
    EXPECT_EQ(TcDb->Local.Consulta("check table recpag")[0]["Msg_text"].Texto(), "OK");
    // Stopping between the two writes gives 61 - 60 = 1, and after both 61 - 61 = 0. Had contador
    // been copied later than recpag, the result could be 61 - 65 = -4.
    EXPECT_THAT(Valores("select max(n) - (select n from contador) from recpag")[0], testing::AnyOf("0", "1"));
}

TEST_F(Copia, ABadArchiveIsNamedAndChangesNothing) {
    // Each case spoils recpag's archive in its own way. In "index of other rows" the 4-byte value
    // 2 becomes 7 in the rows while the index still holds 2, so both files are whole but disagree.
    const std::pair<const char*, std::function<void(TArquivos&)>> casos[] = {
        {"definition only",
         [](TArquivos& a) {
             // The new map is built from the old entry before it replaces the contents, so the
             // definition survives and the other entries go.
             a = {{"recpag.frm", a["recpag.frm"]}};
         }},
        {"rows cut short", [](TArquivos& a) { a["recpag.myd"].chop(20); }},
        {"index of other rows",
         [](TArquivos& a) { a["recpag.myd"].replace(QByteArray("\2\0\0\0", 4), QByteArray("\7\0\0\0", 4)); }},
        {"left open and cut short", [](TArquivos& a) { a["recpag.myi"][25] = 1, a["recpag.myd"].chop(20); }},
        {"no definition", [](TArquivos& a) { a["recpag.frm"] = "lixo"; }},
        {"two copies", [](TArquivos& a) { a["velho/recpag.myd"] = a["recpag.myd"]; }},
        {"a view",
         [](TArquivos& a) {
             a["recpag.frm"] =
                 "TYPE=VIEW\nquery=select 1 AS `n`\nupdatable=0\nalgorithm=0\ndefiner_user=root\n"
                 "definer_host=localhost\nsuid=1\nwith_check_option=0\ntimestamp=2024-03-15 10:20:30\n"
                 "create-version=2\nsource=select 1 n\n";
         }},
    };
    for (const auto& [nome, muda] : casos) {
        SCOPED_TRACE(nome);
        // The previous case left a spoiled archive and 99 in contador, so tables and archives are
        // made anew.
        Cria("InnoDB");
        Backup();
        Adultera(muda);
        // The archive holds 3. Finding 99 after the restore shows that one bad archive also holds
        // back the good table.
        Executa("update contador set n=99");
        EXPECT_THAT(Restaura(), ElementsAre(Falha("recpag")));
        EXPECT_THAT(Valores("select n from contador"), ElementsAre("99"));
    }
    GravaArquivo(Zip("recpag"), "não é zip");
    EXPECT_THAT(Restaura(), ElementsAre(Falha("recpag")));
}

TEST_F(Copia, ALostServerOrAFullDiskIsNotBlamedOnTheArchives) {
    Cria("InnoDB");
    Backup();
    const auto derruba = [](auto&&...) {
        // The provisional database is guarded by a server lock named after both databases. The
        // lock's holder is the connection to kill.
        const QString dono = Valores({"select is_used_lock(concat(database(), '.', ?))", BancosProvisorios()[0]})[0];
        Executa({"kill ?", dono.toLongLong()});
    };
    EXPECT_THAT(
        [&] {
            RestauraTabelas({{"recpag", {Zip("recpag")}}}, derruba);
        },
        ThrowsMessage<TErro>(HasSubstr("conexão com o servidor")));

    // What is about to be extracted must leave the reserve alone.
    TBancoProvisorio provisorio(TcDb->Local.Parametros);
    // Asks for exactly the free space: the files would fit, but nothing would be left for the
    // reserve.
    EXPECT_THAT([&] { provisorio.ExigeCondicoes(QStorageInfo(provisorio.Pasta()).bytesAvailable()); },
                ThrowsMessage<TErro>(HasSubstr("Não há espaço")));
}

TEST_F(Copia, AFrozenQuarantineRefusesInTime) {
    TBancoProvisorio provisorio(TcDb->Local.Parametros);
    // Far shorter than the 600 seconds of the sleep, so the deadline is what ends the query.
    provisorio.Quarentena().Prazo = std::chrono::milliseconds(50);
    EXPECT_THROW(provisorio.Quarentena().Executa(TQuarentena::TBanco::Entrada, "select sleep(600)"), TArquivoRecusado);
}

TEST_F(Copia, ArchivesArePrivateAndLinksLeftInTheirFolderLeadNowhere) {
    Cria("InnoDB");
    const QTemporaryDir alheia;
    GravaArquivo(alheia.filePath("carta.txt"), "minha");
    // The links bear the names of the backup's working folders. Following them would write into,
    // or clear, a folder that belongs to someone else.
    for (const char* nome : {".backup-parcial", ".backup-pronto"}) QFile::link(alheia.path(), pasta.filePath(nome));
    EXPECT_THAT(Backup(), IsEmpty());
    EXPECT_THAT(NomesEm(alheia.path()), ElementsAre("carta.txt"));
    EXPECT_THAT(NomesEm(pasta.path()), ElementsAre("contador.zip", "recpag.zip"));
    EXPECT_EQ(std::filesystem::status(Zip("recpag").toStdString()).permissions(), std::filesystem::perms{0600});
}

TEST_F(Copia, ALargeTableConvertedDuringItsCheckGetsTheWholeCheck) {
    Cria("InnoDB");
    // Adds 20,000 rows to the three from Cria, hence the 20,003 expected below.
    Executa("insert into recpag (n, cliente) select 0, repeat('X', 60) from seq_1_to_20000");
    Backup();
    Executa("delete from recpag");
    ASSERT_THAT(Restaura(), IsEmpty());
    EXPECT_THAT(Valores("select count(*) from recpag"), ElementsAre("20003"));
    EXPECT_EQ(Motor("recpag"), "InnoDB");

    // Two rows exchange their keys, which only the extended check sees.
    Adultera([](QMap<QString, QByteArray>& a) {
        // The pattern is recno followed by the first byte of n. Row 1 goes from n 1 to n 2 and row
        // 2 from n 2 to n 1, so the index on n holds the right values but each points to the
        // other's row.
        a["recpag.myd"].replace(QByteArray("\1\0\0\0\1", 5), QByteArray("\1\0\0\0\2", 5));
        a["recpag.myd"].replace(QByteArray("\2\0\0\0\2", 5), QByteArray("\2\0\0\0\1", 5));
    });
    EXPECT_THAT(Restaura(), ElementsAre(Falha("recpag")));
}

TEST_F(Copia, OnlyTheExpectedFilesLeaveAnArchiveWhateverTheirFolderAndCase) {
    Cria("InnoDB");
    Backup();
    Adultera([](QMap<QString, QByteArray>& a) {
        // The three wanted files come with a backslash path, a parent folder and odd case. The
        // last two entries, a trigger file and another table's definition, must stay behind.
        a = {{"torvic\\tmp\\copia\\RecPag.FRM", a["recpag.frm"]},
             {"../recpag.MYD", a["recpag.myd"]},
             {"RECPAG.MYI", a["recpag.myi"]},
             {"recpag.TRG", "x"},
             {"vendedor.frm", a["recpag.frm"]}};
    });
    TBancoProvisorio provisorio(TcDb->Local.Parametros);
    MontaTabelas(provisorio, {Zip("recpag")}, {"recpag"});
    // The names on disk follow the table asked for and the server's own spelling of the
    // extensions, not the archive's.
    EXPECT_THAT(NomesEm(provisorio.Pasta()),
                ElementsAre("db.opt", "quarentena", "recpag.MYD", "recpag.MYI", "recpag.frm"));
    EXPECT_THAT(NomesEm(provisorio.Quarentena().Pasta(TQuarentena::TBanco::Entrada)), IsEmpty());
    EXPECT_EQ(Valores({"select n from ?", provisorio.Tabela("recpag")}).size(), 3);
}

TEST_F(Copia, ASwapThatFailsAtTheLastTableLeavesTheFirstAlone) {
    Cria("InnoDB");
    Backup();
    Executa("update contador set n=99");
    // A table with a trigger cannot move to another database.
    Executa("create trigger prende before insert on recpag for each row set new.n=0");
    // contador comes before recpag in the swap, so the 99 checked next shows that its replacement
    // does not outlive recpag's failure.
    EXPECT_THROW(Restaura(), TErro);
    EXPECT_THAT(Valores("select n from contador"), ElementsAre("99"));
}

TEST_F(Copia, ADestinationThatFillsKeepsTheWholeEarlierBackup) {
    Cria("InnoDB");
    Backup();
    const QByteArray anteriores = LeArquivo(Zip("recpag")) + LeArquivo(Zip("contador"));
    // The first archive fits and the second does not.
    Executa("update recpag set cliente='OUTRO'");
    // The md5 texts hardly compress: 5,000 of them carry about 80,000 bytes, well above the limit
    // of 20,000 set below.
    Executa("insert into contador (n, cliente) select seq, md5(seq) from seq_1_to_5000");
    {
        rlimit limite{};
        getrlimit(RLIMIT_FSIZE, &limite);
        // Passing the file size limit raises SIGXFSZ, which would end the test process. Ignored,
        // it turns into a write error that the backup can report.
        const auto sinal = std::signal(SIGXFSZ, SIG_IGN);
        // Copies limite before it is lowered, so the original limit comes back. Lowering just the
        // soft limit is what allows raising it again.
        const auto desfaz = qScopeGuard([=] { setrlimit(RLIMIT_FSIZE, &limite), std::signal(SIGXFSZ, sinal); });
        limite.rlim_cur = 20'000;
        setrlimit(RLIMIT_FSIZE, &limite);
        EXPECT_THROW(Backup(), TErro);
    }
    EXPECT_THAT(NomesEm(pasta.path()), ElementsAre("contador.zip", "recpag.zip"));
    EXPECT_EQ(LeArquivo(Zip("recpag")) + LeArquivo(Zip("contador")), anteriores);
}

TEST_F(Copia, LosingTheLockMidwayPublishesNothing) {
    Cria("InnoDB");
    int passos = 0;
    const auto derruba = [&](auto&&...) {
        if (++passos != 4) return;  // before the rows of the second table
        const QString dono = Valores({"select is_used_lock(concat(database(), '.', ?))", BancosProvisorios()[0]})[0];
        Executa({"kill ?", dono.toLongLong()});
    };
    EXPECT_THROW(FazBackup({.Tabelas = ambas, .Destino = pasta.path(), .Copiando = derruba}), TErro);
    EXPECT_THAT(NomesEm(pasta.path()), IsEmpty());
    Backup();
}

TEST_F(Copia, ClearsWhatAKilledRunLeftButNotWhatIsInUse) {
    Cria("InnoDB");
    // Stays alive through the backup, whose cleaning must tell it from the abandoned database
    // created next.
    const TBancoProvisorio emUso(TcDb->Local.Parametros);
    const QString morto = TcDb->Local.Parametros.Banco + "_provisorio_0badc0de";
    Executa({"create database ?", Identificador(morto)});
    Executa({"create table ? like recpag", Identificador(morto + ".antiga_recpag")});
    // A half-written file in the dead database's folder that belongs to no table there, so
    // removing the tables alone would not empty the folder.
    GravaArquivo(emUso.PastaReal() + "_provisorio_0badc0de/recpag.MYD.aBcDeF", "metade");
    const QTemporaryDir ontem;
    QDir(ontem.path()).mkdir(".backup-parcial");
    GravaArquivo(ontem.filePath(".backup-parcial/recpag.zip"), "metade");
    // Names the folder of an earlier backup, which is how a backup to another destination can find
    // and clear what was left there.
    GravaArquivo(PreparaCaminho("tmp/copia/destino.txt"), ontem.path().toUtf8());

    Backup();
    EXPECT_THAT(BancosProvisorios(), ElementsAre(emUso.Nome()));
    EXPECT_THAT(NomesEm(ontem.path()), IsEmpty());
}

TEST_F(Copia, OnlyADamagedTableIsRepairedAndWhatItHeldIsSetAside) {
    Cria("MyISAM");
    std::vector<TReparo> reparos;
    const TPedidoBackup pedido{.Tabelas = ambas, .Destino = pasta.path(), .Reparou = [&](const TReparo& reparo) {
                                   reparos.push_back(reparo);
                               }};
    FazBackup(pedido);
    const QByteArray zipBom = LeArquivo(Zip("recpag"));
    const QString myd = TBancoProvisorio(TcDb->Local.Parametros).PastaReal() + "/recpag.MYD";
    // Makes the server close the table, so that it meets the shortened file when it next opens it.
    Executa("flush tables recpag");
    QFile::resize(myd, QFileInfo(myd).size() - 20);
    const QByteArray danificado = LeArquivo(myd);

    // Without leave to repair, the damage is reported and the earlier archive stays as it was.
    EXPECT_THAT(FazBackup({.Tabelas = ambas, .Destino = pasta.path(), .Reparar = false}), ElementsAre(Falha("recpag")));
    EXPECT_EQ(LeArquivo(Zip("recpag")), zipBom);

    EXPECT_THAT(FazBackup(pedido), IsEmpty());
    ASSERT_EQ(reparos.size(), 1);
    EXPECT_EQ(LeArquivo(reparos[0].Pasta + "/recpag.MYD"), danificado);
    EXPECT_EQ(LeArquivo(reparos[0].Pasta + "/recpag.zip"), zipBom);
    // The 20 bytes cut off belong to the third row, so the repair keeps the first two.
    EXPECT_TRUE(LinhasDoLog("Reparar Arquivo").join("").contains("tinha 3 registros e ficou com 2"));
}

TEST_F(Copia, TheFirmsAccountHasAllTheRightsItTakes) {
    Cria("InnoDB");
    TConexao root(ServidorDeTeste());
    const TInstalacao firma{.Conta = {TcDb->Local.Parametros.Banco, "segredo"}, .Banco = TcDb->Local.Parametros.Banco};
    ConcedeConta(root, firma);
    const auto retira = qScopeGuard([&] { RetiraConta(root, firma.Conta.Usuario); });
    const TParametrosConexao comoRoot = TcDb->Local.Parametros;
    // Changes the parameters without reconnecting, so the account is used by the connections
    // opened from them from here on.
    TcDb->Local.Parametros.Usuario = firma.Conta.Usuario;
    TcDb->Local.Parametros.Senha = firma.Conta.Senha;

    EXPECT_THAT(Backup(), IsEmpty());
    Executa("delete from recpag");
    EXPECT_THAT(Restaura(), IsEmpty());
    EXPECT_EQ(Valores("select n from recpag").size(), 3);
    TcDb->Local.Parametros = comoRoot;
}

TEST_F(Copia, RefusesWhenTheDataFolderIsAnotherComputers) {
    // The server keeps working in its folder after it is moved, and an empty one takes the path that it reports.
    const TServidorDescartavel outro;
    TConexao root({.Socket = outro.Socket()});
    root.Executa("create database firma");
    // cleanPath drops a final slash. With it, adding ".longe" would name a folder inside the data
    // folder instead of one beside it.
    const QString dados = QDir::cleanPath(root.Valor("select @@datadir").Texto());
    ASSERT_TRUE(QDir().rename(dados, dados + ".longe") && QDir().mkpath(dados + "/firma"));

    const QScopedValueRollback parametros(TcDb->Local.Parametros, {.Socket = outro.Socket(), .Banco = "firma"});
    EXPECT_THAT([&] { Backup(); }, ThrowsMessage<TErro>(HasSubstr("não tem acesso à pasta de dados")));
    EXPECT_THAT([&] { Restaura(); }, ThrowsMessage<TErro>(HasSubstr("não tem acesso à pasta de dados")));
    EXPECT_THAT(NomesEm(pasta.path()), IsEmpty());
}

TEST_F(Copia, TablesThatADefectOfTheDiskDestroyedAreReplaced) {
    TPastaDeServidor firma;
    firma.Servidor.Instala();
    firma.Servidor.Configura(0);
    firma.Servidor.Inicia();
    TConexao(firma.Servidor.Parametros()).Executa("create database firma");
    const TParametrosConexao deTeste = TcDb->Local.Parametros;
    const auto vaiPara = [](const TParametrosConexao& parametros) {
        TcDb->Local.Desconecta();
        TcDb->Local.Parametros = parametros;
        TcDb->Local.Conecta();
    };
    // Declared after firma, so it runs first on leaving and the connection is back on the test
    // server before that one goes away, and before TearDown queries it.
    const auto volta = qScopeGuard([&] { vaiPara(deTeste); });
    TParametrosConexao daFirma = firma.Servidor.Parametros();
    daFirma.Banco = "firma";
    vaiPara(daFirma);
    Cria("InnoDB");
    Backup();

    firma.Servidor.Para();
    // The files are touched with the server stopped, so it finds one table without its data and
    // the other cut short when it starts.
    const QString dados = firma.Servidor.PastaDeDados() + "/firma/";
    ASSERT_TRUE(QFile::remove(dados + "contador.ibd") && QFile::resize(dados + "recpag.ibd", 20'000));
    firma.Servidor.Inicia();
    vaiPara(daFirma);
    EXPECT_THAT(Restaura(), IsEmpty());
    // union all keeps contador's 3 beside recpag's; a plain union would merge them.
    EXPECT_THAT(Valores("select n from recpag union all select n from contador"), ElementsAre("1", "2", "3", "3"));
}

TEST_F(Copia, AServerThatHangsMeanwhileCanBeGivenUp) {
    const TServidorDescartavel servidor;
    TBancoProvisorio provisorio({.Socket = servidor.Socket(), .Banco = "mysql", .SegundosParaConectar = 1});
    // Declared after provisorio, so it is destroyed first, before provisorio's destructor needs
    // the server.
    const TServidorPendurado pendurado(provisorio.Conexao().Valor("select @@pid_file").Texto());

    TTrabalhoLongo trabalho("Copiando");
    QObject clique;
    // The queued close waits for the event loop, so it can arrive only if Executa handles events
    // while it waits for the server. Closing the window is then what raises TAborto.
    QMetaObject::invokeMethod(
        &clique, [] { FormsAbertos().at(0)->windowHandle()->close(); }, Qt::QueuedConnection);
    QElapsedTimer espera;
    espera.start();
    EXPECT_THROW(provisorio.Executa("do 0"), TAborto);
    EXPECT_LT(espera.elapsed(), 9000);
}

}  // namespace
}  // namespace torvic
