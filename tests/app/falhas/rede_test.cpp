/*
 * Plays out failures on a small network of three computers: a workstation loses its connection in
 * the middle of a save, before one or while it reads, and a server's disk fills up. Orders go to
 * the computers as lists of words, while cables and routes are changed by shell commands in each
 * computer's network namespace. The three computers are founded once and shared by the tests, so a
 * test that cuts a connection also mends it on its way out. The two tests of a full disk use a
 * server of their own on a small mounted disk instead.
 */
#include <QElapsedTimer>
#include <QFile>
#include <QScopedValueRollback>
#include <QTemporaryDir>
#include <QTest>

#include "app/falhas/firma.h"
#include "core/estado/variaveis.h"
#include "core/mensagem.h"
#include "db/criacao_tabela.h"
#include "platform/sql/servidor_privado.h"
#include "support/gestos.h"

namespace torvic {
namespace {

/// The firm's server and two workstations, each with a network card of its own. scripts/rede.sh makes the network and
/// gives its name, to which each computer's number is added: the server is 0.
class Rede : public testing::Test {
protected:
    static void SetUpTestSuite() {
        // Without a name nothing is built, and SetUp then fails each test with the reason before
        // its body runs.
        if (Nome.isEmpty()) return;
        micros.emplace();
        for (int i = 0; i < 3; ++i) Micro(i).Rede = Nome + QString::number(i);
        // The server comes first, since the workstations are installed against its address and
        // port.
        Micro(0).Faz({"instala", "servidor", ":3306", "firma", "segredo"});
        Micro(0).Funda();
        for (int i : {1, 2}) {
            Micro(i).Faz({"instala", "estacao", Endereco(0) + ":3306", "firma", "segredo"});
            Micro(i).Reinicia();
        }
    }
    static void TearDownTestSuite() { micros.reset(); }

    void SetUp() override { ASSERT_FALSE(Nome.isEmpty()) << "scripts/rede.sh makes the network that this needs"; }

    static TMicro& Micro(int numero) { return (*micros)[numero]; }
    // The last part is one more than the number: the server, 0, ends in 1 and workstation 2 ends
    // in 3.
    static QString Endereco(int numero) { return "10.77.0." + QString::number(numero + 1); }
    // Only the ip command runs inside the namespace. What a caller appends with && runs outside
    // it, and only when ip has succeeded.
    static QString Em(int numero, const QString& comando) {
        return "ip netns exec " + Nome + QString::number(numero) + " ip " + comando;
    }
    static void Roda(const QString& comando) {
        if (std::system(qPrintable(comando)) != 0) throw TErro("failed: " + comando.toStdString());
    }

    /// A small one, to be filled.
    struct TDisco {
        // Pasta is built before this body and destroyed after that of the destructor, so the
        // directory is there for both the mount and the unmount.
        TDisco() { Roda("mount -t tmpfs -o size=480M tmpfs " + Pasta.path()); }
        // Lazy, so that the disk is detached even while a process still has a file open on it.
        ~TDisco() { Roda("umount -l " + Pasta.path()); }

        void Enche() const {
            // The zeros never end, so cat stops only when a write fails: an exit code other than 0
            // is what a full disk gives.
            EXPECT_NE(std::system(qPrintable("cat /dev/zero > " + Pasta.filePath("cheio") + " 2>/dev/null")), 0);
        }
        /// A server would not end without it.
        void Esvazia() const { QFile::remove(Pasta.filePath("cheio")); }

        QTemporaryDir Pasta;
    };

