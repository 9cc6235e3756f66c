/*
 * Runs whole passes over groups of tables and checks what they leave behind: seeds in a new
 * database, no change when repeated, and the quick upgrade that a stored structure date holds
 * back. The Maquina tests then follow the workstation code, which ends the names of its tables.
 * They change the settings row or the code first, let the start or DefineMaquina act on it, and
 * compare the lists of tables in each database.
 */
#include "apoio.h"
#include "core/estado/variaveis.h"
#include "db/schema/maquina.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Passagem : public TTesteComEsquema {
protected:
    // Runs the three groups in turn and gathers the tables that failed, so an empty list means a
    // full pass without trouble.
    static QStringList Completa() {
        QStringList falhas;
        for (const auto grupo : {TGrupoTabelas::Rede, TGrupoTabelas::Maq, TGrupoTabelas::Tmp})
            falhas += EstruturaTabelas(grupo, EmSilencio);
        return falhas;
    }
};

TEST_F(Passagem, ANewDatabaseHoldsItsSeeds) {
    const std::pair<const char*, int> esperadas[] = {
        {"vendedor", 2},         {"cliente", 1},      {"tipocli", 9},     {"conta", 1},      {"ccustos", 11},
        {"ccustop", 6},          {"prisec", 9},       {"formapag", 10},   {"banco", 21},     {"empresa", 1},
        {"fornec", 1},           {"taboco", 26},      {"tabocor", 0},     {"contador", 1},   {"configgeral", 1},
        {"configquilar", 1},     {"configversao", 1}, {"configcarne", 1}, {"configdp", 1},   {"configferrolimbado", 1},
        {"estado", 29},          {"pais", 3},         {"setor", 3},       {"funcao", 6},     {"icatividade", 6},
        {"assunto", 3},          {"religiao", 19},    {"sysmsg", 16},     {"cfbalcaoa0", 1}, {"configgrla0", 1},
        {"grademovimentoa0", 0},
    };
    for (const auto& [tabela, linhas] : esperadas)
        EXPECT_EQ(Linhas(QString("select count(*) from ") + tabela).toInt(), linhas) << tabela;
    EXPECT_EQ(Linhas("select codigo, picmsinter, icmsvenda from estado where codigo in ('SP','BA','RO') order by 1"),
              "BA|12|18 RO|12|17,5 SP|7|18");
    EXPECT_EQ(Linhas("select cidade, anoatual, empresalocal, numerocaixa from cidade, contador, configgrla0"),
              "SALVADOR|24|Empresa|a0");
    // This table is not made by the pass.
    EXPECT_FALSE(TabelaExiste(TcDb->Rede, "hometecnicoresultado"));
}

TEST_F(Passagem, RepeatingItAltersNothingAndKeepsOnlyWhatIsNotScratch) {
    // Each connection keeps its own count of ALTER TABLE for the session, so the four are read
    // separately and joined. 0000 means that none of them altered a table, in the first pass or in
    // the second.
    const auto alteracoes = [] {
        QString total;
        for (TConexao* conexao : {&TcDb->Rede, &TcDb->Local, &TcDb->Tmp, &TcDb->RedeTmp})
            total += conexao->Consulta("show session status like 'Com_alter_table'")[0][1].Texto();
        return total;
    };
    const auto somas = [] { return Linhas("checksum table " + ListaTabelas(TcDb->Rede).join(',')); };
    Roda("update configcarne set papelalt=1");
    TcDb->Tmp.Executa("insert into marcaa0 (marca) values ('1')");
    // The first pass may still settle something, so the checksums are taken after it and compared
    // after the second.
    ASSERT_THAT(Completa(), IsEmpty());
    const QString antes = somas();
    ASSERT_THAT(Completa(), IsEmpty());

    EXPECT_EQ(somas(), antes);
    EXPECT_EQ(alteracoes(), "0000");
    EXPECT_EQ(Linhas("select papelalt from configcarne"), "1");
    EXPECT_EQ(Linhas("select marca from marcaa0", TcDb->Tmp), "");
    EXPECT_THAT(LinhasDoLog(), IsEmpty());
}

TEST_F(Passagem, ARepairThatNeedsALaterTablesNewColumnStillSucceeds) {
    // Declaring venda takes its emissao from this column of caixa. The pass must therefore succeed
    // even when the table that lacks a column is mended after the one that reads it.
    Roda("alter table caixa drop datahoraemissao");
    EXPECT_THAT(EstruturaTabelas(TGrupoTabelas::Rede), IsEmpty());
}

