/*
 * Puts titles in the databases of a head office and its branches, changes, pays, splits, archives
 * or deletes them there at set hours, passes packages between the two, and compares the resulting
 * rows and notices. Entra picks the installation that the next statements work on, FixaRelogio the
 * moment that they are stamped with. Sobe and Desce make a whole trip, up to the head office or
 * down to the branch, and leave the test at the receiving end. Separate sending and receiving
 * calls let something happen in between. An answer is queued in robo before the call that brings
 * up its message.
 */
#include "common/sessao/filial.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "db/acesso/comandos.h"
#include "db/acesso/traslado.h"
#include "db/schema/declaracao.h"
#include "maintenance/troca/troca.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

TEST_F(Troca, TitlesWithoutACommonIdentityArePairedByTheirTextsAndNoneComesTwice) {
    const TSql colunas =
        "(id_recpag,empresa,documento,cliente,datadocumento,datavencimento,datapagamento,valorprevisto)";
    Sql(
        {"insert into recpag ? values (3,'NORTE','A;1','x','2024-03-02',null,null,1),"
         "(2,'NORTE','B','X','2024-03-02',null,'2024-03-09',2),(1,'SUL','A;1','X','2024-03-02',null,null,3),"
         "(4,'NORTE','P','X','2024-03-02','2024-05-01','2024-03-09',4)",
         colunas});
    Sql(
        {"insert into hstconta ? values (9,'NORTE','H','X','2024-03-02',null,'2024-03-03',9),"
         "(8,'SUL','G','X','2024-03-02',null,'2024-03-03',8)",
         colunas});
    Entra("NORTE");
    // P is three instalments under one key, the second of them paid at the head office; G is two that are just alike.
    Sql(
        {"insert into recpag ? values (1,'NORTE','A;1','X','2024-03-02',null,null,101),"
         "(2,'NORTE','B','X','2024-03-02',null,null,102),(3,'NORTE','C','X',null,null,'2024-03-04',103),"
         "(4,'NORTE','P','X','2024-03-02','2024-04-01',null,104),(5,'NORTE','P','X','2024-03-02','2024-05-01',null,105)"
         ","
         "(6,'NORTE','P','X','2024-03-02','2024-06-01',null,106),(7,'NORTE','H','X','2024-03-02',null,null,107),"
         "(8,'NORTE','G','X','2024-03-02',null,null,108),(9,'NORTE','G','X','2024-03-02',null,null,108),"
         "(10,'NORTE','FORA','X','2024-02-02',null,null,110),(11,'SUL','S','X','2024-03-02',null,null,111)",
         colunas});
    // The A;1 of the branch now has a stamp while that of the head office has none, and its 101 is
    // to replace the 1 there. The client is x at one end and X at the other, which must not part
    // the two.
    Sql("update recpag set datahoraatualizado='2024-03-02 10:00' where documento='A;1'");
    EnviaDaFilial();

    // The same package is received three times, and the rows expected are the same after each. The
    // last time recpag is in MyISAM, which has no transactions.
    for (const char* motor : {"InnoDB", "InnoDB", "MyISAM"}) {
        Entra("MATRIZ");
        Sql({"alter table recpag engine=?", Identificador(motor)});
        EXPECT_TRUE(RecebeNaMatriz({"NORTE"}));
        // B and the P due in May were paid here and stay at 2 and 4. H is already in the archive
        // of NORTE and does not come in, while the archived G belongs to SUL and holds back
        // neither of the two that are alike. S is of another company. New rows count on from 10,
        // since the archive has got as far as 9.
        EXPECT_THAT(Linhas("select id_recpag,documento,valorprevisto from recpag order by 1"),
                    ElementsAre("1|A;1|3", "2|B|2", "3|A;1|101", "4|P|4", "10|C|103", "11|P|104", "12|P|106",
                                "13|G|108", "14|G|108"));
    }
    // One exchange is enough for a correction to find the title at the other end.
    Sql("update recpag set documento='C9',datahoraatualizado=now() where documento='C'");
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(Linhas("select documento from recpag where documento like 'C%'"), ElementsAre("C9"));
    Entra("MATRIZ");
    EXPECT_THAT(Recebidos(), IsEmpty());
}

TEST_F(Troca, ATitleReplacedByAnAgreementComesBackOnlyIfItWasPaid) {
    // Title n falls due n days after 10 March and is worth n, so the value alone identifies it in
    // the checks. The head office gets three in recpag, the branch the first two in hstcobra.
    const auto lanca = [](const char* tabela, int quantos) {
        Sql(
            {"insert into ? (empresa,documento,cliente,datadocumento,datavencimento,valorprevisto) "
             "select 'NORTE','P','X','2024-03-02','2024-03-10'+interval seq day,seq from seq_1_to_3 where seq<=?",
             Identificador(tabela), quantos});
    };
    lanca("recpag", 3);
    Sql("update recpag set datapagamento='2024-03-12' where valorprevisto=2");
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("NORTE");
    ASSERT_TRUE(TemNaRede("hstcobra"));
    lanca("hstcobra", 2);
    // Title 1 is unpaid and stays replaced, title 2 was paid at the head office and comes back,
    // and title 3 was not among those replaced. The answer is queued once for two receipts, so the
    // second is to pass without the notice.
    robo.Ok("Aqui estava renegociado: veja também o que foi lançado no lugar dele");
    for (int vez = 0; vez < 2; ++vez) {
        RecebeNoNorte();
        EXPECT_THAT(Linhas("select valorprevisto from recpag order by 1"), ElementsAre("2", "3"));
    }
}