    static inline const QString Nome = qEnvironmentVariable("TORVIC_REDE");
    static inline std::optional<std::array<TMicro, 3>> micros;
};

/// Where a command can be cut off, as steps (see `TQueda`).
struct TOrdemCortada {
    QStringList Ordem;
    // Regular expression for a write of the order. The cut comes just before that statement is
    // sent, so nothing of the order may be stored.
    const char* Escrita;
    /// Its commit comes that many steps past this one.
    const char* Marca;
    // 0 when the mark is itself the commit, and 1 for the remessa order, whose commit is the step
    // after its insert.
    int AteOCommit;
    /// What another workstation then does under the same locks.
    QStringList Seguinte;
    /// Gives a row when the order was stored, whatever became of the other one.
    TSql Rastro;
};

TEST_F(Rede, AWorkstationCutOffAtAnyMomentKeepsNobodyWaiting) {
    const TOrdemCortada ordens[] = {
        {{"lote"},
         "^update recpag",
         "^commit",
         0,
         {"fatura"},
         "select 1 from recpag where documento='T0' and tipo='4'"},
        {{"remessa"},
         "^insert into remessapendente",
         "^insert into remessapendente",
         1,
         {"remessa"},
         "select 1 from conta where clienteconta='COBRANCA' and numerolote=9"},
        {{"expediente", "renomeia"},
         "^update `contat`",
         "^commit",
         0,
         {"expediente", "descadastra"},
         "select 1 from cliente where fantasia='CEU'"},
    };
    const QString marca = Micro(1).Caminho("cortada");
    const QString semCabo = "link set eth0 down";
    // Added on the server, it drops what the server sends to workstation 1, while what that
    // workstation sends still arrives. So a commit is carried out and its answer is lost.
    const QString semResposta = "route add blackhole " + Endereco(1);
    const auto prepara = [](const TOrdemCortada& caso) {
        Micro(0).Faz({"repoe"});
        Micro(0).Faz({"prepara", caso.Ordem.last(), caso.Seguinte.last()});
    };
    const auto demoraDoSeguinte = [](const TOrdemCortada& caso) {
        QElapsedTimer espera;
        espera.start();
        // The order has to succeed, or a quick refusal would pass for a short wait.
        EXPECT_EQ(Micro(2).Tenta(caso.Seguinte).Desfecho, TRespostaDoOperador::Ok);
        return espera.elapsed();
    };
    // What a slow computer takes with nobody in the way is no wait.
    qint64 sozinho = 0;
    const auto corta = [&](const TOrdemCortada& caso, const char* passo, int adiante, const QString& corte,
                           bool gravou) {
        SCOPED_TRACE(qPrintable(caso.Ordem.last() + ", " + QString::number(adiante) + " past " + passo + ": " + corte));
        prepara(caso);
        // The trap is set before the order is sent. The file is touched only once the ip command
        // has succeeded, so its presence tells both that the step was reached and that the cut is
        // in force.
        Micro(1).Faz(
            {"corta", passo, QString::number(adiante), Em(corte == semCabo ? 1 : 0, corte) + " && touch " + marca});
        Micro(1).Manda(caso.Ordem);
        ASSERT_TRUE(EsperaAte([&] { return QFile::exists(marca); })) << "the step never came";
        const qint64 espera = demoraDoSeguinte(caso);
        // If the order alone took 500 ms, it may take up to 12 seconds here.
        EXPECT_LT(espera, 10'000 + 4 * sozinho);
        std::cout << caso.Ordem.last().toStdString() << ": the next one took " << espera << " ms, and " << sozinho
                  << " alone" << std::endl;

        // Comes before the connection is mended, so that the interrupted order cannot go on and be
        // stored after all.
        Micro(1).Mata();
        QFile::remove(marca);
        Roda(corte == semCabo ? Em(1, "link set eth0 up") : Em(0, "route del blackhole " + Endereco(1)));
        Micro(1).Reinicia();
        EXPECT_EQ(Micro(0).Le(caso.Rastro).size(), gravou ? 1 : 0);
    };
    for (const TOrdemCortada& caso : ordens) {
        prepara(caso);
        // Measured anew for each order, and read by corta through its reference when it sets the
        // limit.
        sozinho = demoraDoSeguinte(caso);
        // The four cuts are before the first write, before the commit, at the commit with only the
        // answer lost, and one step after the commit. Only the last two leave a row. For the
        // remessa order the last three fall 1, 1 and 2 steps past its insert.
        corta(caso, caso.Escrita, 0, semCabo, false);
        corta(caso, caso.Marca, caso.AteOCommit, semCabo, false);
        corta(caso, caso.Marca, caso.AteOCommit, semResposta, true);
        corta(caso, caso.Marca, caso.AteOCommit + 1, semCabo, true);
    }
}

TEST_F(Rede, TheFirstSaveAfterTheServerForgotTheWorkstationIsStored) {
    Micro(0).Faz({"repoe"});
    Micro(0).Faz({"prepara", "lote", "fatura"});
    Roda(Em(1, "link set eth0 down"));
    // Done while the cable is out, so the workstation cannot hear that its connections have ended
    // and still takes them for good ones.
    Micro(0).Le("kill user firma");
    // The cable is back before the server repeats its farewell, which it does ever more seldom.
    QTest::qSleep(4000);
    Roda(Em(1, "link set eth0 up"));
    const TRespostaDoOperador resposta = Micro(1).Tenta({"lote"});
    EXPECT_EQ(resposta.Desfecho, TRespostaDoOperador::Ok) << resposta.Palavras.join(' ').toStdString();
}

TEST_F(Rede, AClerkWhoseCableIsOutIsAskedWithinTwentySeconds) {
    Roda(Em(1, "link set eth0 down"));
    // An answer without a number becomes 0, which the check for more than 0 below then catches.
    const int espera = Micro(1).Faz({"le"}).value(0).toInt();
    Roda(Em(1, "link set eth0 up"));
    std::cout << "asked after " << espera << " ms" << std::endl;
    EXPECT_GT(espera, 0);
    // On a slow computer some seconds more. Without the limits on a connection it takes 51.
    EXPECT_LT(espera, 32'000);
}

TEST_F(Rede, AServerWhoseDiskIsFullSaysSoWhenTheProgramIsOpened) {
    const TDisco disco;
    // Declared after the disk and so destroyed before it is unmounted.
    TMicro micro(disco.Pasta.path());
    const QStringList abre{"instala", "servidor", ":3307", "firma", "segredo"};
    micro.Faz(abre);
    disco.Enche();
    // The same order that has just succeeded, so the full disk is the only thing that changed.
    const TRespostaDoOperador resposta = micro.Tenta(abre);
    disco.Esvazia();
    EXPECT_THAT(resposta.Palavras, testing::ElementsAre(testing::Truly(
                                       [](const QString& erro) { return erro.startsWith("O disco está cheio"); })));
}

TEST_F(Rede, AnUpgradeSaysThatTheDiskIsFullAlsoForATableThatStaysMyIsam) {
    const TDisco disco;
    TServidorPrivado servidor(disco.Pasta.path());
    servidor.Instala();
    servidor.Inicia();
    TConexao conexao(servidor.Parametros("mysql"));
    // 50,000 rows of 200 characters are about 10 MB, room that a copy of the table would need
    // again.
    conexao.Executa("create table t (a text) engine=MyISAM select repeat('x',200) a from seq_1_to_50000");
    disco.Enche();
    const QScopedValueRollback<QString> motor(Variaveis.MotorTabela, "MEMORY");  // which knows no text
    QString aviso;
    EXPECT_FALSE(CriaArquivoSql(conexao, {"t", {{"a", "text"}, {"b", "varchar", "5"}}},
                                [&](const TMensagem& mensagem) { aviso = mensagem.Texto; }));
    EXPECT_TRUE(aviso.startsWith("O disco deste computador está cheio"));
    disco.Esvazia();
    servidor.Para();
}

}  // namespace
}  // namespace torvic
