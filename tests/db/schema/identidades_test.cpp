/*
 * Gives old rows their identities and ties them to the titles they came from, guided by their
 * texts, dates and values. The first test fills the tables with lookalikes, runs VinculaTitulos
 * and reads the ties back through Vinculos, then runs it again to see that earlier ties hold. The
 * others cover the mark for rows of a bank's return and the id_pessoa of clients and suppliers.
 */
#include "db/schema/identidades.h"

#include "apoio.h"

namespace torvic {
namespace {

class Identidades : public TTesteComEsquema {};

/// Each present row that belongs to a title, as "row|how|title".
QString Vinculos() {
    // The origin is sought in both tables, since a title may already have moved to hstconta. Rows
    // without an origin drop out of the join.
    return Linhas(
        "select f.numerodocumento,f.vinculo,p.numerodocumento from recpag f join (select id_titulo,numerodocumento "
        "from "
        "recpag union all select id_titulo,numerodocumento from hstconta) p on p.id_titulo=f.id_origem order by "
        "f.recno");
}

TEST_F(Identidades, OldRowsAreTiedToTheirTitlesByWhatTheirTextsTellAndOnlyOnce) {
    const QString colunas =
        "(numerodocumento,tipo,empresa,cliente,documento,datavencimento,valorprevisto,valorreal,tipolancamento,"
        "documentoauxiliar) values ";
    // The number names the row. X1 and X2 are instalments of one document, both paid with a difference.
    Roda("insert into recpag " + colunas +
         "('x1','4','M','ANA','NF','2024-01-10',100,120,'DISTRIBUIDOR',null),"
         "('x2','4','M','ANA','NF','2024-02-10',100,90,'DISTRIBUIDOR',''),"
         "('x1a','4','M','ANA','NF-D','2024-01-10',100,100,'DISTRIBUIDO',null),"
         "('x1b','4','M','ANA','NF-D','2024-01-10',20,20,'DISTRIBUIDO',null),"
         "('x2a','4','M','ANA','NF-D','2024-02-10',100,100,'DISTRIBUIDO',null),"
         "('desconto','3','M','ANA','NF-D','2024-02-10',10,10,'NORMAL',null),"
         "('outra','4','M','BIA','NF-D','2024-01-10',20,20,'DISTRIBUIDO',null),"
         "('resto','4','M','CAIO','NF2','2024-03-10',100,70,'NORMAL',null),"
         "('saldo','2','M','CAIO','NF2-D','2024-05-10',30,null,'NORMAL',null),"
         "('os1','4','M','ANA','A','2024-01-10',50,50,'DISTRIBUIDOR','OS7'),"
         "('os2','4','M','BIA','B','2024-01-20',50,50,'DISTRIBUIDOR','OS7'),"
         "('os2a','4','M','BIA','OS7-001/001','2024-01-20',50,50,'DISTRIBUIDO','OS7'),"
         "('parte','4','M','ANA','DT-1','2024-01-20',50,50,'DISTRIBUIDOR','DT-1'),"
         "('origem','4','M','ANA','C','2024-01-20',50,50,'DISTRIBUIDO','DT-1{M}'),"
         "('hstr','4','M','DORA','RT-9','2024-01-20',50,50,'DISTRIBUIDO','RT-9'),"
         "('comissao','6','M','ROSA','D','2024-01-25',5,5,'NORMAL',null),"
         "('dequal','6','M','ROSA','NF','2024-01-25',5,5,'NORMAL',null),"
         "('vazio','4','M','ANA',null,'2024-04-10',100,120,'DISTRIBUIDOR',null),"
         "('vazio2','4','M','ANA',null,'2024-04-20',100,120,'DISTRIBUIDOR',null),"
         "('vazio2a','4','M','ANA','-D','2024-04-20',100,100,'DISTRIBUIDO',null),"
         "('longo','4','M','ANA','NOTA FISCAL-00000153','2024-05-10',100,120,'DISTRIBUIDOR',null),"
         "('longo_a','4','M','ANA','NOTA FISCAL-000001-D','2024-05-10',100,100,'DISTRIBUIDO',null),"
         "('longo2','4','M','ANA','NOTA FISCAL-00000199','2024-05-20',100,70,'NORMAL',null),"
         "('longo2a','2','M','ANA','NOTA FISCAL-000001-D','2024-06-20',30,null,'NORMAL',null),"
         "('gemeo1','4','M','ANA','DT-2','2024-07-10',30,150,'DISTRIBUIDOR','DT-2'),"
         "('gemeo2','4','M','ANA','DT-2','2024-07-10',60,110,'DISTRIBUIDOR','DT-2'),"
         "('gemeo2a','4','M','ANA','DT-2-D','2024-07-10',50,50,'DISTRIBUIDO',null);\n"
         "insert into hstconta " +
         colunas +
         "('hst','4','M','DORA','D','2024-01-25',50,50,'DISTRIBUIDOR','RT-9');\n"
         "insert into hstcobra (documento) values ('VELHO');\n"
         "insert into bordero (empresa,documento) values ('M','NF2')");
    // x1 was paid 120 for 100, which its parts x1a and x1b add up to; x2 was paid 90, which is x2a
    // less the discount of 10. The due date tells the two instalments apart. outra has the same
    // document but another client and stays untied. resto lacks 30 of its 100, the very value of
    // saldo. os1 and os2 share OS7, so client and date decide for os2a.
    VinculaTitulos();
    // A derived document keeps the first 18 characters of its title's and adds -D, 20 in total:
    // NOTA FISCAL-00000153 becomes NOTA FISCAL-000001-D. The one ending in 199 is cut to the same
    // text, so date and value must separate longo from longo2. gemeo1 and gemeo2 agree in document
    // and date; gemeo2a has 50, which is 110 less 60, and so belongs to gemeo2. A missing document
    // counts as empty before the -D, as vazio2a shows.
    const QString esperado =
        "x1a|D|x1 x1b|D|x1 x2a|D|x2 desconto|D|x2 saldo|S|resto os2a|R|os2 hstr|R|hst comissao|C|hst "
        "vazio2a|D|vazio2 longo_a|D|longo longo2a|S|longo2 gemeo2a|D|gemeo2";
    EXPECT_EQ(Vinculos(), esperado);
    const QString todas =
        "select id_titulo from recpag union all select id_titulo from hstconta union all select id_titulo from "
        "hstcobra";
    // That is 27 rows in recpag and one in each history table. Even the greatest identity is below
    // zero, so those given afterwards to old rows are negative throughout.
    EXPECT_EQ(Linhas("select count(distinct id_titulo),max(id_titulo)<0 from (" + todas + ") t"), "29|1");
    // The bordero row is matched by company and document.
    EXPECT_EQ(Linhas("select r.numerodocumento from bordero join recpag r using (id_titulo)"), "resto");

    // What an older workstation writes later is tied alone, and texts corrected since do not part the others.
    Roda(
        "update recpag set documento='OUTRO',cliente='EVA' where numerodocumento in ('x1','outra');\n"
        "insert into recpag " +
        colunas + "('novo','4','M','ANA','NF-D','2024-02-10',5,5,'DISTRIBUIDO',null)");
    // x1 now has another document and client, yet x1a and x1b stay with it, because their ties
    // were already made. outra got the same new texts and still gains no tie.
    VinculaTitulos();
    EXPECT_EQ(Vinculos(), esperado + " novo|D|x2");
}

TEST_F(Identidades, OldRowsOfABanksReturnAreMarkedAsSuchButNotTheirClones) {
    // DC-1-C01 repeats the history text of DC-1 and must stay unmarked; NF has just the word
    // Juros, which is not enough.
    const QString linhas =
        "(documento,tipo,formapagamento,historico) values "
        "('DC-1','4','DINHEIRO','Juros pago por cliente lançada por Baixa Automática'),"
        "('DC-1-C01','2','DINHEIRO','Juros pago por cliente lançada por Baixa Automática'),"
        "('NF','4','DINHEIRO','Juros')";
    Roda("insert into recpag " + linhas + ";\ninsert into hstconta " + linhas);
    const QString marcados =
        "select group_concat(documento) from recpag where vinculo='B' union all select group_concat(documento) from "
        "hstconta where vinculo='B'";
    VinculaTitulos();
    EXPECT_EQ(Linhas(marcados), "DC-1 DC-1");
    // They may have got their identities before.
    Roda("update recpag set vinculo=null;\nupdate hstconta set vinculo=null");
    // Run by itself, this step must find the rows again although VinculaTitulos has already been
    // over them.
    VinculaLancamentosAntigos();
    EXPECT_EQ(Linhas(marcados), "DC-1 DC-1");
}

/// Whoever opens a branch in a copy of the folder takes them along.
TEST_F(Identidades, ClientsAndSuppliersHaveOneFromTheirRegistrationOnAndOlderOnesFromTheUpgradeOn) {
    for (const QString tabela : {"cliente", "fornec"}) {
        const QString inclui = "insert into " + tabela + " (fantasia) values ";
        Roda("delete from " + tabela);
        // Without the default, A and B go in as rows from before the column had one. The
        // declaration has to number them and put the default back for C and D.
        Roda("alter table " + tabela + " alter id_pessoa drop default");
        Roda(inclui + "('A'),('B')");
        ASSERT_TRUE(DeclaraTabela(tabela));
        Roda(inclui + "('C'),('D')");
        // The sign tells the two origins apart: negative for the rows numbered afterwards,
        // positive for those that got theirs on insertion.
        EXPECT_EQ(
            Linhas("select group_concat(sign(id_pessoa) order by fantasia),count(distinct id_pessoa) from " + tabela),
            "-1,-1,1,1|4");
    }
}

}  // namespace
}  // namespace torvic