/// Whoever archives, and then restores the titles of an older backup alone, has some of them twice.
TEST_F(Troca, ATitleThatIsHereTwiceKeepsNoOtherFromTravelling) {
    const auto lanca = [](const char* tabela, int titulo, const char* pagamento) {
        Sql(
            {"insert into ? (id_titulo,empresa,tipo,documento,datadocumento,datapagamento,datahoraatualizado) values "
             "(?,'NORTE',if(?='','2','4'),?,'2024-03-02',nullif(?,''),'2024-03-10')",
             Identificador(QString(tabela)), titulo, QString(pagamento), titulo, QString(pagamento)});
    };
    const auto titulos = [] {
        // The union joins equal rows of the two tables but shows an open and a paid version of one
        // title as two. At the branch title 1 begins as both, and after the trip back just the
        // paid one may be left.
        return Linhas("select documento,datapagamento from recpag union select documento,datapagamento from hstconta");
    };
    Entra("NORTE");
    lanca("recpag", 1, "");
    lanca("hstconta", 1, "2024-03-09");
    lanca("recpag", 2, "");
    Sobe();
    EXPECT_THAT(titulos(), UnorderedElementsAre("1|09/03/2024", "2|"));
    Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(titulos(), UnorderedElementsAre("1|09/03/2024", "2|"));
}

TEST_F(Troca, GroupsOfTwoInstallationsNeverShareAReference) {
    // Both ends get the same five references on purpose. Titles 1 and 2 share one, and 3 has that
    // of 4 with a suffix, so what belongs together can be followed when they are renumbered.
    const auto lanca = [](const QString& empresa) {
        Sql(
            {"insert into recpag (id_recpag,empresa,documento,datadocumento,datavencimento,documentoauxiliar) "
             "select seq,?,seq,'2024-03-02','2024-03-02',"
             "elt(seq,'DOC-00001/a0','DOC-00001/a0','DT-00000001/a0{$}','DT-00000001/a0','OS-1') from seq_1_to_5",
             empresa});
    };
    const auto referencias = [](const QString& empresa) {
        return Linhas({"select documentoauxiliar from recpag where empresa=? order by documento", empresa});
    };
    lanca("MATRIZ");
    const QStringList originais = referencias("MATRIZ");
    Entra("NORTE");
    lanca("NORTE");
    EnviaDaFilial();

    RecebeNaMatriz({"NORTE"});
    const QStringList novas = referencias("NORTE");
    ASSERT_EQ(novas.size(), 5);
    // The new references keep the old grouping: 1 and 2 are still equal, and 3 is still that of 4
    // plus the suffix. OS-1 is left as it was, though the head office has one too.
    EXPECT_THAT(novas, ElementsAre(Tem("DOC-"), novas[0], novas[3] + "{$}", Tem("DT-"), "OS-1"));
    EXPECT_FALSE(originais.contains(novas[0]) || originais.contains(novas[3]));
    // Receiving the package again must find the references given before, not hand out further
    // ones.
    RecebeNaMatriz({"NORTE"});
    EXPECT_EQ(referencias("NORTE"), novas);
    EXPECT_EQ(referencias("MATRIZ"), originais);

    Desce({"Movimento Financeiro"});
    EXPECT_EQ(referencias("NORTE"), originais);
}

/// Both ends know every title here. One end writes it, and the other adds a note.
TEST_F(Troca, BothEndsKeepTheVersionThatWasPaidReopenedOrWrittenLast) {
    // In the first three cases the edit at 12 is later than the note at 11. In the last two the
    // note comes at 13, and the payment or its undoing at 12 must stand all the same: it weighs
    // more than a later note.
    const struct {
        TSql Edicao;
        const char* Esperado;
        /// It was paid when the ends last agreed.
        bool Pago = false;
        /// The note is the later write.
        bool NotaDepois = false;
    } casos[] = {
        {"documento='NF9'", "NF9|ACME|02/03/2024|01/04/2024|100||"},
        {"cliente='ACME SA',datadocumento='2024-03-05'", "NF|ACME SA|05/03/2024|01/04/2024|100||"},
        {"datavencimento='2024-04-30',valorprevisto=90", "NF|ACME|02/03/2024|30/04/2024|90||"},
        {"tipo='4',datapagamento='2024-03-12',valorreal=95", "NF|ACME|02/03/2024|01/04/2024|100|12/03/2024|95", false,
         true},
        {"tipo='2',datapagamento=null,valorreal=null", "NF|ACME|02/03/2024|01/04/2024|100||", true, true},
    };
    const auto grava = [](int titulo, int hora, const TSql& edicao) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set ?,? where id_titulo=?", edicao, MomentoDaAlteracao, titulo});
    };
    const auto titulos = [](const char* tabela) {
        return Linhas(
            {"select documento,cliente,datadocumento,datavencimento,valorprevisto,datapagamento,valorreal "
             "from ? order by id_titulo",
             Identificador(tabela)});
    };
    // Two round trips, because the second must change nothing more. At the head office the archive
    // is looked at as well, while the branch is to have the expected titles in recpag.
    const auto trocam = [&](const QStringList& esperados) {
        for (int vez = 0; vez < 2; ++vez) {
            Sobe();
            EXPECT_EQ(titulos("recpag") + titulos("hstconta"), esperados);
            Desce({"Movimento Financeiro"});
            EXPECT_EQ(titulos("recpag"), esperados);
        }
    };
    robo.Tolera("Títulos mudados nas duas instalações");
    // The odd titles are written at the branch, the even ones at the head office.
    QStringList antes, depois;
    Entra("NORTE");
    int titulo = 0;
    for (const auto& caso : casos) {
        for (int vez = 0; vez < 2; ++vez) {
            // Arguments inside braces are evaluated from left to right, so the second titulo
            // already has the number that ++titulo made.
            Sql(
                {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,datavencimento,"
                 "valorprevisto) values (?,?,'NORTE','2','NF','ACME','2024-03-02','2024-04-01',100)",
                 ++titulo, titulo});
            if (caso.Pago) grava(titulo, 7, "tipo='4',datapagamento='2024-03-10',valorreal=100");
            antes << (caso.Pago ? "NF|ACME|02/03/2024|01/04/2024|100|10/03/2024|100"
                                : "NF|ACME|02/03/2024|01/04/2024|100||");
            depois << caso.Esperado;
        }
    }
    trocam(antes);
    for (const char* onde : {"NORTE", "MATRIZ"}) {
        Entra(onde);
        titulo = 0;
        for (const auto& caso : casos) {
            for (const char* quem : {"NORTE", "MATRIZ"}) {
                // The views compare the texts; with the plain pointers the result would depend on
                // where the literals lie. Title 1, for one, gets the edit at NORTE and the note at
                // MATRIZ, and title 2 the reverse.
                const bool nota = QLatin1StringView(quem) != QLatin1StringView(onde);
                grava(++titulo, nota ? (caso.NotaDepois ? 13 : 11) : 12, nota ? "historico='nota'" : caso.Edicao);
            }
        }
    }
    FixaRelogio(HojeDoTeste, {14, 0, 0});
    trocam(depois);

    // What is settled for good at one end is no longer open at the other, wherever it lies.
    Entra("MATRIZ");
    Sql({"update recpag set tipo='4',datapagamento='2024-03-14',valorreal=1,?", MomentoDaAlteracao});
    // Title 1 stays in recpag and the other nine go to the archive. The concatenation below thus
    // still runs from 1 to 10, the order in which the branch must show them from its recpag.
    MoveRegistros({.Origem = "recpag", .Destino = "hstconta", .Condicao = "id_titulo<>1"});
    depois = titulos("recpag") + titulos("hstconta");
    trocam(depois);
    Entra("NORTE");
    {
        TTransacaoDeTitulos transacao;
        // Deleting at the branch has to empty both recpag and the archive of the head office,
        // though the branch itself held these titles in recpag.
        ExcluiFamilia(transacao, LeSql("select id_titulo from recpag").Inteiros());
        transacao.Confirma();
    }
    trocam({});
}