TEST_F(Passagem, TheQuickUpgradeRunsOncePerStructureDate) {
    // This makes one table missing, takes columns from two others and gives a fourth the wrong
    // type with a value that does not fit. That value comes back as null, and the row in randomico
    // is gone.
    Roda(
        "alter table fornec drop pix;\nalter table cliente modify id_darodirido varchar(9);\n"
        "update cliente set id_darodirido='x';\nalter table randomico drop datahora;\n"
        "insert into randomico () values ();\ndrop table cotacao");
    QStringList declaradas;
    const auto anota = [&](const QString& tabela, int, int) { declaradas << tabela; };
    EXPECT_THAT(AtualizaEstrutura(anota), IsEmpty());
    // The order is part of the check: the missing table comes first. ifood_pedidos and estoque are
    // declared as well, though nothing was done to them here.
    EXPECT_THAT(declaradas, ElementsAre("cotacao", "fornec", "cliente", "ifood_pedidos", "estoque", "randomico"));
    EXPECT_EQ(
        Linhas("select id_darodirido, datapontobatido, (select count(*) from randomico) from cliente, configquilar"),
        "-|27/04/2023|0");

    // The date written by the first run makes this one skip the work entirely.
    declaradas.clear();
    AtualizaEstrutura(anota);
    EXPECT_THAT(declaradas, IsEmpty());
}

TEST_F(Passagem, TheStructureDateIsNotStoredAfterAFailure) {
    // An empty ativo gives the declaration something to update, and the trigger turns that update
    // into a failure.
    Roda(
        "update estoque set ativo=null;\n"
        "create trigger recusa before update on estoque for each row signal sqlstate '45000'");
    EXPECT_THAT(AtualizaEstrutura(EmSilencio), ElementsAre("estoque"));
    // With no date stored, the next run does the upgrade again instead of taking it for done.
    EXPECT_EQ(Linhas("select datapontobatido from configquilar"), "-");
}

class Maquina : public TTesteComEsquema {};

TEST_F(Maquina, TheSettingsRowWinsOverMaqUnlessItIsNoCode) {
    // B3 has to come last, because it moves the workstation to b3 and its own settings table. The
    // other two are no usable codes, so a0 stays and is written back over them.
    for (const auto& [numeroCaixa, codigo] : {std::pair{"`;", "a0"}, {"", "a0"}, {"B3", "b3"}}) {
        TcDb->Local.Executa({"update configgrla0 set numerocaixa=?", numeroCaixa});
        DefineMaquina();
        EXPECT_EQ(Variaveis.CodigoMaquina, codigo);
        // The value was changed through Local and is read through Rede, so both connections reach
        // the same table here. B3 is also stored again in small letters.
        EXPECT_EQ(Linhas("select numero, numerocaixa from maq, configgrla0"), QString("%1|%1").arg(codigo));
    }
    EXPECT_EQ(Linhas("select numerocaixa from configgrlb3"), "b3");
    EXPECT_TRUE(TabelaExiste(TcDb->Rede, "grademovimentob3"));
}

TEST_F(Maquina, EachCodeHasItsOwnTablesAndLosesThemAll) {
    // The lists of a0 are kept to show at the end that removing b3 took nothing of its
    // neighbour's.
    const QStringList trabalhoDeA0 = ListaTabelas(TcDb->Tmp);
    const QStringList dadosDeA0 = ListaTabelas(TcDb->Rede);
    ASSERT_TRUE(DefineCodigoMaquina("B3"));
    CriaConfiguracao();
    EstruturaTabelas(TGrupoTabelas::Maq, EmSilencio);
    EstruturaTabelas(TGrupoTabelas::Tmp, EmSilencio);
    EXPECT_EQ(ColunasDaTabela(TcDb->Tmp, "tempboletob3").size(), 13);

    // While b3 is the current code, its settings and grademovimentob3 are spared. They go with the
    // second call, once a0 is current.
    ApagaTabelasMaquina("b3");
    EXPECT_THAT(ListaTabelas(TcDb->Rede, "%b3"), ElementsAre("cfgrlblobb3", "configgrlb3", "grademovimentob3"));
    DefineCodigoMaquina("a0");
    ApagaTabelasMaquina("b3");
    EXPECT_EQ(ListaTabelas(TcDb->Tmp), trabalhoDeA0);
    EXPECT_EQ(ListaTabelas(TcDb->Rede), dadosDeA0);
    // Every table name ends in an empty text, so an empty code must be refused rather than
    // matched.
    EXPECT_THROW(ApagaTabelasMaquina(""), TErro);
}

TEST_F(Maquina, TheStartAdoptsTheSettingsTableWithoutCodeAndDropsLeftovers) {
    // The start has to rename the table back and keep its title, but z9 gives way to a0.
    Roda(
        "rename table configgrla0 to configgrl;\nupdate configgrl set titulocaixa='Meu', numerocaixa='z9';\n"
        "create table tmp1 (a int)");
    TcDb->Tmp.Executa("create table tmp2 (a int)");
    IniciaEsquema();
    EXPECT_EQ(Linhas("select titulocaixa, numerocaixa from configgrla0"), "Meu|a0");
    EXPECT_TRUE(ColunasDaTabela(TcDb->Local, "configgrla0").front().AutoIncremento);
    // The pattern asks for tmp, so tempboletoa0 does not match it and must survive the cleaning.
    EXPECT_THAT(ListaTabelas(TcDb->Local, "tmp%") + ListaTabelas(TcDb->Tmp, "tmp%"), IsEmpty());
    EXPECT_TRUE(TabelaExiste(TcDb->Tmp, "tempboletoa0"));
    EXPECT_EQ(LinhasDoLog("Iniciando Sistemas").size(), 1);
}

}  // namespace
}  // namespace torvic
