#include <fcntl.h>

#include <QDir>
#include <QRandomGenerator>
#include <QRegularExpression>
#include <QStorageInfo>

#include "app/falhas/expediente.h"
#include "app/falhas/firma.h"
#include "app/falhas/sabotagem.h"
#include "db/schema/carimbo.h"
#include "platform/system/arquivos/arquivo.h"
#include "support/gestos.h"

namespace torvic {
namespace {

using enum TVitima;
using testing::IsEmpty;

enum class TEfeito { Nenhum, Inteiro, NaoCaiu };

struct TCaso {
    TQueda Queda;
    TEfeito Esperado;
};

/// A single computer, its server as durable as installed, where commands are cut short.
class Falhas : public testing::Test {
protected:
    static void SetUpTestSuite() { micro.emplace().Funda(); }
    static void TearDownTestSuite() { micro.reset(); }

    Falhas() {
        QDir(micro->Caminho("backup")).removeRecursively();
        micro->Faz({"repoe"});
        abertos = micro->Dados();
    }

    /// Gives the order with the kill armed, and gets the program back to its menu. Empty if the step never came, else
    /// whether the user was told that all went well.
    static std::optional<bool> Derruba(const QStringList& ordem, const TQueda& queda) {
        micro->Faz({"arma", QString::number(static_cast<int>(queda.Vitima)), queda.Passo,
                    QString::number(queda.Adiante), QString::number(queda.Microssegundos)});
        TRespostaDoOperador resposta = micro->Tenta(ordem);
        const bool anunciado = resposta.Desfecho == TRespostaDoOperador::Ok;
        if (resposta.Desfecho != TRespostaDoOperador::Morreu) resposta = micro->Tenta({"desarma"});
        if (resposta.Desfecho == TRespostaDoOperador::Morreu) {
            micro->Reinicia();
        } else if (resposta.Palavras.isEmpty()) {
            return {};
        } else {
            micro->Faz({"relogio"});  // a program that outlives its server starts it again
        }
        // The server finishes the statement of a program that is gone.
        EXPECT_TRUE(EsperaAte(
            [] { return micro->Le("select 1 from information_schema.processlist where command='Query'").size() == 1; },
            120'000));
        return anunciado;
    }

    /// For an order that takes the tables from `antes` to `depois`.
    static TEfeito Efeito(const QStringList& ordem, const TQueda& queda, const QStringList& antes,
                          const QStringList& depois) {
        const std::optional<bool> anunciado = Derruba(ordem, queda);
        const bool nenhum = anunciado == false && micro->Dados() == antes;
        if (nenhum) micro->Faz(ordem);
        EXPECT_EQ(micro->Dados(), depois);
        return nenhum ? TEfeito::Nenhum : anunciado ? TEfeito::Inteiro : TEfeito::NaoCaiu;
    }

    /// Tries the cases. The long form goes on to every step, each victim in turn, and to moments within the steps.
    static void Varre(const std::function<TEfeito(const TQueda&)>& tenta, std::initializer_list<TCaso> casos,
                      bool passoAPasso = true) {
        for (const auto& [queda, esperado] : casos)
            EXPECT_EQ(Conta(tenta, queda), esperado) << queda.Passo.toStdString();
        if (!FormaLonga || !passoAPasso) return;
        for (int vez = 0; !HasFailure(); ++vez) {
            if (Conta(tenta, {Programa, "", vez}) == TEfeito::NaoCaiu) break;
            const int atraso = vez % 3 == 0 ? 0 : QRandomGenerator::global()->bounded(1, 2000);
            Conta(tenta, {vez % 2 == 0 ? Servidor : Ambos, "", vez, atraso});
        }
    }

    static TEfeito Conta(const std::function<TEfeito(const TQueda&)>& tenta, const TQueda& queda) {
        const QString descricao = QString("victim %1, %2 steps past '%3', after %4 us")
                                      .arg(static_cast<int>(queda.Vitima))
                                      .arg(queda.Adiante)
                                      .arg(queda.Passo)
                                      .arg(queda.Microssegundos);
        SCOPED_TRACE(descricao.toStdString());
        const TEfeito efeito = tenta(queda);
        const char* const nomes[] = {"absent", "whole", "no such step"};
        if (FormaLonga) std::cout << descricao.toStdString() << ": " << nomes[static_cast<int>(efeito)] << std::endl;
        return efeito;
    }

    /// Each try starts from the open titles, and then the orders of `preparo`.
    void VarreComando(const QStringList& ordem, std::initializer_list<TCaso> casos,
                      const QList<QStringList>& preparo = {}, bool passoAPasso = true) {
        const auto prepara = [&] {
            micro->Faz({"repoe"});
            for (const QStringList& passo : preparo) micro->Faz(passo);
            return micro->Dados();
        };
        const QStringList antes = prepara();
        micro->Faz(ordem);
        const QStringList depois = micro->Dados();
        ASSERT_NE(depois, antes);
        Varre([&](const TQueda& queda) { return Efeito(ordem, queda, prepara(), depois); }, casos, passoAPasso);
    }

    void VarreExpediente(const std::vector<TComandoDoExpediente>& comandos) {
        const QScopedValueRollback retrato(micro->Retrato, std::optional(RetratoDoExpediente()));
        for (const TComandoDoExpediente& comando : comandos) {
            if (!comando.Nome.contains(QRegularExpression(qEnvironmentVariable("TORVIC_COMANDOS")))) continue;
            SCOPED_TRACE(comando.Nome.toStdString());
            if (FormaLonga) std::cout << comando.Nome.toStdString() << std::endl;
            VarreComando({"expediente", comando.Nome}, {{{Programa, comando.UltimoPasso}, TEfeito::Nenhum}},
                         {{"prepara", comando.Nome}}, comando.PassoAPasso);
        }
        micro->Faz({"prepara"});  // the other tests count on the settings
    }

    /// With a backup of the open titles in the folder, one of the settled titles is killed.
    TEfeito DerrubaBackup(const QStringList& backup, const TQueda& queda) {
        micro->Faz({"repoe"});
        micro->Faz(backup);
        const QMap<QString, QByteArray> anterior = micro->Backup();
        EXPECT_EQ(NomesEm("backup").size(), anterior.size()) << "something stays of the run killed before";
        EXPECT_THAT(micro->Le("show databases like '%provisorio%'"), IsEmpty());
        micro->Faz({"retorno"});
        const QStringList baixados = micro->Dados();

        const std::optional<bool> anunciado = Derruba(backup, queda);
        EXPECT_EQ(micro->Dados(), baixados);
        if (anunciado == false && micro->Backup() == anterior) return TEfeito::Nenhum;
        EXPECT_EQ(micro->Backup().keys(), anterior.keys());
        micro->Faz({"repoe"});
        micro->Faz({"restaura"});
        EXPECT_EQ(micro->Dados(), baixados) << "the folder holds archives of two moments";
        EvitaEstruturacao();
        return anunciado ? TEfeito::Inteiro : TEfeito::NaoCaiu;
    }

    /// With the open titles in the backup and the settled ones in the tables.
    TEfeito DerrubaRestauracao(const TQueda& queda) {
        const QMap<QString, QByteArray> backup = micro->Backup();
        const QStringList tabelas = micro->Le("show tables");
        micro->Faz({"retorno"});
        // The numbers given since, which end the data, stay taken.
        const QStringList baixados = micro->Dados();
        const TEfeito efeito =
            Efeito({"restaura"}, queda, baixados, abertos.first(abertos.size() - 2) + baixados.last(2));
        EXPECT_THAT(micro->Le("show tables"), testing::IsSupersetOf(tabelas));
        EXPECT_TRUE(micro->Backup() == backup);
        EvitaEstruturacao();
        return efeito;
    }

    /// The pass that a restore asks of the next start takes seconds, and only that of a killed one is of interest.
    static void EvitaEstruturacao() {
        micro->Le("update configgrla0 set versaocobranca=(select max(versaocobranca) from configversao)");
        micro->Le({"update configversao set estruturacobranca=?", EstruturaDeclarada()});
    }

    /// Hidden ones too.
    static QStringList NomesEm(const QString& pasta) {
        return QDir(micro->Caminho(pasta)).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
    }

    static inline std::optional<TMicro> micro;
    QStringList abertos;
};

TEST_F(Falhas, AReturnIsWholeOrAbsent) {
    VarreComando({"retorno"}, {{{Programa, "^insert into recpag"}, TEfeito::Nenhum},
                               {{Servidor, "^commit"}, TEfeito::Nenhum},
                               {{Ambos, "^commit", 1}, TEfeito::Inteiro}});
}

TEST_F(Falhas, EachLotIsInOneRemittanceFile) {
    const auto tenta = [&](const TQueda& queda) {
        micro->Faz({"repoe"});
        QDir(micro->Caminho("banco/remessa")).removeRecursively();
        const std::optional<bool> anunciado = Derruba({"remessa"}, queda);
        const bool gastou = micro->Faz({"remessa"}) == QStringList{"lote 9"};
        QList<int> lotes;
        for (const QString& nome : NomesEm("banco/remessa")) {
            EXPECT_TRUE(nome.endsWith(".rem")) << nome.toStdString();
            lotes << LeArquivo(micro->Caminho("banco/remessa/" + nome)).mid(110, 7).toInt();
        }
        EXPECT_EQ(lotes, (gastou ? QList{8, 9} : QList{8}));
        EXPECT_TRUE(gastou || anunciado == false);
        QDir(micro->Caminho("banco/remessa")).removeRecursively();
        return !anunciado ? TEfeito::NaoCaiu : gastou ? TEfeito::Inteiro : TEfeito::Nenhum;
    };
    // The step after the key is the commit.
    Varre(tenta, {{{Programa, "^insert into remessapendente", 1}, TEfeito::Nenhum},
                  {{Servidor, "^insert into remessapendente", 1}, TEfeito::Nenhum},
                  {{Programa, "^insert into remessapendente", 2}, TEfeito::Inteiro}});
}

TEST_F(Falhas, ASplitIsWholeOrAbsent) {
    VarreComando({"distribui"}, {{{Programa, "^insert into recpag"}, TEfeito::Nenhum},
                                 {{Servidor, "^update recpag", 4}, TEfeito::Nenhum}});
}

TEST_F(Falhas, AnAgreementIsWholeOrAbsent) {
    VarreComando({"acordo"}, {{{Programa, "^delete from `recpag`"}, TEfeito::Nenhum},
                              {{Servidor, "^insert into bordero"}, TEfeito::Nenhum},
                              {{Ambos, "^commit", 1}, TEfeito::Inteiro}});
}

TEST_F(Falhas, AnArchivingOfTitlesIsWholeOrAbsent) {
    VarreComando({"arquivo", "titulos", "envia"}, {{{Programa, "^delete from `recpag`"}, TEfeito::Nenhum}},
                 {{"retorno"}});
    VarreComando({"arquivo", "titulos", "traz"}, {{{Servidor, "^commit"}, TEfeito::Nenhum}},
                 {{"retorno"}, {"arquivo", "titulos", "envia"}});
}

TEST_F(Falhas, AnArchivingKeepsASaleWithItsItems) {
    VarreComando({"arquivo", "vendas", "envia"}, {{{Ambos, "^insert into `dethst`"}, TEfeito::Nenhum}});
}

TEST_F(Falhas, PaymentTermsAreWholeOrAbsent) {
    VarreComando({"parcela"}, {{{Programa, "^insert into caixa"}, TEfeito::Nenhum},
                               {{Servidor, "^insert into caixa", 1}, TEfeito::Nenhum},
                               {{Ambos, "^commit", 1}, TEfeito::Inteiro}});
}

/// The package has the titles settled and the sales as they are here. Titles are merged before sales, and the second
/// try after a kill needs the package to be still there.
TEST_F(Falhas, AMergeLeavesEachKindWholeAndItsPackageInPlace) {
    VarreComando({"troca", "recebe"},
                 {{{Programa, "^delete from `recpag`"}, TEfeito::Nenhum},
                  {{Servidor, "^delete from `recpag`", 1}, TEfeito::Nenhum},
                  {{Ambos, "^delete from `vendadet`"}, TEfeito::Inteiro}},
                 {{"retorno"}, {"troca", "envia"}, {"repoe"}});
}

TEST_F(Falhas, EachCommandOfTheOfficeIsWholeOrAbsent) {
    VarreExpediente(ComandosDoExpediente());
}

TEST_F(Falhas, EachCommandOnATitleIsWholeOrAbsent) {
    VarreExpediente(ComandosDoFinanceiro());
    VarreExpediente(ComandosDaTroca());
}

TEST_F(Falhas, EachCommandOfARegistryIsWholeOrAbsent) {
    VarreExpediente(ComandosDosCadastros());
}

TEST_F(Falhas, TheFirstSupervisorIsWholeOrAbsent) {
    {
        const QScopedValueRollback retrato(micro->Retrato, std::optional(RetratoDosUsuarios));
        const QScopedValueRollback semLogin(micro->SemLogin, true);
        VarreComando({"supervisor", "TEO"}, {{{Programa, "^update vendedor set direitosenha"}, TEfeito::Nenhum}},
                     {{"supervisor"}});
    }
    // The other tests are ANA's.
    micro->Faz({"supervisor"});
    micro->Reinicia();
}

TEST_F(Falhas, SavingAClientBringsBackAKilledServer) {
    EXPECT_EQ(micro->Faz({"cliente", "NOVO"}), QStringList{"Gravado"});
    EXPECT_EQ(micro->Le("select count(*) from cliente where fantasia='NOVO'"), QStringList{"1"});
}

TEST_F(Falhas, ABackupLeavesTheEarlierOneOrTheNewOne) {
    Varre([&](const TQueda& queda) { return DerrubaBackup(BackupCurto, queda); },
          {{{Programa, "^file .*/backup/contador.zip"}, TEfeito::Inteiro},
           {{Programa, "^file .*/recpag.zip"}, TEfeito::Nenhum},
           {{Servidor, "^lock tables", 5}, TEfeito::Nenhum}});
}

TEST_F(Falhas, ARestoreIsWholeOrAbsent) {
    micro->Faz(BackupCurto);
    const auto tenta = [&](const TQueda& queda) { return DerrubaRestauracao(queda); };
    Varre(tenta, {{{Programa, "^alter table"}, TEfeito::Nenhum},
                  {{Servidor, "^rename table"}, TEfeito::Nenhum},
                  {{Ambos, "^rename table", 1}, TEfeito::Inteiro}});
    if (!FormaLonga) return;

    // With every table the swap is one statement that lasts long enough to be cut in the middle.
    micro->Faz({"backup"});
    for (int atraso = 10'000; atraso < 3'000'000 && !HasFailure(); atraso *= 3) {
        for (const TVitima vitima : {Programa, Ambos}) Conta(tenta, {vitima, "^rename table", 0, atraso});
    }
}

/// Short, the disk is a limit on the size of the program's files. Long, it is a small one that the server shares.
TEST_F(Falhas, AFullDiskCostsNoLotNumberAndNoEarlierBackup) {
    const auto comEspaco = [](qint64 livre, const QStringList& ordem) {
        QFile lastro(micro->Caminho("lastro"));
        if (FormaLonga) {
            lastro.open(QIODevice::WriteOnly);
            EXPECT_EQ(posix_fallocate(lastro.handle(), 0, QStorageInfo(lastro.fileName()).bytesAvailable() - livre), 0);
        } else {
            micro->Faz({"limita", QString::number(livre)});
        }
        const TRespostaDoOperador resposta = micro->Tenta(ordem);
        if (FormaLonga) std::cout << livre << " bytes free: " << resposta.Palavras.value(0).toStdString() << std::endl;
        lastro.remove();
        micro->Faz({"limita"});
        return resposta.Desfecho;
    };
    micro->Faz(BackupCurto);
    micro->Faz({"numera"});
    const QStringList dados = micro->Dados();
    const QMap<QString, QByteArray> anterior = micro->Backup();

    for (const qint64 livre : {0, 4096}) {
        EXPECT_EQ(comEspaco(livre, {"remessa"}), TRespostaDoOperador::Erro);
        EXPECT_EQ(comEspaco(livre, BackupCurto), TRespostaDoOperador::Erro);
        EXPECT_THAT(NomesEm("banco/remessa"), IsEmpty());
        EXPECT_EQ(NomesEm("backup").size(), anterior.size());
        micro->Reinicia();
        EXPECT_EQ(micro->Dados(), dados);
        EXPECT_TRUE(micro->Backup() == anterior);
    }
    EXPECT_THAT(micro->Faz({"remessa"}), testing::ElementsAre("lote 8"));

    // From the reserve that a backup leaves to the server upwards, so that the disk fills while it runs.
    for (qint64 livre = 64 << 20; FormaLonga && comEspaco(livre, {"backup"}) == TRespostaDoOperador::Erro;) {
        ASSERT_TRUE(micro->Backup() == anterior);
        livre += 1 << 20;
    }
}

}  // namespace
}  // namespace torvic