/// Or whoever has it on screen at a workstation could do nothing with it, and would be led to the next client's.
TEST_F(Troca, ATitleThatTheOtherEndChangedKeepsItsRow) {
    const auto lanca = [] {
        Sql("insert into recpag (id_titulo,empresa,tipo,documento,cliente,datadocumento,datahoraatualizado) values "
            "(1,'NORTE','2','NF1','ACME','2024-03-02','2024-03-02'),(2,'NORTE','2','NF2','BETA','2024-03-02','2024-03-"
            "02')");
    };
    lanca();
    Entra("NORTE");
    lanca();
    Sql({"update recpag set historico='nota',? where id_titulo=1", MomentoDaAlteracao});
    Sobe();
    // Here recno tells the rows apart. The note must land in row 1, where NF1 was from the start,
    // and not in a further row after that of NF2.
    EXPECT_THAT(Linhas("select recno,documento,historico from recpag order by recno"),
                ElementsAre("1|NF1|nota", "2|NF2|"));
}

/// An older branch knows its titles by `id_recpag` alone.
TEST_F(Troca, ATitleOfAnOlderBranchStaysOneWhateverBothEndsChange) {
    const auto edita = [](int hora, const char* documento, const TSql& edicao) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set ?,? where documento=?", edicao, MomentoDaAlteracao, QString(documento)});
    };
    // The package loses its identities after it is made, so the head office receives it as from a
    // branch that has none to send.
    const auto envia = [&] {
        EnviaDaFilial();
        TiraAsIdentidades("Norte.zip");
    };
    const auto titulos = [] {
        return Linhas("select documento,cliente,historico,datapagamento from recpag order by documento,historico");
    };
    const TSql paga = "tipo='4',datapagamento='2024-03-12',valorreal=100",
               reabre = "tipo='2',datapagamento=null,valorreal=null", nota = "historico='x'";
    Entra("NORTE");
    FixaRelogio(HojeDoTeste, {7, 0, 0});
    Sql("insert into recpag (id_recpag,empresa,tipo,documento,cliente,datadocumento,datavencimento,valorprevisto) "
        "select seq,'NORTE','2',char(64+seq),concat('CLIENTE ',seq),'2024-03-02','2024-04-01',100 from seq_1_to_7");
    for (const char* pago : {"C", "D"}) edita(8, pago, paga);
    envia();
    RecebeNaMatriz({"NORTE"});

    edita(9, "A", "documento='A9',cliente='OUTRO'");
    {
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, LeSql("select id_titulo from recpag where documento in ('B','G')").Inteiros());
        transacao.Confirma();
    }
    Sql("insert into recpag (id_recpag,empresa,tipo,documento,cliente,datadocumento,datavencimento,valorprevisto) "
        "values (70,'NORTE','2','G','CLIENTE 7','2024-03-02','2024-04-01',100)");
    edita(10, "C", reabre);
    edita(9, "D", nota);
    edita(9, "E", "documento='E9'");
    edita(9, "F", "documento='F9'");
    Entra("NORTE");
    edita(11, "A", paga);
    edita(11, "B", nota);
    edita(11, "C", nota);
    edita(11, "G", paga);
    edita(12, "D", reabre);
    // It took the correction for another title.
    Sql("insert into recpag (id_recpag,empresa,tipo,documento,cliente,datadocumento,datavencimento,valorprevisto) "
        "values (8,'NORTE','2','E9','CLIENTE 5','2024-03-02','2024-04-01',100)");
    // Deleted and typed again.
    Sql("update recpag set id_recpag=9,documento='F1' where documento='F'");
    envia();
    FixaRelogio(HojeDoTeste, {13, 0, 0});
    // A: the branch's payment of 11 beats the new texts of 9. B: a later note does not bring a
    // deleted title back. C stays reopened against a later note, and D follows the reopening at
    // 12. E9 is there once, though the branch has it beside E. F1 has lost its old id_recpag and
    // enters next to F9. The payment of G goes to the one that was typed again.
    const QStringList esperados{"A|CLIENTE 1||12/03/2024", "C|CLIENTE 3||",  "D|CLIENTE 4||",          "E9|CLIENTE 5||",
                                "F1|CLIENTE 6||",          "F9|CLIENTE 6||", "G|CLIENTE 7||12/03/2024"};
    robo.Ok("no nome de [OUTRO]");
    RecebeNaMatriz({"NORTE"}, "[F1] de [CLIENTE 6] entrou como novo");
    EXPECT_EQ(titulos(), esperados);
    // A second receipt leaves the titles as they are, though it brings up another notice than the
    // first.
    RecebeNaMatriz({"NORTE"}, "está em dobro na outra instalação");
    EXPECT_EQ(titulos(), esperados);
}

