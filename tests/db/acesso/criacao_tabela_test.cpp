/*
 * Checks how a declared table is brought into being on the server: created when missing, otherwise
 * compared with what exists and altered just where needed. The rule running through the tests is
 * that stored data outranks the declaration, so a column keeps its old type when the new one would
 * damage a value, and undeclared columns survive. Results are read back from the server's own
 * catalogue and from its count of alter statements. The engine name and the list of failed tables
 * are global state, which the tests set and restore as they go.
 */
#include "db/criacao_tabela.h"

#include <gmock/gmock.h>

#include "core/estado/variaveis.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "platform/sql/transacao.h"
#include "support/banco.h"
#include "support/robo.h"

namespace torvic {
namespace {

using testing::ElementsAre;

class Protocolo : public TTesteComBanco {
protected:
    // The list is global and would otherwise carry failures over from an earlier test.
    Protocolo() { Variaveis.ArquivoNaoCriado.clear(); }

    QStringList Tipos(const QString& tabela) {
        QStringList tipos;
        for (const TColunaDaTabela& coluna : ColunasDaTabela(rede, tabela)) {
            tipos << coluna.Nome + ' ' + coluna.TipoCompleto;
        }
        return tipos;
    }
    // The server counts per session, so alter statements sent by a test itself are included in the
    // number.
    qint64 Alteracoes() { return rede.Consulta("show session status like 'Com_alter_table'").Valor(0, 1).Inteiro(); }
    QString Motor(const QString& tabela) { return rede.Consulta({"show table status like ?", tabela})[0][1].Texto(); }

