/*
 * Checks the catalogue of tables twice over: as text that is parsed, with mistakes reported by
 * file and line, and as steps that run against a database. The first two tests need no connection.
 * Those of Declaracao start from the structured database of the fixture, change it, and look at
 * the tables, the log and the list of tables not created. The last one checks the fixture itself,
 * on whose clean state the others depend.
 */
#include "db/schema/catalogo.h"

#include "apoio.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/acesso/tabelas.h"
#include "db/schema/declaracao.h"
#include "db/schema/interprete.h"
#include "platform/sql/transacao.h"

namespace torvic {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Field;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(Catalogo, AMistakeNamesItsFileAndLine) {
    for (const char* linha : {"  Nome varchar(10), Valor money", "  Nome int, nome int", "  index falta", "  like nada",
                              "  seed (recno) (1", "  if maybe: sql select 1", "  hook Nenhum", "  declare nada",
                              "  fill falta 1", "table t at rede by CriaOutra", "table u at casa by CriaU"}) {
        EXPECT_THAT(
            [&] {
                TCatalogo({{"a.txt", QString("table t at rede by CriaT\n\n") + linha}}, {});
            },
            testing::ThrowsMessage<TErro>(HasSubstr("a.txt:3")))
            << linha;
    }
}

// A move takes only the columns that both tables have, and drops what is in the others.
TEST(Catalogo, TheTwinToWhichRowsMoveHasAllTheirColumns) {
    for (const auto& [tabela, gemea] : {std::pair{"atendcli", "concluid"},
                                        {"andamat", "andamhs"},
                                        {"atendclianexo", "concluidanexo"},
                                        {"clipotcontato", "contat"},
                                        {"conversa", "conversahst"},
                                        {"ocorreu", "ocorreuhst"},
                                        {"recpag", "hstconta"}}) {
        // The check goes one way: the twin may have columns of its own.
        for (const TColunaTabela& coluna : Catalogo().Procura(tabela)->Colunas) {
            if (coluna.Nome == "id_arquivo") continue;  // of titles: nothing fills it
            EXPECT_THAT(Catalogo().Procura(gemea)->Colunas, Contains(Field(&TColunaTabela::Nome, coluna.Nome)))
                << tabela << " moves to " << gemea;
        }
    }
}

class Declaracao : public TTesteComEsquema {};

TEST_F(Declaracao, EveryTableOfTheCatalogueCanBeDeclaredTwice) {
    for (const TTabelaCatalogo& tabela : Catalogo().Tabelas()) {
        // Tables that the fixture already made are skipped. The rest are declared once by method,
        // which creates them, and then by name, which must accept what it finds.
        if (TabelaExiste(ConexaoDaTabela(tabela.Nome), tabela.NomeGravado())) continue;
        EXPECT_TRUE(DeclaraTabela(tabela.Metodo) && DeclaraTabela(tabela.Nome)) << qPrintable(tabela.Nome);
    }
    EXPECT_THAT(LinhasDoLog(), IsEmpty());
}

TEST_F(Declaracao, AFailedStepIsLoggedAndTheNextOneRuns) {
    const TCatalogo catalogo({{"a.txt",
                               "table prova at rede by CriaProva\n  a int\n  sql update ausente set x=1\n"
                               "  sql update prova set nenhuma=1\n  seed (a) (7)"}},
                             {});
    // The update of the missing table ausente leaves no trace, while the unknown column nenhuma is
    // logged, hence one line. The seed after both still puts in its 7.
    EXPECT_EQ(ExecutaEntrada(catalogo.Tabelas()[0], TcDb->Rede), TDesfecho::PassoFalhou);
    EXPECT_EQ(Linhas("select a from prova"), "7");
    EXPECT_THAT(Variaveis.ArquivoNaoCriado, ElementsAre("prova"));
    ASSERT_EQ(LinhasDoLog().size(), 1);
    EXPECT_TRUE(LinhasDoLog()[0].contains("nenhuma"));
}

TEST_F(Declaracao, IsRefusedInsideATransactionWithoutCommittingIt) {
    {
        // Creating or altering a table commits the open transaction in MySQL, so the declaration
        // has to throw before it touches anything. Leaving the block without a commit then brings
        // the 21 banks back.
        TTransacao transacao(TcDb->Rede);
        Roda("delete from banco");
        EXPECT_THROW(DeclaraTabela("cfbalcao"), TErro);
    }
    EXPECT_EQ(Linhas("select count(*) from banco"), "21");
}

TEST_F(Declaracao, AQueryOnAMissingTableCreatesIt) {
    ASSERT_FALSE(TabelaExiste(TcDb->Rede, "tiposoftware"));
    // The table comes into being with its three seed rows, and the name is found whatever its
    // case.
    EXPECT_EQ(LeSql("select * from TipoSoftware").Total(), 3);

    // A query on the wrong database neither creates the table there nor empties the real one.
    TcDb->Tmp.Executa("insert into marcaa0 (marca) values ('1')");
    // marcaa0 belongs to the Tmp connection, so asking for it through Rede is refused and the row
    // there survives.
    EXPECT_FALSE(DeclaraTabelaAusente("marcaa0", TcDb->Rede));
    EXPECT_EQ(Linhas("select marca from marcaa0", TcDb->Tmp), "1");
    EXPECT_FALSE(DeclaraTabelaAusente("desconhecida", TcDb->Rede));
}

TEST_F(Declaracao, AWorkTableIsEmptiedWhereTheCatalogueKeepsIt) {
    // One table has a row to lose and the other is missing altogether; LimpaTabela has to cope
    // with both.
    Roda("insert into rumbelalertaa0 () values ();\ndrop table impcarne");
    LimpaTabela("rumbelalertaa0");
    LimpaTabela("impcarne");
    EXPECT_EQ(Linhas("select recno from rumbelalertaa0 union select recno from impcarne"), "");
}

TEST_F(Declaracao, TheFixtureUndoesWhateverATestDid) {
    // The insert followed by a delete leaves caixa empty but moves its counter on. The recno of 1
    // below shows that the counter is reset too, and the insert itself that the trigger is gone.
    Roda(
        "update banco set descricao='x';\ndrop table conta;\nalter table recpag drop nf;\ncreate table sobra (a int);\n"
        "insert into caixa () values ();\ndelete from caixa;\n"
        "create trigger recusa before insert on caixa for each row signal sqlstate '45000'");
    PreparaBancoEstruturado();
    Roda("insert into caixa () values ()");
    EXPECT_EQ(Linhas("select descricao, clienteconta, caixa.recno from banco, conta, caixa where codigo='341'"),
              "ITAÚ|CAIXA|1");
    EXPECT_TRUE(ColunaExiste(TcDb->Rede, "recpag", "nf"));
    EXPECT_FALSE(TabelaExiste(TcDb->Rede, "sobra"));
}

}  // namespace
}  // namespace torvic