/// It had come from here, and the branch added a note since.
TEST_F(Troca, APaymentUndoneHereDoesNotComeBackFromAnOlderBranch) {
    const auto grava = [](int hora, const TSql& edicao) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set ?,?", edicao, MomentoDaAlteracao});
    };
    const auto recebe = [&] {
        Entra("NORTE");
        EnviaDaFilial();
        TiraAsIdentidades("Norte.zip");
        RecebeNaMatriz({"NORTE"});
    };
    const TSql paga = "tipo='4',datapagamento='2024-03-12',valorreal=100";
    Entra("NORTE");
    Sql("insert into recpag (id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto) values "
        "(1,'NORTE','2','A','ACME','2024-03-02',100)");
    recebe();
    grava(8, paga);
    EnviaDaMatriz({"Movimento Financeiro"});
    grava(9, "tipo='2',datapagamento=null,valorreal=null");
    Entra("NORTE");
    // The branch gets the head office's payment by hand, with the same hour and values, as if it
    // had received the package. Its note of 10 makes the title later than the undoing of 9, and
    // still it must stay open at the head office.
    grava(8, paga);
    grava(10, "historico='nota'");
    recebe();
    EXPECT_THAT(Linhas("select tipo,datapagamento from recpag"), ElementsAre("2|"));
}

/// The head office takes the branch's packages each evening, and sends its own now and then.
TEST_F(Troca, WhatOneEndCorrectsAgainTakesNothingBackOfTheOther) {
    const auto valor = [](int hora, int quanto, const char* quais) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set valorprevisto=?,? where find_in_set(id_titulo,?)", quanto, MomentoDaAlteracao,
             QString(quais)});
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,cliente,datadocumento,valorprevisto) select "
        "seq,'NORTE','1',seq,'LUZ','2024-03-02',100 from seq_1_to_2");
    Sobe();
    Desce({"Movimento Financeiro"});
    // Desce left the test at the branch, so the 150 is the branch's and goes up. At 18 the head
    // office makes title 2 170, and at 19 the branch makes both 160. Title 1 merely follows the
    // branch's own correction, whereas on title 2 the head office loses one of its own, which the
    // notice tells.
    valor(17, 150, "1,2");
    Sobe();
    valor(18, 170, "2");
    Entra("NORTE");
    valor(19, 160, "1,2");
    EnviaDaFilial();
    robo.Ok("ficou como na outra: em aberto, com 160,00. Aqui estava em aberto, com 170,00");
    RecebeNaMatriz({"NORTE"});
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("NORTE");
    // The package on its way says 160, which was the branch's own value before this 180. No answer
    // is queued for the receipt, since nothing that the head office typed gives way.
    valor(20, 180, "1,2");
    RecebeNoNorte();
}

TEST_F(Troca, ATitleThatOneEndGaveUpOrTookUpAgainWhileTheOtherOneChangedItIsNamed) {
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,cliente,datadocumento,datavencimento,datacompetencia) "
        "select seq,'NORTE',if(seq=4,'7','1'),seq,'LUZ','2024-03-02','2024-03-20','2024-03-20' from seq_1_to_5");
    Sobe();
    Desce({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste, {16, 0, 0});
    Entra("MATRIZ");
    // Titles 1, 3 and 5 become 7, which the notices call Não Pagar, 2 becomes 8, Perdido, and 4
    // goes from 7 back to 1, open. The branch writes all five an hour later, so its version is the
    // one that stays.
    Sql({"update recpag set tipo=case documento when 2 then '8' when 4 then '1' else '7' end,?", MomentoDaAlteracao});
    FixaRelogio(HojeDoTeste, {17, 0, 0});
    Entra("NORTE");
    Sql(
        {"update recpag set datavencimento='2024-03-25',datapagamento=if(documento=3,curdate(),null),"
         "tipo=if(documento=5,'7',tipo),?",
         MomentoDaAlteracao});
    EnviaDaFilial();
    // Title 3 counts as paid by its date, though its tipo stays 1. Title 5 is marked 7 at both
    // ends and is still named; the rest of its text is left unchecked.
    robo.Ok(
        "[1] de [LUZ] ficou como na outra: em aberto, com 0,00 para 25/03/2024. Aqui estava marcado como Não Pagar, "
        "com 0,00 para 20/03/2024.\n\n"
        "[2] de [LUZ] ficou como na outra: em aberto, com 0,00 para 25/03/2024. Aqui estava marcado como Perdido, com "
        "0,00 para 20/03/2024.\n\n"
        "[3] de [LUZ] ficou como na outra: pago em 15/03/2024 com 0,00. Aqui estava marcado como Não Pagar, com 0,00 "
        "para 20/03/2024.\n\n"
        "[4] de [LUZ] ficou como na outra: marcado como Não Pagar, com 0,00 para 25/03/2024. Aqui estava em aberto, "
        "com 0,00 para 20/03/2024.\n\n"
        "[5] de [LUZ]");
    RecebeNaMatriz({"NORTE"});
}

/// It began with a copy of the head office's folder, and cleared out what was not its own. One of its titles has passed
/// to the head office since, and one of that one's to the branch. It still works for that company, too.
TEST_F(Troca, ANewBranchDeletesNoTitlesOfOthers) {
    // Titles 4 and 7 have changed hands: at the head office 4 is of MATRIZ and 7 of SUL, at the
    // branch the other way round.
    const auto lanca = [](const char* empresaDoQuarto, const char* empresaDoSetimo) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,datapagamento) "
             "values "
             "(1,1,'MATRIZ','2','A','ACME','2024-03-02',null),(2,2,'NORTE','4','B','ACME','2024-03-02','2024-03-05'),"
             "(3,3,'SUL','2','C','ACME','2024-03-02',null),(4,4,?,'2','D','ACME','2024-03-02',null),"
             "(7,7,?,'2','G','ACME','2024-03-02',null)",
             QString(empresaDoQuarto), QString(empresaDoSetimo)});
    };
    lanca("MATRIZ", "SUL");
    Entra("SUL");
    lanca("SUL", "MATRIZ");
    {
        TTransacaoDeTitulos transacao;
        // What a deletion does depends on the company that the title had at the branch. C and D
        // were of SUL there and go; A, B and G were not, and stay at the head office, which names
        // them.
        ExcluiFamilia(transacao, {1, 2, 3, 4, 7});
        transacao.Confirma();
    }
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,datahoraatualizado) "
        "values (5,5,'SUL','2','E','ACME','2024-03-02',now()),(6,6,'MATRIZ','2','F','ACME','2024-03-02',now()),"
        "(8,8,'MATRIZ','2','','BETA','2024-03-02',now())");
    EnviaDaFilial();
    robo.Ok("excluiu títulos de outras empresas: A, B, G").Ok("não entraram aqui: F, BETA.");
    RecebeNaMatriz({"SUL"});
    EXPECT_THAT(Linhas("select documento from recpag order by 1"), ElementsAre("A", "B", "E", "G"));
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("SUL");
    robo.Ok("[B] de [ACME] ficou como na outra").Ok(SucessoNaFilial);
    FilialReceberMatriz(Marco("SUL"));
    // G is of SUL at the head office, so the package gives it back to the branch that had deleted
    // it.
    EXPECT_THAT(Linhas("select documento from recpag where empresa='SUL' order by 1"), ElementsAre("E", "G"));
}