    TConexao& rede = TcDb->Rede;
};

TEST_F(Protocolo, CreatesOnceThenWidensAndAddsWithoutLosingAnything) {
    TDefinicaoTabela tabela{
        "Ficha", {{"Recno", "int"}, {"Nome", "varchar", "60"}, {"Obs", "text", "10"}}, {{"porNome", {"Nome"}}}};
    EXPECT_TRUE(CriaArquivoSql(rede, tabela).Criada);
    rede.Executa("insert into ficha (nome) values ('ANA')");
    const TDeclaracao repetida = CriaArquivoSql(rede, tabela);
    EXPECT_TRUE(repetida.Ok && !repetida.Criada);
    EXPECT_EQ(Alteracoes(), 0);

    // Stands for a column added outside the declaration; it must still be there at the end.
    rede.Executa("alter table ficha add avulsa char(3)");
    tabela.Colunas[1].Tamanho = "80";
    tabela.Colunas.push_back({"Valor", "double", "16,4"});
    tabela.Indices.push_back({"valor", {"valor", "nome"}});
    EXPECT_THAT(CriaArquivoSql(rede, tabela).ColunasNovas, ElementsAre("valor"));
    // One of the two is the test's own alter above. Widening nome, adding valor and creating its
    // index therefore travel in a single statement, which matters because an alter may rebuild the
    // whole table.
    EXPECT_EQ(Alteracoes(), 2);
    EXPECT_THAT(Tipos("ficha"),
                ElementsAre("recno int(11)", "nome varchar(80)", "obs text", "avulsa char(3)", "valor double(16,4)"));
    EXPECT_THAT(IndicesDaTabela(rede, "ficha").keys(), ElementsAre("pornome", "primary", "valor"));
    EXPECT_EQ(rede.Valor("select nome from ficha where recno=1"), "ANA");
}

TEST_F(Protocolo, ATableOfAServerWithOtherDefaultsCanBeComparedWithOurs) {
    // A column moves to the latin1 collation when its text survives the change, as C387 does. C581
    // has no place in latin1, so that column keeps utf8mb4, yet it is still widened to 80.
    const std::tuple<const char*, const char*, const char*> casos[] = {
        {"latin1 collate latin1_general_ci", "C387", "latin1_swedish_ci"},
        {"utf8mb4 collate utf8mb4_general_ci", "C387", "latin1_swedish_ci"},
        {"utf8mb4 collate utf8mb4_general_ci", "C581", "utf8mb4_general_ci"}};
    for (const auto& [conjunto, letra, fica] : casos) {
        rede.Executa("drop table if exists ficha");
        rede.Executa({"create table ficha (recno int auto_increment primary key, nome varchar(60)) charset=?",
                      TSql::DeTextoConfiavel(conjunto)});
        rede.Executa({"insert into ficha (nome) values (convert(unhex(?) using utf8mb4))", QString(letra)});
        EXPECT_TRUE(CriaArquivoSql(rede, {"ficha", {{"Recno", "int"}, {"Nome", "varchar", "80"}}}).Ok);
        EXPECT_EQ(rede.Valor("select hex(convert(nome using utf8mb4)) from ficha"), letra);
        EXPECT_EQ(rede.Valor("select collation(nome) from ficha"), fica);
        EXPECT_THAT(Tipos("ficha"), ElementsAre("recno int(11)", "nome varchar(80)"));
    }
}

TEST_F(Protocolo, ChangesOnlyTheColumnsThatReallyDiffer) {
    const struct {
        const char* Existente;
        TColunaTabela Declarada;
        const char* Fica;
        // Names the column as exact, which is what allows the scale of a double to change from 2
        // to 4 places; otherwise double(16,2) stays.
        bool Exata = false;
        // With null there is nothing to lose, so the conversion is free. With a value, the change
        // goes ahead if the value comes through whole: 'VÊNUS' has 5 characters and fits
        // varchar(5) but not varchar(4), '42' becomes an int while '0042' would lose its zeros,
        // and '1234.56' becomes a double while '1.234,56' would not be read as one.
        TSql Valor = "null";
    } casos[] = {
        {"varchar(60)", {"c", "varchar", "20"}, "varchar(20)"},
        {"varchar(60)", {"c", "text"}, "text"},
        {"int", {"c", "varchar", "11"}, "varchar(11)"},
        {.Existente = "varchar(60)", .Declarada = {"c", "varchar", "4"}, .Fica = "varchar(60)", .Valor = "'VÊNUS'"},
        {.Existente = "text", .Declarada = {"c", "varchar", "4"}, .Fica = "text", .Valor = "'VÊNUS'"},
        {.Existente = "varchar(60)", .Declarada = {"c", "varchar", "5"}, .Fica = "varchar(5)", .Valor = "'VÊNUS'"},
        {.Existente = "varchar(20)", .Declarada = {"c", "date"}, .Fica = "varchar(20)", .Valor = "'15/03/2024'"},
        {.Existente = "varchar(20)", .Declarada = {"c", "date"}, .Fica = "date", .Valor = "'2024-03-15'"},
        {.Existente = "varchar(20)",
         .Declarada = {"c", "double", "10,2"},
         .Fica = "varchar(20)",
         .Valor = "'1.234,56'"},
        {.Existente = "varchar(20)",
         .Declarada = {"c", "double", "10,2"},
         .Fica = "double(10,2)",
         .Valor = "'1234.56'"},
        {.Existente = "varchar(20)", .Declarada = {"c", "int"}, .Fica = "varchar(20)", .Valor = "'0042'"},
        {.Existente = "varchar(20)", .Declarada = {"c", "int"}, .Fica = "int(11)", .Valor = "'42'"},
        {"text", {"c", "longblob", "10"}, "longblob"},
        {"longblob", {"c", "blob"}, "longblob"},
        {"blob", {"c", "text"}, "blob"},
        {"double(16,2)", {"c", "double", "16,4"}, "double(16,2)"},
        {"double(16,2)", {"c", "double", "16,4"}, "double(16,4)", true},
    };
    for (const auto& caso : casos) {
        rede.Executa({"create or replace table t (c ?)", TSql::DeTextoConfiavel(caso.Existente)});
        rede.Executa({"insert into t values (?)", caso.Valor});
        EXPECT_TRUE(CriaArquivoSql(
            rede, {.Nome = "t", .Colunas = {caso.Declarada}, .Exatas = caso.Exata ? QStringList{"C"} : QStringList{}}));
        EXPECT_THAT(Tipos("t"), ElementsAre(QString("c ") + caso.Fica)) << caso.Existente;
    }
}

TEST_F(Protocolo, NamesTheEngineAndUsesTheGivenDatabase) {
    CriaArquivoSql(rede, {"normal", {{"recno", "int"}}});
    CriaArquivoSql(rede, {.Nome = "larga", .Colunas = {{"recno", "int"}}, .MyIsam = true});
    Variaveis.MotorTabela = "myisam";
    CriaArquivoSql(rede, {"antiga", {{"recno", "int"}}});
    // The engine name is global, so the usual one is put back before anything else is created.
    Variaveis.MotorTabela = "InnoDB";
    EXPECT_THAT((QStringList{Motor("normal"), Motor("larga"), Motor("antiga")}),
                ElementsAre("InnoDB", "MyISAM", "MyISAM"));

    // A declared primary index takes the place of the recno key, and the table lands in the
    // temporary database without appearing in the main one.
    CriaArquivoSql(TLocalTabela::Tmp, {"marca", {{"marca", "int"}}, {{"primary", {"marca"}}}});
    EXPECT_FALSE(TabelaExiste(rede, "marca"));
    EXPECT_THAT(IndicesDaTabela(TcDb->Tmp, "marca")["primary"], ElementsAre("marca"));
}

TEST_F(Protocolo, ATableThatFindsNoRoomForItsNewEngineCountsAsFailed) {
    // 500 rows of 200 characters need about 100,000 bytes, far above the 16,384 allowed to a
    // MEMORY table below, so the change of engine is bound to fail.
    rede.Executa("create table t (a varchar(200)) engine=MyISAM select repeat('x',200) a from seq_1_to_500");
    rede.Executa("set max_heap_table_size=16384");
    CriaTabelaLog();
    Variaveis.MotorTabela = "MEMORY";
    TRobo robo;
    robo.Ok("O disco deste computador está cheio");
    // Both tries must report failure, but one answer is prepared, so the message is not expected
    // again the second time.
    for (int vez = 1; vez <= 2; ++vez) EXPECT_FALSE(CriaArquivoSql(rede, {"t", {{"a", "varchar", "200"}}}));
    Variaveis.MotorTabela = "InnoDB";
    // The failed attempts have left the table usable, and it can still move to another engine.
    EXPECT_TRUE(CriaArquivoSql(rede, {"t", {{"a", "varchar", "200"}}}));
    EXPECT_EQ(Motor("t"), "InnoDB");
}

TEST_F(Protocolo, ABadIndexCostsOnlyItselfAndAMissingKeyIsAdded) {
    rede.Executa("create table t select 'x' nome");
    // Index "ruim" names a column that does not exist. It is skipped without failing the
    // declaration, and the row that was there before receives recno 1.
    EXPECT_TRUE(CriaArquivoSql(
        rede, {"t", {{"recno", "int"}, {"nome", "varchar", "5"}}, {{"ruim", {"nada"}}, {"bom", {"nome"}}}}));
    EXPECT_THAT(IndicesDaTabela(rede, "t").keys(), ElementsAre("bom", "primary"));
    EXPECT_EQ(rede.Valor("select recno from t"), 1);
}

TEST_F(Protocolo, AnIndexFollowsTheColumnsThatWereAddedToItsEnd) {
    rede.Executa("create table t (a int, b int, c int, index curto (a), index outro (b), index longo (a,b,c))");
    // An index is extended when its columns are the beginning of the declared ones: (a) grows to
    // (a, b). One on (b) starts differently and one on (a, b, c) already covers more, so both stay
    // as they are.
    const TDefinicaoTabela tabela{
        "t", {{"a", "int"}}, {{"Curto", {"A", "b"}}, {"outro", {"a", "b"}}, {"longo", {"a"}}}};
    // The count is cumulative: the first pass alters once, and the second finds nothing left to
    // do.
    for (const int alteracoes : {1, 1}) {
        EXPECT_TRUE(CriaArquivoSql(rede, tabela));
        EXPECT_EQ(Alteracoes(), alteracoes);
    }
    const auto indices = IndicesDaTabela(rede, "t");
    EXPECT_THAT(indices["curto"], ElementsAre("a", "b"));
    EXPECT_THAT(indices["outro"], ElementsAre("b"));
    EXPECT_THAT(indices["longo"], ElementsAre("a", "b", "c"));
}

TEST_F(Protocolo, FailuresAreShownAndListed) {
    // Two columns of 40,000 characters exceed the 65,535 bytes that MySQL allows in a row, so both
    // creating and altering fail.
    const std::vector<TColunaTabela> larga{{"recno", "int"}, {"a", "varchar", "40000"}, {"b", "varchar", "40000"}};
    rede.Executa("create table velha (recno int)");
    TRobo robo;
    robo.Ok("1 - Não foi possível criar").Ok("2 - Não foi Possível Alterar a Estrutura do arquivo velha");
    EXPECT_FALSE(CriaArquivoSql(rede, {"nova", larga}));
    EXPECT_FALSE(CriaArquivoSql(rede, {"velha", larga}));
    EXPECT_THAT(Variaveis.ArquivoNaoCriado, ElementsAre("nova", "velha"));
    EXPECT_EQ(LinhasDoLog("msg:Atenção").size(), 1);

    // A size that is no number would become part of the statement, so it raises an exception
    // instead of returning a failed result.
    EXPECT_THROW(CriaArquivoSql(rede, {"t", {{"a", "varchar", "1) --"}}}), TErro);
    // Creating a table would commit the caller's open transaction, so the request is refused with
    // an exception.
    const TTransacao transacao(rede);
    EXPECT_THROW(CriaArquivoSql(rede, {"t", {{"recno", "int"}}}), TErro);
}

}  // namespace
}  // namespace torvic
