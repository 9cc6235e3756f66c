/*
 * Checks the seeds, column counts and repairs of the tables that belong to single trades. The
 * first test just reads a new database. The second declares two families of tables, then for each
 * case spoils some rows, declares the table again and compares what a query gives.
 */
#include "apoio.h"
#include "db/schema/catalogo.h"

// The tables of stock, taxes and the single trades.

namespace torvic {
namespace {

using Ramos = TTesteComEsquema;

TEST_F(Ramos, ANewDatabaseHoldsTheirSeedsAndColumns) {
    // The first text goes straight after "from", which lets the last entry carry a condition and
    // count just the rows with a symbol.
    const std::pair<QString, int> linhas[] = {{"tributo", 26},
                                              {"tribpiscofins", 32},
                                              {"tribipi", 14},
                                              {"ipi", 10},
                                              {"generoitem", 19},
                                              {"piscredito", 18},
                                              {"unidade", 6},
                                              {"obscoz", 22},
                                              {"natureza", 0},
                                              {"priori", 3},
                                              {"parentesco", 8},
                                              {"motivo", 20},
                                              {"periodonto where length(simbolo)>0", 12}};
    for (const auto& [tabela, total] : linhas)
        EXPECT_EQ(Linhas("select count(*) from " + tabela).toInt(), total) << tabela.toStdString();
    // The numbers 1 to 100 add up to 5050, so the sum shows that mesanumero agrees with the padded
    // text in mesa.
    EXPECT_EQ(Linhas("select count(*),min(mesa),max(mesa),sum(mesanumero) from mesas"), "100|001|100|5050");
    EXPECT_EQ(Linhas("select id_midiaindicacao from ciente order by recno"), "1 2 3 4 5 6 7");

    const std::pair<const char*, size_t> colunas[] = {{"os", 80},        {"osdet", 155},    {"osdethst", 141},
                                                      {"dentista", 112}, {"configpet", 78}, {"segunda", 23},
                                                      {"domingo", 23},   {"agnhst", 23}};
    for (const auto& [tabela, total] : colunas) EXPECT_EQ(ColunasDaTabela(TcDb->Rede, tabela).size(), total) << tabela;
}

TEST_F(Ramos, DeclaringATableMendsItsOldRows) {
    // The tables of these families have to exist before the cases can insert into them.
    for (const char* familia : {"rede Sindicato", "rede Produção"}) {
        for (const TTabelaCatalogo* tabela : Catalogo().Passagem(familia)) ASSERT_TRUE(DeclaraTabela(tabela->Nome));
    }
    // A plate of "mesa 4" marks a table in a restaurant: its 4 and 35.5 move to qtdepessoas and
    // pedidoduracao, while ABC keeps them as freight. Of the four months just 2015/3 becomes a
    // date; 13, x and the year 2013 give none. In produtos, 2 becomes Z and 0 becomes 3, and the
    // row without a number disappears.
    const struct {
        const char *Tabela, *Antes, *Consulta, *Depois;
    } casos[] = {
        {"movihst", "insert into movihst (placa,frete,icmsfrete) values ('mesa 4',4,35.5),('ABC',4,35.5)",
         "select qtdepessoas,pedidoduracao,frete,icmsfrete from movihst", "4|35,5|-|- -|-|4|35,5"},
        {"sindicatomensalidade",
         "insert into sindicatomensalidade (ano,mesprocesso) values "
         "('2015','3'),('2015','13'),('2013','3'),('2015','x')",
         "select data from sindicatomensalidade", "01/03/2015 - - -"},
        {"produtos", "insert into produtos (numero,tipo) values ('1','2'),('2','0'),('','0')",
         "select tipo from produtos", "Z 3"},
        {"configpet", "update configpet set textoatestadosaude='',textoresponsabilidadecirurgia='meu'",
         "select left(textoatestadosaude,6),textoresponsabilidadecirurgia from configpet", "Atesto|meu"},
        {"processo",
         "alter table processo add atividade varchar(30);\n"
         "insert into prodativ (id_prodativ,atividade) values (7,'CORTE');\n"
         "insert into processo (atividade) values ('CORTE')",
         "select id_prodativ from processo", "7"},
        {"natureza", "insert into natureza (codigo) values ('5.102');\nupdate estoque set natureza='6.102'",
         "select codigo from natureza union all select natureza from estoque", "5102 6102"},
    };
    // In configpet the empty text is filled and the written one stays. The activity CORTE is
    // replaced by its number 7 from prodativ. Declaring natureza takes the dot out of the codes in
    // estoque too, so 6.102 becomes 6102.
    for (const auto& caso : casos) {
        Roda(caso.Antes);
        EXPECT_TRUE(DeclaraTabela(caso.Tabela)) << caso.Tabela;
        EXPECT_EQ(Linhas(caso.Consulta), caso.Depois) << caso.Tabela;
    }
    // Once its text has been turned into id_prodativ, the old column is dropped.
    EXPECT_FALSE(ColunaExiste(TcDb->Rede, "processo", "atividade"));
}

}  // namespace
}  // namespace torvic