/// It has clients of its own already, but works for the head office until somebody chooses its company.
TEST_F(Troca, TheFirstTitlesOfABranchAreNamedThoughAllAreOfAnotherCompany) {
    Entra("SUL");
    Sql("insert into cliente (fantasia,empresa) values ('ACME','SUL')");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,cliente,datadocumento,datahoraatualizado) values "
        "(1,'MATRIZ','2','FORA','ACME','2024-03-02',now())");
    EnviaDaFilial();
    robo.Ok("não entraram aqui: FORA");
    RecebeNaMatriz({"SUL"});
}

/// Each installation numbers its activities from 1. Cancelling one of here must not delete what another one has earned.
TEST_F(Troca, ATitleBillsNoActivityOfTheInstallationThatItCameTo) {
    const QString numero = "AT-00000001/a0";
    const auto cobram = [&] {
        return Linhas({"select id_titulo from recpag where ? order by 1", DoDocumento(numero)});
    };
    const auto lanca = [&](int titulo) {
        // Title 1 at the head office and title 2 at the branch quote the same number but mean two
        // different activities. After an exchange both titles are at both ends, and the id shows
        // which one bills there.
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
             "(?,'NORTE','2',?,?,'2024-03-02')",
             titulo, titulo, numero + "-1"});
    };
    lanca(1);
    Entra("NORTE");
    lanca(2);
    for (int vez = 0; vez < 2; ++vez) {
        Sobe();
        EXPECT_THAT(cobram(), ElementsAre("1"));
        Desce({"Movimento Financeiro"});
        EXPECT_THAT(cobram(), ElementsAre("2"));
        Sql({"update recpag set historico='x',?", MomentoDaAlteracao});
    }

    Entra("MATRIZ");
    Sql("insert into empresa (descricao) values ('NORTE'),('SUL')");
    // SUL receives a title that quotes an activity of NORTE. It must be there as a title, and yet
    // bill nothing under that number.
    Sql({"update recpag set empresa='SUL',? where id_titulo=2", MomentoDaAlteracao});
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("SUL");
    robo.Ok(SucessoNaFilial);
    FilialReceberMatriz(Marco("SUL"));
    EXPECT_THAT(Linhas("select id_titulo from recpag"), ElementsAre("2"));
    EXPECT_THAT(cobram(), IsEmpty()) << "it bills one of the branch that had it before";
}

/// Or the service could be invoiced again there.
TEST_F(Troca, ATitleKeepsItsServiceOrderWhenTheOtherEndUndoesItsSplit) {
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,tipolancamento,documento,datadocumento,valorprevisto,"
        "datapagamento,valorreal,documentoauxiliar) values "
        "(1,1,'NORTE','4','DISTRIBUIDO','A','2024-03-02',100,'2024-03-12',100,'DT-1{M}'),"
        "(2,2,'NORTE','2','DISTRIBUIDOR','A/1','2024-03-12',100,null,null,'DT-1')");
    // The fact is written at the head office alone, with the order that title 1 is to get back in
    // place of DT-1{M}. The split is undone at the branch, and the title must come up again with
    // OS-00000007 as its reference.
    Sql("insert into fatotitulo (id_titulo,fato,numero) values (1,'D','OS-00000007')");
    Desce({"Movimento Financeiro"});
    {
        TTransacaoDeTitulos transacao;
        AnotaExclusao(transacao, std::vector<qint64>{2});
        Sql("delete from recpag where id_titulo=2");
        DevolveOrigens(transacao, {1});
        transacao.Confirma();
    }
    Sobe();
    EXPECT_THAT(Linhas("select tipo,documentoauxiliar from recpag"), ElementsAre("2|OS-00000007"));
}

/// Or the branch could bill its activity a second time, after a restored backup without the titles.
TEST_F(Troca, WhatABranchLostBillsItsOwnActivityWhenItComesBack) {
    const auto cobram = [](const QString& numero) {
        return Linhas({"select id_titulo from recpag where ? order by 1", DoDocumento(numero)});
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
        "(1,'NORTE','2','ANA','AT-00000001/a0-F01','2024-03-02'),(2,'NORTE','2','ANA','NF 12','2024-03-02'),"
        "(3,'NORTE','2','ANA','AT-00000003/a0-F01','2024-03-02')");
    Sql("insert into fatotitulo (id_titulo,fato,id_conta,numero) values "
        "(1,'B',0,'AT-00000001/a0'),(2,'B',0,'AT-00000002/a0'),(3,'B',0,'AT-00000003/a0')");
    Sobe();
    EXPECT_THAT(cobram("AT-0000000"), IsEmpty());
    // With NF 11 as its document, title 1 no longer quotes its activity, so the link has to come
    // back from something other than that text.
    Sql({"update recpag set documento='NF 11',? where id_titulo=1", MomentoDaAlteracao});
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("NORTE");
    // Each activity is as in the backup, but for one that got its number after that.
    GaranteTabela("atendcli");
    // The titles are dated 2 March. Activities 1 and 2 began by that day, but number 3 began on
    // the 4th: it is another activity under a number given out again, and title 3 must not bill
    // it.
    Sql("insert into atendcli (numero,inicio) values ('AT-00000001/a0','2024-03-02 09:00:00'),"
        "('AT-00000002/a0','2024-03-01 09:00:00'),('AT-00000003/a0','2024-03-04 09:00:00')");
    // The second round drops the column fatos from the package and expects the same result without
    // it. Titles and facts are emptied in both rounds, so the links must be made anew on receipt.
    for (const bool antiga : {false, true}) {
        if (antiga) {
            ReescreveZip(ftp.Caminho("Matriz.zip"), [](TArquivos& arquivos) {
                NaTabela(arquivos, "ftprecpag", [](TBancoProvisorio& provisorio, const TSql& tabela) {
                    provisorio.Executa({"alter table ? drop fatos", tabela});
                });
            });
        }
        Sql("delete from recpag");
        Sql("delete from fatotitulo");
        RecebeNoNorte();
        EXPECT_THAT(cobram("AT-00000001/a0"), ElementsAre("1"));
        EXPECT_THAT(cobram("AT-00000002/a0"), ElementsAre("2"));
        EXPECT_THAT(cobram("AT-00000003/a0"), IsEmpty());
    }
}

