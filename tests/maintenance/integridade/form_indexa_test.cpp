/*
 * Checks the maintenance routines that repair tables and record the program's version. A routine
 * is started from the window, with the robot answering its questions, or directly through
 * IndexaSemPerguntar. Carimbos then sums up which places hold the current version, and that shows
 * how far the routine went. A wider routine stamps more places, and a failed one stamps none.
 */
#include "maintenance/integridade/form_indexa.h"

#include <QFile>

#include "core/estado/variaveis.h"
#include "db/acesso/tabelas.h"
#include "db/schema/carimbo.h"
#include "platform/system/arquivos/arquivo.h"
#include "support/esquema.h"
#include "support/robo.h"

namespace torvic {
namespace {

class Integridade : public TTesteComEsquema {
protected:
    // The marker file lies outside the database, so it is removed here to keep an earlier run from
    // counting as a stamp.
    Integridade() { QFile::remove(CaminhoMarcaVersao()); }

    /// Which of the network database, the workstation and the marker file hold this version, and whether all of its
    /// declarations were followed.
    static QString Carimbos() {
        // Both version tables are read through the network connection. The pieces are joined in a
        // fixed order, so a full run reads "completa: rede local arquivo" and an untouched system
        // gives an empty string.
        const auto tem = [](const TSql& sql) { return TcDb->Rede.Valor(sql).Texto() == Variaveis.VersaoSistema; };
        const QString estrutura = TcDb->Rede.Valor("select estruturacobranca from configversao").Texto();
        return QString(estrutura == EstruturaDeclarada() ? "completa: " : "") +
               (tem("select versaocobranca from configversao") ? "rede " : "") +
               (tem("select versaocobranca from configgrla0") ? "local " : "") +
               (LeLinhas(CaminhoMarcaVersao()) == QStringList{Variaveis.VersaoSistema} ? "arquivo" : "");
    }

    TRobo robo;
};

TEST_F(Integridade, AsksFirstThenRunsTheWidestRoutineTickedAndCloses) {
    // The missing table tells the routines apart: it must exist again after the widest one ticked
    // has run.
    TcDb->Rede.Executa("drop table banco");
    TFormIndexa form;
    robo.Ok("necessário marcar");
    Clica(form, "Siga");
    Clica(form, "Atualizar Estrutura (exclusivo)");
    // Two narrower routines are ticked as well, to show that the widest decides.
    for (const char* opcao : {"Indexar arquivos Tmp", "Indexar arquivos da rede"}) Clica(form, opcao);
    robo.Nao("fazer a verificação");
    Clica(form, "Siga");
    // Answering Não must leave everything unstamped, and the window stays ready for the second
    // Siga.
    EXPECT_EQ(Carimbos(), "");

    robo.Sim("fazer a verificação").Janela("os arquivo foram indexados", [&](QWidget&) {
        SalvaPng(form, "integridade");
    });
    Clica(form, "Siga");
    EXPECT_TRUE(TabelaExiste(TcDb->Rede, "banco"));
    EXPECT_EQ(Carimbos(), "completa: rede local arquivo");
    EXPECT_FALSE(form.isVisible());
}

TEST_F(Integridade, TheQuickUpgradeExcludesTheOthersAndLeavesTheWindowOpen) {
    TFormIndexa form;
    Clica(form, "Indexar arquivos da rede");
    // Ticking the exclusive option clears the one ticked before it.
    Clica(form, "Atualizar Estrutura (exclusivo)");
    EXPECT_FALSE(BotaoDe(form, "Indexar arquivos da rede")->isChecked());
    robo.Sim();
    Clica(form, "Siga");
    // The version is stamped in all three places, but "completa: " is absent because this routine
    // does not record that the whole declared structure was followed.
    EXPECT_EQ(Carimbos(), "rede local arquivo");
    EXPECT_TRUE(form.isVisible());
}

TEST_F(Integridade, TheLighterRoutinesStampLessAndWaitForNobody) {
    // Tmp stamps nothing. Local stamps the workstation and the marker file but leaves the network
    // database's version alone.
    EXPECT_TRUE(TFormIndexa::IndexaSemPerguntar(TRotinaIndexa::Tmp));
    EXPECT_EQ(Carimbos(), "");
    EXPECT_TRUE(TFormIndexa::IndexaSemPerguntar(TRotinaIndexa::Local));
    EXPECT_EQ(Carimbos(), "local arquivo");
}

TEST_F(Integridade, AWorkstationsOlderSettingsTablesGainTheirColumns) {
    // Dropping a column from each table imitates a workstation set up before those columns were
    // declared.
    TcDb->Local.Executa("alter table configgrla0 drop ultimobackup");
    TcDb->Local.Executa("alter table cfgrlbloba0 drop mobile");
    EXPECT_TRUE(TFormIndexa::IndexaSemPerguntar(TRotinaIndexa::Local));
    EXPECT_TRUE(ColunaExiste(TcDb->Local, "configgrla0", "ultimobackup"));
    EXPECT_TRUE(ColunaExiste(TcDb->Local, "cfgrlbloba0", "mobile"));
}

TEST_F(Integridade, AFailedTableIsNamedAndNothingIsStamped) {
    // The emptied table gets rows inserted again by the routine, and the trigger rejects them.
    // That single failure must keep the version from being recorded in any of the places.
    TcDb->Rede.Executa("delete from banco");
    TcDb->Rede.Executa("create trigger recusa before insert on banco for each row signal sqlstate '45000'");
    robo.Ok("as tabelas: banco.");
    EXPECT_FALSE(TFormIndexa::IndexaSemPerguntar(TRotinaIndexa::Rede));
    EXPECT_EQ(Carimbos(), "");
}

}  // namespace
}  // namespace torvic
