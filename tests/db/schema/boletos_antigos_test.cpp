/*
 * Rebuilds the slips of old titles as rows of fatotitulo and compares them as text. The first test
 * calls LembraBoletos directly on a mixed set of titles. The others go through DeclaraTabela and
 * start from states an upgrade can meet: slips without documents, titles without identities, and
 * notes left from another title.
 */
#include "db/schema/boletos_antigos.h"

#include "apoio.h"

namespace torvic {
namespace {

class BoletosAntigos : public TTesteComEsquema {};

TEST_F(BoletosAntigos, ANumberThatOneTitleAloneBearsInItsAccountIsRememberedAsItsSlip) {
    Roda("insert into conta (clienteconta,nossonumero) values ('BANCO','0200'),('OUTRA','150'),('CAIXA',null)");
    const QString colunas =
        "(id_titulo,tipo,clienteconta,numerodocumento,valorprevisto,formapagamento,tipolancamento,documentoauxiliar,"
        "vinculo) values ";
    // Numbers come out without leading zeros, so 000101 gives 101. Title 3 loses its 102 because
    // hstcobra row 14 bears it in BANCO too, while title 4 keeps it in OUTRA. Title 5 has 201,
    // above the account's 0200, and title 6 belongs to an account without a number. A VISA row
    // does not compete for a number: 15 keeps 108 despite 16.
    Roda("insert into recpag " + colunas +
         "(1,'2','BANCO','000101',10,'BOLETO','NORMAL',null,null),"
         "(2,'4','BANCO','101',20,'CHEQUE','NORMAL',null,null),"
         "(3,'2','BANCO','102',30,'BOLETO','NORMAL',null,null),"
         "(4,'2','OUTRA','102',40,'BOLETO','NORMAL',null,null),"
         "(5,'2','BANCO','201',50,'BOLETO','NORMAL',null,null),"
         "(6,'2','CAIXA','7',60,'BOLETO','NORMAL',null,null),"
         "(7,'4','BANCO','103',70,'BOLETO','DISTRIBUIDO','DT-1{M}',null),"
         "(8,'4','BANCO','104',80,'BOLETO','DISTRIBUIDO','RTA-1',null),"
         "(9,'3','BANCO','105',90,'BOLETO','NORMAL',null,null),"
         "(10,'3','BANCO','103',1.5,'DINHEIRO','NORMAL',null,'B'),"
         "(11,'2','BANCO','CH 106',1,'BOLETO','NORMAL',null,null),"
         "(16,'2','BANCO','108',16,'VISA','NORMAL',null,null),"
         "(17,'2','BANCO','109',17,null,'NORMAL',null,null);\n"
         "insert into hstconta " +
         colunas +
         "(12,'4','BANCO','107',12,'BOLETO','NORMAL',null,null),"
         "(13,'4','BANCO','107',2,'DINHEIRO','NORMAL',null,'B');\n"
         "insert into hstcobra (id_titulo,clienteconta,numerodocumento,valorprevisto) values (14,'BANCO','102',14),"
         "(15,'BANCO','108',15)");
    LembraBoletos();
    // Fact L comes from a row whose vinculo is B, which may share the number of an E, as 10 does
    // with 7.
    EXPECT_EQ(Linhas("select id_titulo,fato,clienteconta,numero,valor from fatotitulo join conta on "
                     "conta.recno=id_conta order by id_titulo"),
              "1|E|BANCO|101|10 4|E|OUTRA|102|40 7|E|BANCO|103|70 10|L|BANCO|103|1,5 12|E|BANCO|107|12 "
              "13|L|BANCO|107|2 15|E|BANCO|108|15 17|E|BANCO|109|17");
}

TEST_F(BoletosAntigos, AnUpgradeThatWasCutOffStillGivesEachOpenSlipItsDocument) {
    // Title 2 keeps NF2 though it now says CORRIGIDO, title 3 with tipo 4 stays without a
    // document, and the P fact of title 1 is not filled.
    Roda(
        "insert into recpag (id_titulo,tipo,documento) values (1,'2','NF1'),(2,'2','CORRIGIDO'),(3,'4','NF3');\n"
        "insert into fatotitulo (id_titulo,fato,numero,documento) values (1,'E','101',null),(2,'E','102','NF2'),"
        "(3,'E','103',null),(1,'P','101',null)");
    ASSERT_TRUE(DeclaraTabela("fatotitulo"));
    EXPECT_EQ(Linhas("select numero,fato,documento from fatotitulo order by recno"),
              "101|E|NF1 102|E|NF2 103|E|- 101|P|-");
}

TEST_F(BoletosAntigos, NoneIsRememberedUntilItsTitleHasAnIdentity) {
    Roda(
        "insert into conta (clienteconta,nossonumero) values ('BANCO',101);\n"
        "insert into recpag (tipo,clienteconta,numerodocumento,formapagamento,documento) values "
        "('2','BANCO','101','BOLETO','NF1')");
    LembraBoletos();  // after the step that gives them had failed
    EXPECT_EQ(Linhas("select numero from fatotitulo"), "");
    ASSERT_TRUE(DeclaraTabela("fatotitulo"));
    // The join finds the slip because the declaration also gave the title its id_titulo.
    EXPECT_EQ(Linhas("select numero,fato,f.documento from fatotitulo f join recpag using (id_titulo)"), "101|E|NF1");
}

TEST_F(BoletosAntigos, TitlesRestoredFromAnOlderInstallationHaveTheirSlipsInPlaceOfWhatWasNotedAboutOthers) {
    // The old note holds number 101 in the very account that the restored title uses.
    Roda(
        "insert into conta (clienteconta,nossonumero) values ('BANCO',101);\n"
        "insert into fatotitulo (id_titulo,fato,id_conta,numero,documento) select 9,'E',recno,'101','TESTE' from conta "
        "where clienteconta='BANCO';\n"
        "alter table recpag drop column id_titulo;\n"
        "insert into recpag (tipo,clienteconta,numerodocumento,formapagamento,documento) values "
        "('2','BANCO','101','BOLETO','NF1')");
    // recpag goes first, because the slips need the id_titulo column that this adds back.
    ASSERT_TRUE(DeclaraTabela("recpag"));
    ASSERT_TRUE(DeclaraTabela("fatotitulo"));
    EXPECT_EQ(Linhas("select numero,fato,f.documento from fatotitulo f join recpag using (id_titulo)"), "101|E|NF1");
    // The join above would not show a leftover note of title 9, so the rows are counted too.
    EXPECT_EQ(Linhas("select count(*) from fatotitulo"), "1");
}

}  // namespace
}  // namespace torvic