/// The backup may have been restored to have them back.
TEST_F(Troca, WhatWasDeletedAfterARestoredBackupIsNamedWhenItGoesAgain) {
    Entra("NORTE");
    const TSql titulo =
        "insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
        "(1,'NORTE','2','ANA','NF 1','2024-03-02')";
    Sql(titulo);
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
        "(2,'NORTE','2','EVA','NF 2','2024-03-02')");
    Sobe();
    Entra("NORTE");
    // Marks the state of the backup: rows of renome above this recno were added later, and are
    // taken away when the restore is played.
    const QString backup = Valor("select max(recno) from renome");
    Sql("delete from recpag where id_titulo=1");
    Sql("insert into fatotitulo (id_titulo,fato,data,numero,documento) values (1,'X',curdate(),'A','NORTE')");
    FixaRelogio({2024, 3, 15}, {18, 0, 0});
    Sobe();
    EnviaDaMatriz({"Movimento Financeiro"});
    // In the first round the branch has lost the later rows of renome along with its facts, as
    // after a restored backup, and is told what goes. In the second it still has those rows, and
    // the title goes without a notice. NF 1 is gone after both.
    for (const bool restaurou : {true, false}) {
        Entra("NORTE");
        Sql("delete from fatotitulo");
        Sql(titulo);
        if (restaurou) {
            Sql({"delete from renome where recno>?", backup});
            robo.Ok("excluídos depois do backup restaurado: NF 1 de ANA. Se");
        }
        RecebeNoNorte();
        EXPECT_THAT(Linhas("select documento from recpag"), ElementsAre("NF 2"));
        Sobe();
        EnviaDaMatriz({"Movimento Financeiro"});
    }
}

/// Whoever deleted them by mistake had them back for a day, and then both ends lost them.
TEST_F(Troca, TitlesThatARestoreOfTheTitlesAloneBroughtBackAreNotDeletedAtTheOtherEnd) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values "
            "(1,'NORTE','2','ABERTO','2024-01-02')");
        Sql("insert into hstconta (id_titulo,empresa,tipo,documento,datadocumento) values "
            "(2,'NORTE','4','ARQUIVADO','2024-01-02')");
    }
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values (3,'NORTE','2','NOVO',curdate())");
    // The loop ended at NORTE, so this is written at the branch. Facts X note a deletion, but
    // titles 1 and 2 are still there, as after a restore of the titles alone. The head office must
    // then keep them, the open one and the archived one.
    Sql("insert into fatotitulo (id_titulo,fato,data,numero,documento) values (1,'X',curdate(),'A','NORTE'),"
        "(2,'X',curdate(),'A','NORTE')");
    Sobe();
    EXPECT_THAT(Linhas("select documento from recpag union all select documento from hstconta"),
                UnorderedElementsAre("ABERTO", "NOVO", "ARQUIVADO"));
}

/// The evening's exchange had taken the deletion to the head office, which sent it back after the restore.
TEST_F(Troca, TitlesThatARestoreOfTheTitlesAloneBroughtBackReturnToTheOtherEndToo) {
    // Posts the titles at first and puts them back later, with the same ids and values and no
    // stamp that would mark them as newer.
    const auto lanca = [] {
        Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,datapagamento,valorreal,situacao) "
            "values (1,'NORTE','2','ABERTO','2024-03-02',null,null,null),"
            "(2,'NORTE','4','PAGO','2024-03-02','2024-03-03',9,'P2024-03-03 10:00:00')");
    };
    const auto exclui = [](const std::vector<qint64>& titulos) {
        TTransacaoDeTitulos transacao;
        AnotaExclusao(transacao, titulos);
        GravaSql({"delete from recpag where id_titulo in (?)", titulos});
        transacao.Confirma();
    };
    Entra("NORTE");
    lanca();
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,datadocumento) values "
        "(3,'NORTE','2','FICOU','2024-03-02')");
    Sobe();
    Entra("NORTE");
    FixaRelogio({2024, 3, 11}, {10, 0, 0});
    exclui({1, 2});
    FixaRelogio({2024, 3, 11}, {18, 0, 0});
    Sobe();
    EXPECT_THAT(Linhas("select documento from recpag"), ElementsAre("FICOU"));
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("NORTE");
    FixaRelogio({2024, 3, 12}, {9, 0, 0});
    lanca();
    // The package says that 1 and 2 are deleted, but that was the branch's own deletion of the
    // 11th on its way back. The titles were put back on the 12th, so they must stay.
    RecebeNoNorte();
    EXPECT_THAT(Linhas("select documento from recpag"), UnorderedElementsAre("ABERTO", "PAGO", "FICOU"));
    robo.Ok("[ABERTO] de [] ficou como na outra");
    Sobe();
    EXPECT_THAT(Linhas("select documento from recpag"), UnorderedElementsAre("ABERTO", "PAGO", "FICOU"));
    // One that is deleted on purpose later goes.
    FixaRelogio({2024, 3, 14}, {9, 0, 0});
    // Sobe left the test at the head office, so this time the deletion is made there. It is later
    // than the restore and must take ABERTO from the branch.
    exclui({1});
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(Linhas("select documento from recpag"), UnorderedElementsAre("PAGO", "FICOU"));
}

/// At either end. Its clients would owe again what had been deleted there, and get a second slip.
TEST_F(Troca, ARestoreOfTheTitlesAloneTakesNothingBackThatTheOtherEndDid) {
    robo.Tolera(SucessoNaMatriz);
    robo.Tolera(SucessoNaFilial);
    // A whole evening in a fixed order: the head office sends after it has received, so its
    // package can already tell what the branch brought.
    const auto troca = [&](int dia) {
        FixaRelogio({2024, 3, dia}, {18, 0, 0});
        Entra("NORTE");
        EnviaDaFilial();
        Entra("MATRIZ");
        MatrizReceberFilial(Marco("MATRIZ"), {"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        Entra("NORTE");
        FilialReceberMatriz(Marco("NORTE"));
    };
    const QTemporaryDir pasta;
    // The end that restores and the end that works on change places in the second round. The ids
    // start at the day, 5 to 7 and then 10 to 12, so the rounds do not meet in the same titles.
    for (const auto& [dia, restaura, outra] : {std::tuple(5, "MATRIZ", "NORTE"), {10, "NORTE", "MATRIZ"}}) {
        SCOPED_TRACE(restaura);
        Entra("NORTE");
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,datadocumento,numerodocumento) values "
             "(?,'NORTE','2','EXCLUIDO','2024-03-02',''),(?,'NORTE','2','EMITIDO','2024-03-02',''),"
             "(?,'NORTE','2','REEMITIDO','2024-03-02','98')",
             dia, dia + 1, dia + 2});
        troca(dia);
        Entra(restaura);
        EXPECT_THAT(FazBackup({.Tabelas = {"recpag"}, .Destino = pasta.path()}), IsEmpty());
        Entra(outra);
        FixaRelogio({2024, 3, dia + 1}, {10, 0, 0});
        for (const auto& [documento, numero] : {std::pair("EMITIDO", "105"), {"REEMITIDO", "106"}})
            Sql({"update recpag set numerodocumento=?,? where documento=?", numero, MomentoDoBoleto(), documento});
        TTransacaoDeTitulos transacao;
        AnotaExclusao(transacao, std::vector<qint64>{dia});
        GravaSql({"delete from recpag where id_titulo=?", dia});
        transacao.Confirma();
        troca(dia + 1);
        Entra(restaura);
        // This brings EXCLUIDO back, EMITIDO without a number and REEMITIDO with 98. The next
        // evening must give the restored end 105 and 106 and delete EXCLUIDO again, without
        // undoing that work at the other.
        EXPECT_THAT(RestauraTabelas({{"recpag", {pasta.filePath("recpag.zip")}}}, [](auto&&...) {}), IsEmpty());
        robo.Ok("tinham sido excluídos depois do backup restaurado: EXCLUIDO.");
        troca(dia + 2);
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            EXPECT_THAT(Linhas({"select documento,numerodocumento from recpag where id_titulo>=?", dia}),
                        UnorderedElementsAre("EMITIDO|105", "REEMITIDO|106"));
        }
    }
}

/// Both ends had the titles in the copy of the folder with which the branch began. It was opened there days later.
TEST_F(Troca, WhatGivesWayInABranchsFirstExchangeIsNamedToo) {
    const auto em = [this](const char* onde, int dia, int hora, const TSql& comando) {
        Entra(onde);
        FixaRelogio(HojeDoTeste + dia, {hora, 0, 0});
        Sql(comando);
    };
    const TSql colunas =
        "insert into recpag (id_titulo,empresa,tipo,documento,cliente,datadocumento,datavencimento,valorprevisto,"
        "datahoraatualizado) ";
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        em(onde, -3, 8,
           {"?select seq,if(seq=9,'MATRIZ','NORTE'),'2',seq,'LUZ','2024-03-02','2024-03-20',100,'2024-03-02 10:00:00' "
            "from seq_1_to_9",
            colunas});
    }
    em("MATRIZ", -2, 10, {"update recpag set valorprevisto=150,? where documento=2", MomentoDaAlteracao});
    em("NORTE", -2, 11, {"?values (10,'MATRIZ','2','FORA','LUZ',curdate(),curdate(),100,now())", colunas});
    FixaRelogio(HojeDoTeste, {8, 0, 0});
    Configuracoes.MatrizFtp = "MATRIZ";
    // The opening is noted at 8 today, so the changes of two days before precede it and those of
    // 10 and 11 follow.
    AnotaAbertura("NORTE");
    const auto paga = [](int valor) {
        return TSql{"update recpag set tipo='4',datapagamento=curdate(),valorreal=?,? where documento=1", valor,
                    MomentoDaAlteracao};
    };
    em("MATRIZ", 0, 10, paga(100));
    em("NORTE", 0, 11, paga(30));
    em("NORTE", 0, 11, {"update recpag set datavencimento='2024-03-25',? where documento=2", MomentoDaAlteracao});
    FixaRelogio(HojeDoTeste, {18, 0, 0});
    EnviaDaFilial();
    // Title 1 was paid at both ends, and the payment of 11 stands over that of 10. On title 2 the
    // branch wrote a due date today, and its version takes the place of the 150 that the head
    // office had typed two days earlier, so the value is 100 again.
    robo.Ok("lançou títulos para outras empresas, e eles não entraram aqui: FORA")
        .Ok("[1] de [LUZ] ficou como na outra: pago em 15/03/2024 com 30,00. Aqui estava pago em 15/03/2024 com "
            "100,00.\n\n"
            "[2] de [LUZ] ficou como na outra: em aberto, com 100,00 para 25/03/2024. Aqui estava em aberto, com "
            "150,00 "
            "para 20/03/2024.");
    RecebeNaMatriz({"NORTE"});
}

/// The income statement would count them for another company, or by other accounts. The accounts form lets nobody post
/// a document twice unasked.
TEST_F(Troca, ACompanyAndSharesThatGiveWayAreNamedAndADocumentThatEachEndPosted) {
    // NF 10 is posted as title 10 at one end and as 11 at the other, so the ids do not show that
    // it is one document.
    const auto lanca = [](int titulo) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,documento,cliente,datadocumento,datavencimento,valorprevisto,"
             "datahoraatualizado) values (?,'NORTE','2','NF 10','LUZ',curdate(),'2024-03-20',100,now())",
             titulo});
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,cliente,custoprincipal,datadocumento,datavencimento,"
        "valorprevisto) select seq,'NORTE','1',seq,'LUZ','VENDAS','2024-03-02','2024-03-20',100 from seq_1_to_2");
    Sobe();
    Desce({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste, {16, 0, 0});
    Entra("MATRIZ");
    Sql({"update recpag set empresa='MATRIZ',? where documento=1", MomentoDaAlteracao});
    Sql({"update recpag set documentoauxiliar='RT-1',tipolancamento='DISTRIBUIDOR',? where documento=2",
         MomentoDaAlteracao});
    // Title 2 is split into two halves of 50 that point to it by id_origem. The branch pays the
    // undivided 100 an hour later, and the notice must list the shares that gave way, by centre.
    Sql("insert into recpag "
        "(id_titulo,id_origem,vinculo,empresa,tipo,documento,documentoauxiliar,tipolancamento,cliente,"
        "custoprincipal,datadocumento,datavencimento,datapagamento,valorprevisto,valorreal,datahoraatualizado) select "
        "100+seq,2,'R','NORTE','3','RT-1','RT-1','DISTRIBUIDO','LUZ',if(seq=1,'VENDAS','COMERCIAL'),'2024-03-02',"
        "'2024-03-20','2024-03-20',50,50,now() from seq_1_to_2");
    lanca(10);
    FixaRelogio(HojeDoTeste, {17, 0, 0});
    Entra("NORTE");
    Sql({"update recpag set tipo='3',datapagamento=curdate(),valorreal=100,?", MomentoDaAlteracao});
    lanca(11);
    EnviaDaFilial();
    robo.Ok("[1] de [LUZ] ficou como na outra: pago em 15/03/2024 com 100,00. Aqui estava em aberto, com 100,00 para "
            "20/03/2024, na empresa [MATRIZ].\n\n"
            "[2] de [LUZ] ficou como na outra: pago em 15/03/2024 com 100,00. Aqui estava em aberto, com 100,00 para "
            "20/03/2024, rateado em 50,00 de COMERCIAL e 50,00 de VENDAS.")
        .Ok("O título [NF 10] de [LUZ] foi lançado em cada instalação");
    RecebeNaMatriz({"NORTE"});
}

/// "Os avisos sobre títulos não se repetem", as the guide says.
TEST_F(Troca, ATitleThatABranchPostedForAnotherCompanyIsNamedOnce) {
    robo.Tolera("para outras empresas");
    LancaNosDois();
    // The title is posted on the 6th, so the evenings of the 6th and the 7th both come after it.
    // The notice is tolerated whenever it appears, and the count over robo.Vistas() decides.
    for (const int dia : {4, 5, 6, 7}) {
        if (dia == 6) {
            Entra("NORTE");
            FixaRelogio({2024, 3, dia}, {10, 0, 0});
            Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datahoraatualizado) values "
                "(77,'MATRIZ','2','ANA','FORA',curdate(),now())");
        }
        FixaRelogio({2024, 3, dia}, {18, 0, 0});
        Sobe();
        Desce({"Cliente", "Movimento Financeiro"});
    }
    EXPECT_EQ(std::ranges::count_if(robo.Vistas(), [](const QString& v) { return v.contains("FORA"); }), 1);
}

/// The branch corrected something else of each an hour after the head office.
TEST_F(Troca, ATitleThatGivesWayIsNamedWhateverItSaid) {
    // The first pair is written by the head office at 10, the second by the branch at 11 in
    // another column. What gives way is thus a value that the branch did not touch itself.
    struct TCaso {
        const char *Coluna, *Valor, *Outra, *DaOutra;
    };
    const TCaso casos[] = {{"documento", "NF 77", "formapagamento", "PIX"},
                           {"formapagamento", "PIX", "documento", "NF 88"},
                           {"clienteconta", "BB", "documento", "NF 89"},
                           {"datadocumento", "2024-03-01", "documento", "NF 90"}};
    robo.Tolera("mudados nas duas instalações");
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("delete from conta");
        Sql("insert into conta (clienteconta) values ('ITAU'),('BB')");
        Sql("insert into formapag (descricao) values ('BOLETO'),('PIX')");
    }
    FixaRelogio({2024, 3, 4}, {9, 0, 0});
    // The clients C1X to C4X carry the number of their title, with a letter to close it, so that a
    // search through the notices for one finds no other.
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,cliente,formapagamento,clienteconta,datadocumento,"
        "datavencimento,valorprevisto,datahoraatualizado) select seq,'NORTE','2',seq,concat('C',seq,'X'),'BOLETO',"
        "'ITAU','2024-03-02','2024-03-20',100,now() from seq_1_to_4");
    for (const int dia : {4, 5}) Noite(dia);
    const auto corrige = [](int id, const char* coluna, const char* valor) {
        Sql({"update recpag set ?=?,? where id_titulo=?", Identificador(QString(coluna)), QString(valor),
             MomentoDaAlteracao, id});
    };
    Entra("MATRIZ");
    FixaRelogio({2024, 3, 6}, {10, 0, 0});
    for (int id = 1; const TCaso& caso : casos) corrige(id++, caso.Coluna, caso.Valor);
    Entra("NORTE");
    FixaRelogio({2024, 3, 6}, {11, 0, 0});
    for (int id = 1; const TCaso& caso : casos) corrige(id++, caso.Outra, caso.DaOutra);
    Noite(6);
    const QString vistas = robo.Vistas().join('\n');
    for (int id = 1; const TCaso& caso : casos) EXPECT_TRUE(vistas.contains(QString("C%1X").arg(id++))) << caso.Coluna;
}

}  // namespace
}  // namespace torvic
