/*
 * Plays the exchange of titles between the head office (MATRIZ) and a branch (NORTE) after one or
 * both have changed them. A test enters an end with Entra, sets the clock, writes rows to recpag
 * and its history tables, and lets packages go up with Sobe or down with Desce; it then compares
 * the remaining rows and the messages announced to robo beforehand. Sobe leaves the test at the
 * head office and Desce at the branch, so the statements after them run there. The clock has to be
 * set before a change, because its stamp helps to decide which end's version stays. In these rows
 * types 2 and 4 are an open and a paid title to receive, 1 and 3 the same for one to pay, and 5 a
 * commission.
 */
#include "common/titulos/bordero.h"
#include "common/titulos/carimbo.h"
#include "common/titulos/familia.h"
#include "common/titulos/fatos.h"
#include "core/navegacao.h"
#include "db/acesso/traslado.h"
#include "maintenance/troca/troca.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

/// Two titles, 1 and 2, that one end split into 3 and 4, or the other into 5 and 6. In every second round the ends have
/// changed their roles.
TEST_F(Troca, ASplitComesWholeOrNotAtAll) {
    using TAcao = std::function<void(int caso)>;
    // Settles titles caso+1 and caso+2 by a split and posts two open parts under the same number.
    // With caso 10 and parte 3 the number is DT-13, the titles are 11 and 12 and the parts 13 and
    // 14. The titles carry the number with {M} behind it, the parts carry it bare.
    const auto divide = [](int caso, int parte) {
        const QString numero = QString("DT-%1").arg(caso + parte);
        Sql(
            {"update recpag set tipo='4',tipolancamento='DISTRIBUIDO',datapagamento='2024-03-12',valorreal=100,"
             "documentoauxiliar=?,? where id_titulo in (?,?)",
             numero + "{M}", MomentoDaAlteracao, caso + 1, caso + 2});
        // The rows come from a sequence table that ends at 999, so a higher part number would
        // insert nothing, without an error. The highest part used here is 904.
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,tipolancamento,datadocumento,valorprevisto,"
             "documentoauxiliar,datahoraatualizado) select seq,seq,'NORTE','2','DISTRIBUIDOR','2024-03-12',100,?,now() "
             "from seq_1_to_999 where seq in (?,?)",
             numero, caso + parte, caso + parte + 1});
    };
    const auto paga = [](int titulo) {
        Sql({"update recpag set tipo='4',datapagamento='2024-03-13',valorreal=valorprevisto,? where id_titulo=?",
             MomentoDaAlteracao, titulo});
    };
    const auto exclui = [](std::vector<qint64> titulos) {
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, titulos);
        transacao.Confirma();
    };
    const auto corrige = [](int titulo) {
        Sql({"update recpag set historico='x',? where id_titulo=?", MomentoDaAlteracao, titulo});
    };
    // A case owns the ids from caso to caso+9, so this archives its titles and parts together and
    // leaves the neighbouring cases alone.
    const auto arquiva = [](int caso) {
        MoveRegistros(
            {.Origem = "recpag", .Destino = "hstconta", .Condicao = {"id_titulo between ? and ?+9", caso, caso}});
    };
    const TAcao divideEm3 = [&](int caso) { divide(caso, 3); }, nada = [](int) {};
    // Ficam lists the ids relative to the case. An unpaid split gives way to a payment of one of
    // its titles: "1:4 2:2" has title 1 paid, 2 open again and no parts. Once part 3 is paid as
    // well, the split stands: "1:4 2:4 3:4 4:2". An empty text means that neither titles nor parts
    // are left in recpag.
    const struct {
        const char* Nome;
        /// What both ends know, and then what each does.
        TAcao Antes, Um, Outro;
        /// Each title with its type.
        const char* Ficam;
    } casos[] = {
        {"split there, corrected here", nada, divideEm3, [&](int caso) { corrige(caso + 1); }, "1:4 2:4 3:2 4:2"},
        {"all parts deleted there, one after the other", divideEm3,
         [&](int caso) { exclui({caso + 3}), exclui({caso + 4}); }, [&](int caso) { corrige(caso + 4); }, ""},
        {"each deleted another part", divideEm3, [&](int caso) { exclui({caso + 3}); },
         [&](int caso) { exclui({caso + 4}); }, ""},
        {"all deleted there, a part paid here", divideEm3,
         [&](int caso) {
             // Both parts go in one call here, yet the payment of part 4 at the other end
             // outweighs the deletion. The whole split comes back, with part 3 open although
             // nobody paid or changed it there.
             exclui({caso + 3, caso + 4});
         },
         [&](int caso) { paga(caso + 4); }, "1:4 2:4 3:2 4:4"},
        {"a title deleted there, of which something remains", nada,
         [&](int caso) {
             // Title 1 is paid, leaves a remainder 7, and is then deleted. The remainder outlives
             // it and keeps the other end's split out: in "2:2 7:1" title 2 is open again, and
             // title 1 and parts 3 and 4 are gone.
             paga(caso + 1);
             Sql(
                 {"insert into recpag (id_titulo,id_recpag,empresa,tipo,datadocumento,id_origem,vinculo) values "
                  "(?,?,'NORTE','1','2024-03-12',?,'S')",
                  caso + 7, caso + 7, caso + 1});
             exclui({caso + 1});
         },
         divideEm3, "2:2 7:1"},
        {"a title paid there", nada, divideEm3, [&](int caso) { paga(caso + 1); }, "1:4 2:2"},
        {"a title paid there, a part here", nada, [&](int caso) { divide(caso, 3), paga(caso + 3); },
         [&](int caso) { paga(caso + 1); }, "1:4 2:4 3:4 4:2"},
        {"archived there, a part given back here", [&](int caso) { divide(caso, 3), paga(caso + 3), paga(caso + 4); },
         arquiva,
         [](int caso) {
             // The other end has moved the whole case to hstconta. As the check reads recpag at
             // both ends, reopening this one part has to bring its entire family back from the
             // history there.
             Sql({"update recpag set tipo='2',datapagamento=null,valorreal=null,? where id_titulo=?",
                  MomentoDaAlteracao, caso + 3});
         },
         "1:4 2:4 3:2 4:4"},
        {"a part deleted and the rest archived there, the part paid here", divideEm3,
         [&](int caso) { paga(caso + 3), exclui({caso + 4}), arquiva(caso); }, [&](int caso) { paga(caso + 4); },
         "1:4 2:4 3:4 4:4"},
        {"paid and archived there, split here", [&](int caso) { paga(caso + 1), paga(caso + 2); }, arquiva,
         [&](int caso) {
             divide(caso, 3), paga(caso + 3), paga(caso + 4);
             // The '$' is added just to titles that had been paid before they were split: both of
             // them here, and title 1 alone in the last case.
             Sql({"update recpag set documentoauxiliar=concat(documentoauxiliar,'$') where id_titulo in (?,?)",
                  caso + 1, caso + 2});
         },
         "1:4 2:4 3:4 4:4"},
        {"an excess given back in part",
         [&](int caso) {
             // Title 1 was paid with 9 too much, kept as title 7. The other end gives back 5 of it
             // and posts the remaining 4 as title 8, linked to 7 and not to 1.
             paga(caso + 1);
             Sql(
                 {"insert into recpag (id_titulo,id_recpag,empresa,tipo,datadocumento,valorprevisto,id_origem,vinculo) "
                  "values (?,?,'NORTE','1','2024-03-12',9,?,'T')",
                  caso + 7, caso + 7, caso + 1});
         },
         [&](int caso) {
             // Sets the payment date and the stamp. The type and value that paga writes are those
             // of money received, so the next statement replaces them with type 3 and 5.
             paga(caso + 7);
             Sql({"update recpag set tipo='3',valorreal=5 where id_titulo=?", caso + 7});
             // Nothing but the stamp changes on title 1.
             Sql({"update recpag set ? where id_titulo=?", MomentoDaAlteracao, caso + 1});
             Sql(
                 {"insert into recpag (id_titulo,id_recpag,empresa,tipo,datadocumento,valorprevisto,id_origem,vinculo) "
                  "values (?,?,'NORTE','1','2024-03-12',4,?,'S')",
                  caso + 8, caso + 8, caso + 7});
         },
         nada, "1:4 2:2 7:3 8:1"},
        {"split at both ends, a part paid at one", nada, [&](int caso) { divide(caso, 3), paga(caso + 3); },
         [&](int caso) { divide(caso, 5); }, "1:4 2:4 3:4 4:2"},
        {"split at both ends, a title paid before at one", nada,
         [&](int caso) {
             // The split with the paid part has to win: parts 5 and 6 of the other end are missing
             // from the expected "1:4 2:4 3:4 4:2".
             paga(caso + 1), divide(caso, 3), paga(caso + 3);
             Sql({"update recpag set documentoauxiliar=concat(documentoauxiliar,'$') where id_titulo=?", caso + 1});
         },
         [&](int caso) {
             // Puts the moment in situacao a minute ahead of the clock before the title is split.
             // A later moment at this end must not beat the paid part at the other.
             Sql({"update recpag set situacao=concat('A',now()+interval 1 minute) where id_titulo=?", caso + 2});
             divide(caso, 5);
             Sql({"insert into fatotitulo (id_titulo,fato,valor) values (?,'D',0),(?,'D',0)", caso + 1, caso + 2});
         },
         "1:4 2:4 3:4 4:2"},
    };
    // Walks through the cases in a fixed order, so each one finds its own ids again in every pass.
    // A case takes two tens, one per division of roles: the first has 10 and 20, the second 30 and
    // 40.
    const auto todos = [&](const auto& faz) {
        int numero = 0;
        for (const auto& caso : casos) {
            for (const bool troca : {false, true}) faz(caso, numero += 10, troca);
        }
    };
    Entra("NORTE");
    // Both titles and what Antes does are written at the branch, and the Sobe below carries them
    // up. From then on the two ends know the same.
    todos([](const auto& caso, int numero, bool) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,tipolancamento,datadocumento,valorprevisto) select "
             "?+seq,?+seq,'NORTE','2','NORMAL','2024-03-02',100 from seq_1_to_2",
             numero, numero});
        caso.Antes(numero);
    });
    Sobe();
    for (const bool filial : {true, false}) {
        Entra(filial ? "NORTE" : "MATRIZ");
        // With troca false the head office does Um and the branch Outro; with troca true it is the
        // other way round. The condition picks Um when filial and troca are equal.
        todos([&](const auto& caso, int numero, bool troca) { (filial == troca ? caso.Um : caso.Outro)(numero); });
    }
    // This test judges the rows that remain, so it lets the report of conflicts through instead of
    // spelling out its text.
    robo.Tolera("Títulos mudados nas duas instalações");
    // The first packages cross.
    for (int vez = 0; vez < 2; ++vez) {
        // The head office writes its package before it receives the branch's, so in the first
        // round neither package knows of the other end's changes. The second round must leave the
        // rows as they are.
        EnviaDaMatriz({"Movimento Financeiro"});
        Sobe();
        RecebeNoNorte();
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            todos([&](const auto& caso, int numero, bool troca) {
                EXPECT_EQ(Linhas({"select concat(id_titulo-?,':',tipo) from recpag where id_titulo between ? and ?+9 "
                                  "order by id_titulo",
                                  numero, numero, numero})
                              .join(' '),
                          caso.Ficam)
                    << caso.Nome << ", at " << onde << (troca ? ", the other way round" : "") << ", round " << vez;
            });
        }
    }

    // Once its payment was taken back, a split outlives the old package with a title that was written after it.
    const int pago = 900;
    Entra("NORTE");
    Sql(
        {"insert into recpag (id_titulo,id_recpag,empresa,tipo,tipolancamento,datadocumento,valorprevisto) select "
         "?+seq,?+seq,'NORTE','2','NORMAL','2024-03-02',100 from seq_1_to_2",
         pago, pago});
    Sobe();
    // Gives title 902 a moment later than the clock in the head office's copy, which then goes
    // into the package kept below.
    Sql({"update recpag set situacao=concat('A',now()+interval 1 minute) where id_titulo=?", pago + 2});
    EnviaDaMatriz({"Movimento Financeiro"});
    // Keeps the package as it was before the split, to be laid out again in both passes.
    const QByteArray antigo = LeArquivo(ftp.Caminho("Matriz.zip"));
    Entra("NORTE");
    divide(pago, 3), paga(pago + 3);
    for (const char* terceiro : {"4", "2"}) {
        // Puts the old package back and makes the branch forget it, so that it is received afresh.
        // In both passes it still shows 901 and 902 unsplit.
        GravaArquivo(ftp.Caminho("Matriz.zip"), antigo);
        EsqueceOPacote();
        RecebeNoNorte();
        EXPECT_EQ(Linhas({"select tipo from recpag where id_titulo between ? and ?+9 order by id_titulo", pago, pago}),
                  QStringList({"4", "4", terceiro, "2"}));
        // Takes the payment of part 903 back for the second pass. The split must then survive the
        // old package without a paid part to hold it, so the third type expected changes from 4 to
        // 2.
        Sql({"update recpag set tipo='2',datapagamento=null,valorreal=null,? where id_titulo=?", MomentoDaAlteracao,
             pago + 3});
    }
}

/// The head office had moved the titles to itself when the branch split one and was paid a part of the other.
TEST_F(Troca, ADebtOfTwoCompaniesComesWhole) {
    // The common head of the inserts below, put in at their first question mark.
    const TSql colunas =
        "insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,valorprevisto,datapagamento,"
        "valorreal,documentoauxiliar,tipolancamento,id_origem,vinculo,situacao) values ";
    Sql(
        {"? (1,1,'MATRIZ','2','A','2024-03-02',100,null,null,null,'NORMAL',null,null,'A'),"
         "(2,2,'MATRIZ','2','B','2024-03-02',100,null,null,null,'NORMAL',null,null,'A'),"
         "(11,11,'MATRIZ','2','E','2024-03-02',100,null,null,null,'NORMAL',null,null,'A')",
         colunas});
    Entra("NORTE");
    // Title 1 is split into 60 and 40. Title 2 is paid with 30, which leaves 70 in title 5. Title
    // 11 is paid with 110, an excess of 10 in title 12, of which 4 were given back and 6 remain in
    // title 13. Title 6 is the branch's own, and 7 belongs to the head office without a link to
    // the others.
    Sql(
        {"? (1,1,'MATRIZ','4','A','2024-03-02',100,'2024-03-10',0,'DT-1{M}','DISTRIBUIDOR',null,null,'A'),"
         "(2,2,'MATRIZ','4','B','2024-03-02',100,'2024-03-10',30,null,'NORMAL',null,null,'P2024-03-10 10:00:00'),"
         "(3,3,'MATRIZ','2','A/1','2024-03-10',60,null,null,'DT-1','DISTRIBUIDO',null,null,'A'),"
         "(4,4,'MATRIZ','2','A/2','2024-03-10',40,null,null,'DT-1','DISTRIBUIDO',null,null,'A'),"
         "(5,5,'MATRIZ','2','B-D','2024-03-10',70,null,null,null,'NORMAL',2,'S','A'),"
         "(6,6,'NORTE','2','C','2024-03-10',1,null,null,null,'NORMAL',null,null,'A'),"
         "(7,7,'MATRIZ','2','D','2024-03-10',1,null,null,null,'NORMAL',null,null,'A'),"
         "(11,11,'MATRIZ','4','E','2024-03-02',100,'2024-03-10',110,null,'NORMAL',null,null,'P2024-03-10 10:00:00'),"
         "(12,12,'MATRIZ','3','E-D','2024-03-10',10,'2024-03-10',4,null,'NORMAL',11,'T','P2024-03-10 10:00:00'),"
         "(13,13,'MATRIZ','1','E-D-D','2024-03-10',6,null,null,null,'NORMAL',12,'S','A')",
         colunas});
    Sobe();
    // D is missing: it is another company's title and hangs on none of those that travel. The
    // other titles of that company come because they belong to a debt that was settled or split at
    // the branch.
    EXPECT_THAT(Linhas("select documento,tipo from recpag order by id_titulo"),
                ElementsAre("A|4", "B|4", "A/1|2", "A/2|2", "B-D|2", "C|2", "E|4", "E-D|3", "E-D-D|1"));

    // Of an expense that the head office shared out, the branch gets its share.
    Sql(
        {"? (8,8,'MATRIZ','1','LUZ','2024-03-10',100,null,null,'RT-1','DISTRIBUIDOR',null,null,'A'),"
         "(9,9,'NORTE','1','LUZ/1','2024-03-10',70,null,null,'RT-1','DISTRIBUIDO',8,'R','A'),"
         "(10,10,'MATRIZ','1','LUZ/2','2024-03-10',30,null,null,'RT-1','DISTRIBUIDO',8,'R','A')",
         colunas});
    Desce({"Movimento Financeiro"});
    // The branch gets the shared expense and the other company's 30 as well, not just its own 70.
    // Without them its share would be a part of a split that it cannot see whole.
    EXPECT_THAT(Linhas("select documento,valorprevisto from recpag where documento like 'LUZ%' order by id_titulo"),
                ElementsAre("LUZ|100", "LUZ/1|70", "LUZ/2|30"));
}

/// An agreement that takes the parts deletes them too, and asks for their money once more.
TEST_F(Troca, APaidPartIsNamedWhoseSplitTheOtherEndDeleted) {
    // Both ends get the same split written directly, so no exchange is needed before they part
    // ways.
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,tipolancamento,cliente,documento,datadocumento,"
            "valorprevisto,datapagamento,valorreal,documentoauxiliar) values "
            "(1,1,'NORTE','4','DISTRIBUIDO','ANA','A','2024-03-02',100,'2024-03-12',100,'DT-1{M}'),"
            "(2,2,'NORTE','2','DISTRIBUIDOR','ANA','A/1','2024-03-12',30,null,null,'DT-1'),"
            "(3,3,'NORTE','2','DISTRIBUIDOR','ANA','A/2','2024-03-12',70,null,null,'DT-1')");
    }
    {
        // Runs at the branch, the last end entered by the loop.
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, {2, 3});
        transacao.Confirma();
    }
    Entra("MATRIZ");
    Sql({"update recpag set tipo='4',datapagamento='2024-03-13',valorreal=30,? where id_titulo=2", MomentoDaAlteracao});
    const char aviso[] = "pago em 13/03/2024 com 30,00. ";
    // The expected message has to be announced before the exchange that raises it. It is announced
    // again before Desce, since each end must tell its own people.
    robo.Ok(aviso);
    Sobe();
    robo.Ok(aviso);
    Desce({"Movimento Financeiro"});
    // The deletion has given way at the branch: the paid part is there again together with the
    // original title and the unpaid part.
    EXPECT_THAT(Linhas("select id_titulo,tipo from recpag order by 1"), ElementsAre("1|4", "2|4", "3|2"));
}

/// The head office undoes a split and is paid the whole title, or splits it anew and is paid a part, while the branch
/// is paid a part of its own split. Money that came in is in neither book any more.
TEST_F(Troca, APaymentThatGivesWayToASplitPaidInPartIsNamed) {
    // Enters an end and sets the hour on 13 March, so that the order of the changes of that day is
    // known: the head office at 10, the branch at 11.
    const auto em = [this](const char* onde, int hora) {
        Entra(onde);
        FixaRelogio({2024, 3, 13}, {hora, 0, 0});
    };
    // Splits one title of 100 into two parts of 50. Here parte is the id of the first part itself:
    // divide(10, 11) makes 11 and 12 under the number DT-11.
    const auto divide = [](int titulo, int parte) {
        const QString numero = QString("DT-%1").arg(parte);
        Sql(
            {"update recpag set tipo='4',tipolancamento='DISTRIBUIDO',datapagamento=curdate(),valorreal=100,"
             "documentoauxiliar=?,? where id_titulo=?",
             numero + "{M}", MomentoDaAlteracao, titulo});
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,tipolancamento,cliente,documento,datadocumento,"
             "valorprevisto,documentoauxiliar,datahoraatualizado) select seq,seq,'NORTE','2','DISTRIBUIDOR','ANA',seq,"
             "curdate(),50,?,now() from seq_1_to_99 where seq in (?,?)",
             numero, parte, parte + 1});
    };
    const auto paga = [](int titulo, int valor) {
        Sql({"update recpag set tipo='4',datapagamento=curdate(),valorreal=?,? where id_titulo=?", valor,
             MomentoDaAlteracao, titulo});
    };
    LancaNosDois();
    Entra("NORTE");
    FixaRelogio({2024, 3, 11}, {10, 0, 0});
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,tipolancamento,cliente,documento,datadocumento,"
        "valorprevisto,datahoraatualizado) select seq,seq,'NORTE','2','NORMAL','ANA',seq,curdate(),100,now() from "
        "seq_1_to_99 where seq in (10,20)");
    divide(10, 11);
    // Two full evenings pass, so the first split and the open title 20 are known at both ends
    // before anything of the 13th happens.
    for (const int dia : {11, 12}) {
        FixaRelogio({2024, 3, dia}, {18, 0, 0});
        Sobe();
        Desce({"Movimento Financeiro"});
    }
    em("MATRIZ", 10);
    {
        TTransacaoDeTitulos transacao;
        // Undoes the split within one transaction: the deletion of the parts is noted while their
        // rows still exist, then the rows go, and then the original title is opened again. Title
        // 10 can be paid directly only after that.
        AnotaExclusao(transacao, std::vector<qint64>{11, 12});
        Sql("delete from recpag where id_titulo in (11,12)");
        DevolveOrigens(transacao, {10});
        transacao.Confirma();
    }
    paga(10, 98);
    // Title 20 is split at both ends under different numbers, here into 21 and 22 and at the
    // branch into 24 and 25, and a part is paid in each of the two splits.
    divide(20, 21), paga(21, 45);
    em("NORTE", 11);
    paga(11, 30);
    divide(20, 24), paga(24, 31);
    FixaRelogio({2024, 3, 13}, {18, 0, 0});
    robo.Tolera("de [ANA]");
    Sobe();
    // Each of these was in the cash of one end.
    const QStringList livro = Linhas("select round(valorreal) from recpag where datapagamento>0");
    // The test leaves open which payment stays, but each sum must be either in the book or in a
    // message. The four sums differ, so none can be taken for another.
    for (const char* pago : {"98", "45", "30", "31"})
        EXPECT_TRUE(livro.contains(pago) || robo.Vistas().join(' ').contains(QString("com ") + pago + ",00")) << pago;
}

/// The title has passed to the head office, and a part was paid with the split.
TEST_F(Troca, ABranchUndoesItsSplitOfAnotherCompanysTitle) {
    const auto titulos = [] { return Linhas("select id_titulo,tipo from recpag order by id_titulo"); };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,valorprevisto) values "
        "(1,1,'NORTE','2','A','2024-03-02',100)");
    Sobe();
    Entra("NORTE");
    // Needs no condition, as recpag holds one title at this point. The title changes its company
    // and is split in the same step.
    Sql(
        {"update recpag set empresa='MATRIZ',tipo='4',tipolancamento='DISTRIBUIDO',datapagamento='2024-03-12',"
         "valorreal=100,documentoauxiliar='DT-1{M}',?",
         MomentoDaAlteracao});
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,tipolancamento,documento,datadocumento,valorprevisto,"
        "datapagamento,valorreal,documentoauxiliar,datahoraatualizado) values "
        "(2,2,'MATRIZ','4','DISTRIBUIDOR','A/1','2024-03-12',30,'2024-03-12',30,'DT-1',now()),"
        "(3,3,'MATRIZ','2','DISTRIBUIDOR','A/2','2024-03-12',70,null,null,'DT-1',now())");
    Sobe();
    EXPECT_THAT(titulos(), ElementsAre("1|4", "2|4", "3|2"));

    Entra("NORTE");
    {
        // Takes the split back although part 2 was paid with 30.
        TTransacaoDeTitulos transacao;
        AnotaExclusao(transacao, std::vector<qint64>{2, 3});
        Sql("delete from recpag where id_titulo>1");
        DevolveOrigens(transacao, {1});
        transacao.Confirma();
    }
    Sobe();
    // The paid part does not hold the split this time. The head office already had that payment
    // and did nothing to these titles since, so the branch's undoing stands and title 1 is open
    // again.
    EXPECT_THAT(titulos(), ElementsAre("1|2"));
}

/// Of the second two titles, the head office wrote the money to give back after the branch did.
TEST_F(Troca, MoneyToGiveBackToAnotherPartyIsSoAtBothEnds) {
    // Sets the clock first, so that the change is stamped with the given hour.
    const auto edita = [](int hora, int titulo, const TSql& edicao) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set ?,? where id_titulo=?", edicao, MomentoDaAlteracao, titulo});
    };
    const auto titulos = [] {
        return Linhas("select cliente,vinculo,historico from recpag where id_origem>0 order by id_titulo");
    };
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        FixaRelogio(HojeDoTeste, {8, 0, 0});
        // Odd numbers become titles to receive and even ones money to give back, linked by 'T' to
        // the number before: 2 belongs to 1 and 4 to 3. The same rows are written at both ends at
        // 8 o'clock.
        Sql("insert into recpag (id_titulo,id_recpag,id_origem,vinculo,empresa,tipo,documento,cliente,datadocumento,"
            "datahoraatualizado) select seq,seq,if(seq%2,null,seq-1),if(seq%2,null,'T'),'NORTE',if(seq%2,'2','1'),seq,"
            "'CAIO','2024-03-02',now() from seq_1_to_4");
    }
    // At 9 the branch gives both sums to another party and changes the link from 'T' to 'S'.
    for (const int titulo : {2, 4}) edita(9, titulo, "cliente='GAMA',vinculo='S'");
    edita(11, 3, "historico='x'");
    EnviaDaFilial();
    Entra("MATRIZ");
    edita(10, 4, "historico='y'");
    // Sets the origins against their money. The head office touches title 1 after the branch
    // changed 2, and the branch touched title 3 after the head office changed 4.
    edita(10, 1, "historico='x'");
    Desce({"Movimento Financeiro"});
    // Money to give back follows its own last change and not that of its origin. Title 2 was
    // changed by the branch alone, at 9, and keeps that; title 4 has the head office's version of
    // 10 o'clock, although the branch changed title 3 at 11.
    EXPECT_THAT(titulos(), ElementsAre("GAMA|S|", "CAIO|T|y"));
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(titulos(), ElementsAre("GAMA|S|", "CAIO|T|y"));

    // It is still owed when its title lies in the history.
    Entra("NORTE");
    edita(12, 3, "tipo='4',datapagamento='2024-03-10',valorreal=1");
    EnviaDaFilial();
    Entra("MATRIZ");
    // Archives title 3 and the money linked to it, number 4, before the branch's package arrives.
    MoveRegistros({.Origem = "recpag", .Destino = "hstconta", .Condicao = "id_titulo>2"});
    RecebeNaMatriz({"NORTE"});
    EXPECT_THAT(Linhas("select id_titulo from hstconta"), ElementsAre("3"));
    // Number 4 has come back to the open titles, while its origin 3 stays in the history.
    EXPECT_THAT(Linhas("select id_titulo from recpag"), UnorderedElementsAre("1", "2", "4"));
}

// Gives the same person a commission on the same title at both ends, under different ids, and
// expects the receiving end to name the title. It first uses commissions that are rows in recpag
// or in the history, then one that only the hook TemOutraComissao knows of.
TEST_F(Troca, TwoCommissionsOnOneTitleAreNamed) {
    // The title goes to recpag whatever tabela is; tabela says where its commission is written. So
    // the head office has the commission on title 2 in the history, and it has to be found there
    // too.
    const auto comissiona = [](const char* tabela, int titulo, int comissao) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento) values "
             "(?,'NORTE','2','ACME',?,'2024-03-02')",
             titulo, titulo});
        Sql(
            {"insert into ? (id_titulo,empresa,tipo,cliente,documento,datadocumento,id_origem,vinculo,"
             "datahoraatualizado) values (?,'NORTE','5','JOSE',?,'2024-03-02',?,'C',now())",
             Identificador(QString(tabela)), comissao, titulo, titulo});
    };
    comissiona("recpag", 1, 3);
    comissiona("hstconta", 2, 4);
    Entra("NORTE");
    comissiona("recpag", 1, 5);
    comissiona("recpag", 2, 6);
    EnviaDaFilial();
    robo.Ok("[JOSE] tem duas comissões sobre [1]");
    robo.Ok("[JOSE] tem duas comissões sobre [2]");
    // The package is received twice, but each message was announced once: a pair that has been
    // named is not named again.
    RecebeNaMatriz({"NORTE"});
    RecebeNaMatriz({"NORTE"});

    // As when the head office gave him one on a title that the branch split.
    Navegacao.TemOutraComissao = [](const QString&, qint64 titulo) { return titulo == 7; };
    Entra("NORTE");
    FixaRelogio(HojeDoTeste, {23, 0, 0});
    // The head office has no commission row for 7 or 9. The hook answers true for 7 alone, so 9
    // must pass without a message.
    comissiona("recpag", 7, 8);
    comissiona("recpag", 9, 10);
    EnviaDaFilial();
    robo.Ok("[JOSE] tem duas comissões sobre [7]");
    RecebeNaMatriz({"NORTE"});
}

/// The client would owe the rest twice.
TEST_F(Troca, ARestThatEachEndPostedIsNamed) {
    // Posts a title of 100 paid with 60, and the missing 40 as a title of its own linked by 'S'.
    // The rest is called A-D for title 1 and B-D for title 11, so the two messages can be told
    // apart.
    const auto lanca = [](int resto, int titulo = 1) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,datapagamento,valorprevisto,"
             "valorreal,situacao) values (?,'NORTE','4','ACME','A','2024-03-02','2024-03-10',100,60,'P2024-03-10 "
             "10:00:00')",
             titulo});
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,valorprevisto,id_origem,"
             "vinculo) values (?,'NORTE','2','ACME',if(?=1,'A-D','B-D'),'2024-03-12',40,?,'S')",
             resto, titulo, titulo});
    };
    lanca(2);
    lanca(12, 11);
    // Of the second pair, the head office's rest lies in hstcobra. It still counts as posted.
    MoveRegistros({.Origem = "recpag", .Destino = "hstcobra", .Condicao = "id_titulo=12"});
    Entra("NORTE");
    lanca(3);
    lanca(13, 11);
    // The client pays it there.
    Sql("update recpag set tipo='4',datapagamento='2024-03-14',valorreal=40 where id_titulo=3");
    EnviaDaFilial();
    for (const char* resto : {"[A-D]", "[B-D]"})
        robo.Ok(QString("O que faltava pagar de [ACME] foi lançado em cada instalação, como ") + resto);
    // The second receipt of the same package must bring no further message.
    for (int vez = 0; vez < 2; ++vez) RecebeNaMatriz({"NORTE"});
    Desce({"Movimento Financeiro"});
    // One of them was deleted, and the other one split.
    Sql("delete from recpag where id_titulo>1");
    // The fact 'X' records that titles 2 and 3 were deleted, so their absence goes up with the
    // package.
    Sql("insert into fatotitulo (id_titulo,fato,data,numero) select seq,'X','2024-03-15',concat('A',now()) from "
        "seq_2_to_3");
    // Two rests now hang on title 1 under new ids. They come from one end, after both former ones
    // were deleted, so they must arrive without being named as a double posting.
    Sql("insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,id_origem,vinculo) select "
        "seq,'NORTE','2','ACME',seq,'2024-03-15',1,'S' from seq_4_to_5");
    Sobe();
    // The limit leaves out title 11 and its rests, which are not what this last step is about.
    EXPECT_THAT(Linhas("select id_titulo from recpag where id_titulo<11 order by 1"), ElementsAre("1", "4", "5"));
}

/// Neither had heard of the other's payment, or of the one that the other undid.
TEST_F(Troca, APaymentThatGivesWayToAnotherIsNamed) {
    const auto edita = [](int hora, int titulo, const TSql& edicao) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set ?,? where id_titulo=?", edicao, MomentoDaAlteracao, titulo});
    };
    const auto paga = [&](int hora, int titulo, int valor) {
        edita(hora, titulo, {"tipo='4',datapagamento='2024-03-15',valorreal=?", valor});
    };
    const auto estorna = [&](int hora, int titulo) {
        edita(hora, titulo, "tipo='2',datapagamento=null,valorreal=null");
    };
    // A full exchange at the given hour, after which robo must have nothing left that was
    // announced and not seen.
    const auto trocam = [&](int hora) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sobe();
        Desce({"Movimento Financeiro"});
        EXPECT_TRUE(robo.Terminou());
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto) select "
        "seq,seq,'NORTE','2',seq,'ACME','2024-03-02',100 from seq_1_to_5");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto) values "
        "(8,8,'NORTE','1','8','LUZ','2024-03-02',100)");
    // Title 5 is paid and exchanged first, so that its later correction concerns a payment known
    // to both ends.
    paga(7, 5, 90);
    trocam(8);

    // The hours decide which version stays. The branch pays title 1 an hour before the head office
    // does and loses; it pays title 2 an hour after it and wins.
    paga(9, 1, 60);
    paga(10, 2, 40);
    paga(9, 3, 100);
    paga(9, 4, 100);
    // Each end paid the supplier, by another account.
    const auto pagaPor = [&](int hora, const char* conta) {
        edita(hora, 8, {"tipo='3',datapagamento='2024-03-15',valorreal=100,clienteconta=?", QString(conta)});
    };
    // Value and day are the same at both ends and only the account differs, which is enough for
    // the bill to be named.
    pagaPor(9, "CAIXA");
    // A correction of what both knew.
    estorna(9, 5), paga(10, 5, 95);
    Entra("MATRIZ");
    pagaPor(10, "BANCO");
    paga(10, 1, 50);
    paga(9, 2, 30);
    // Of what remained of it, only what was paid as well stays.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto,id_origem,"
        "vinculo) select seq,seq,'NORTE','2',seq,'ACME','2024-03-02',35,2,'S' from seq_6_to_7");
    // The head office got 30 for title 2 and posted the other 70 as titles 6 and 7, of 35 each.
    // Title 6 is paid and has to stay; title 7 is open and goes when the branch's 40 replaces the
    // 30.
    paga(9, 6, 35);
    paga(10, 3, 100);
    paga(10, 4, 100), estorna(11, 4);
    // Titles 3 and 5 are not in the message. Title 3 was received with the same sum on the same
    // day at both ends, and title 5 was undone and paid again with 95 by the branch alone.
    robo.Ok(
        "[1] de [ACME] ficou como aqui: pago em 15/03/2024 com 50,00. Na outra estava pago em 15/03/2024 com 60,00.\n\n"
        "[2] de [ACME] ficou como na outra: pago em 15/03/2024 com 40,00. Aqui estava pago em 15/03/2024 com 30,00, "
        "mais 35,00 a receber e 35,00 recebidos.\n\n"
        "[4] de [ACME] ficou como aqui: de novo em aberto, com 100,00. Na outra estava pago em 15/03/2024 com "
        "100,00.\n\n"
        "[8] de [LUZ] ficou como aqui: pago em 15/03/2024 com 100,00 na conta BANCO. Na outra estava pago em "
        "15/03/2024 com 100,00 na conta CAIXA.");
    trocam(12);
    EXPECT_THAT(Linhas("select id_titulo,valorreal from recpag order by 1"),
                ElementsAre("1|50", "2|40", "3|100", "4|", "5|95", "6|35", "8|100"));
    // Nothing was announced for this second exchange, so the conflicts must not be told again.
    trocam(13);
}

/// The branch went on working after it had sent its package, and so did the head office before it sent its own.
TEST_F(Troca, APaymentOfBetweenTheTwoPackagesOfAnEveningIsNamedIfItGivesWay) {
    const auto edita = [](int hora, int titulo, const TSql& edicao) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sql({"update recpag set ?,? where id_titulo=?", edicao, MomentoDaAlteracao, titulo});
    };
    const auto paga = [&](int hora, int titulo) {
        edita(hora, titulo, "tipo='4',datapagamento='2024-03-15',valorreal=100");
    };
    const auto estorna = [&](int hora, int titulo) {
        edita(hora, titulo, "tipo='2',datapagamento=null,valorreal=null");
    };
    // Lets something happen between the two packages. The branch sends, entreOsDois runs, and two
    // hours later the head office receives and sends its own. What the branch does in between is
    // missing from its package, while what the head office does is in the one that it sends.
    const auto trocam = [&](int hora, const std::function<void()>& entreOsDois) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Entra("NORTE");
        EnviaDaFilial();
        entreOsDois();
        FixaRelogio(HojeDoTeste, {hora + 2, 0, 0});
        RecebeNaMatriz({"NORTE"});
        Desce({"Movimento Financeiro"});
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto) select "
        "seq,seq,'NORTE','2',seq,'ACME','2024-03-02',100 from seq_1_to_4");
    trocam(5, [] {});
    // At 9, after the branch's package of 8, the branch is paid titles 1 and 3 and the head office
    // 2 and 4. The branch therefore hears of 2 and 4 that evening, but the head office does not
    // hear of 1 and 3.
    trocam(8, [&] {
        paga(9, 1);
        paga(9, 3);
        Entra("MATRIZ");
        paga(9, 2);
        paga(9, 4);
    });
    // Somebody settled a wrong title, and undid that. The others are of whoever had paid them.
    Entra("MATRIZ");
    // The head office did not know that title 1 was already paid at the branch. Its own payment
    // and the undoing of it are later than that one, so its open title would hide money that came
    // in.
    paga(12, 1), estorna(13, 1);
    estorna(13, 2);
    Entra("NORTE");
    estorna(13, 3);
    // Titles 2 and 3 bring no message, as each payment was undone by the end that had received it.
    robo.Ok("ficou como aqui: de novo em aberto, com 100,00. Na outra estava pago em 15/03/2024 com 100,00");
    trocam(15, [] {});
    // Title 4 was paid and not touched again, so it alone keeps its value.
    EXPECT_THAT(Linhas("select id_titulo,valorreal from recpag order by 1"), ElementsAre("1|", "2|", "3|", "4|100"));
}

/// The branch deleted a title and posted it anew, and the head office was paid for the former one. The client would owe
/// it again, or the supplier be paid twice.
TEST_F(Troca, APaymentOfATitleThatTheOtherEndDeletedIsNamed) {
    // The document stays NF1 whatever the id, so the title posted anew differs from the deleted
    // one in its id alone.
    const auto lanca = [](int id) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto,"
             "datahoraatualizado) values (?,?,'NORTE','2','NF1','ACME','2024-03-02',100,now())",
             id, id});
    };
    const auto trocam = [&](bool avisam) {
        // Called before each of the two receipts, because both ends have to give the warning.
        const auto espera = [&] {
            if (avisam) robo.Ok("estava excluído: veja também o que foi lançado no lugar dele");
        };
        Entra("NORTE");
        EnviaDaFilial();
        espera();
        RecebeNaMatriz({"NORTE"});
        EnviaDaMatriz({"Movimento Financeiro"});
        espera();
        RecebeNoNorte();
    };
    Entra("NORTE");
    lanca(1);
    trocam(false);
    FixaRelogio(HojeDoTeste, {17, 0, 0});
    Entra("MATRIZ");
    // Runs without a condition: the head office has title 1 and no other yet.
    Sql({"update recpag set tipo='4',datapagamento='2024-03-15',valorreal=100,?", MomentoDaAlteracao});
    Entra("NORTE");
    {
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, {1});
        transacao.Confirma();
    }
    lanca(2);
    // The first exchange warns at both ends, the second at neither.
    for (const bool avisam : {true, false}) trocam(avisam);
    // The paid title is back at the branch beside the new open one. The program keeps both, and
    // the people who were warned have to decide about the second.
    EXPECT_THAT(Linhas("select id_titulo,datapagamento from recpag order by 1"), ElementsAre("1|15/03/2024", "2|"));
}

/// The head office pays the branch's bills and reads its returns. The branch had entered some of them wrongly.
TEST_F(Troca, APaymentOfWhatTheOtherEndCorrectedIsNamed) {
    // quais is a list such as "1,2", and find_in_set picks the titles whose ids stand in it.
    const auto edita = [](const TSql& edicao, const char* quais) {
        Sql({"update recpag set ?,? where find_in_set(id_titulo,?)", edicao, MomentoDaAlteracao, QString(quais)});
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,cliente,datadocumento,valorprevisto) select "
        "seq,'NORTE','1',seq,'LUZ','2024-03-02',100 from seq_1_to_5");
    Sobe();
    Desce({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste, {17, 0, 0});
    // Only a change of what is due can clash with a payment. Titles 1 and 2 get another value, 3
    // and 4 just a remark.
    edita("valorprevisto=150", "1,2");
    edita("historico='x'", "3,4");
    Entra("MATRIZ");
    // Title 1 is paid with the old 100 while the branch now says 150. Title 3 has a new remark
    // only, and the branch did not touch title 5, so neither of these is a conflict.
    edita("tipo='3',datapagamento='2024-03-15',valorreal=100", "1,3,5");
    // What was due, and with a card's fee.
    edita("tipo='3',datapagamento='2024-03-15',valorreal=150", "2");
    // The 97 received and the 100 in valorcomtaxa belong to the same payment, so the lower value
    // is no disagreement with the 100 that was due.
    edita("tipo='3',datapagamento='2024-03-15',valorprevisto=97,valorreal=97,valorcomtaxa=100", "4");
    Entra("NORTE");
    EnviaDaFilial();
    // The single title named is 1. Title 2 was paid with exactly the 150 that the branch had
    // corrected it to.
    robo.Ok(
        "Títulos mudados nas duas instalações, antes de uma saber da outra. Confira se algo do que não ficou ainda "
        "vale:\n\n"
        "[1] de [LUZ] ficou como aqui: pago em 15/03/2024 com 100,00. Na outra estava em aberto, com 150,00.");
    RecebeNaMatriz({"NORTE"});
    Desce({"Movimento Financeiro"});
    // This time the head office sends first.
    FixaRelogio(HojeDoTeste, {18, 0, 0});
    // Opens title 5 again at the branch and exchanges it, so that the next round starts from the
    // same open title at both ends.
    edita("tipo='1',datapagamento=null,valorreal=null", "5");
    Sobe();
    Desce({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste, {19, 0, 0});
    edita("valorprevisto=80", "5");
    Entra("MATRIZ");
    edita("tipo='3',datapagamento='2024-03-15',valorreal=100", "5");
    // Now the branch is the one that receives, so the message has its sides turned: the payment is
    // the other end's and the open 80 is "here".
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("NORTE");
    robo.Ok("[5] de [LUZ] ficou como na outra: pago em 15/03/2024 com 100,00. Aqui estava em aberto, com 80,00");
    RecebeNoNorte();
}

/// An excess that is still to be given back stays in the accounts when the payments of a month are archived.
TEST_F(Troca, WhatIsDoneWithAnExcessAtOneEndIsSoAtTheOther) {
    Entra("NORTE");
    // Titles 1 to 3 were paid with 120. Their excesses are 11 to 13, linked by 'T' and named after
    // their title, such as 1-D for 11.
    Sql("insert into recpag (id_titulo,id_origem,vinculo,empresa,tipo,documento,datapagamento,valorreal) select "
        "seq,null,null,'NORTE','4',seq,'2024-03-02',120 from seq_1_to_3 union all select "
        "seq+10,seq,'T','NORTE','1',concat(seq,'-D'),null,null from seq_1_to_3");
    Sobe();
    // Archives titles 1 and 2 at the head office but leaves their excesses open in recpag, which
    // gives one case with the origin archived and one without for the deletions below.
    MoveRegistros({.Origem = "recpag", .Destino = "hstconta", .Condicao = "id_titulo in (1,2)"});
    FixaRelogio(HojeDoTeste, {17, 0, 0});
    TTransacaoDeTitulos transacao;
    // Made before the update of title 11 and concluded after it, in the same transaction as the
    // deletions that follow.
    const TAcompanhamento familia(transacao, {11});
    Sql({"update recpag set tipo='3',datapagamento=curdate(),valorreal=20,? where id_titulo=11", MomentoDaAlteracao});
    familia.Conclui();
    // The origin of 12 lies in the history and that of 13 does not. Both deletions have to reach
    // the branch.
    ExcluiFamilia(transacao, {12, 13});
    transacao.Confirma();
    Desce({"Movimento Financeiro"});
    // Looks in both tables, so an excess that was merely moved to the history would show up. What
    // is left is the one that was given back, with its 20.
    EXPECT_THAT(Linhas("select documento,valorreal from recpag where vinculo='T' union all select documento,valorreal "
                       "from hstconta where vinculo='T'"),
                ElementsAre("1-D|20"));
}

/// People at a branch may agree with a client on what he owes another company too.
TEST_F(Troca, AnAgreementTakesThePlaceOfTheDebtWhoseverItIs) {
    // The debt belongs to the head office's company, and the branch has no open row for it.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,valorprevisto) values "
        "(1,1,'MATRIZ','2','ACME','NF1','2024-01-02',100)");
    Entra("NORTE");
    // The agreement is tied together by its number: 00000001 stands in historico of the settled
    // debt and at the end of the instalments' documents. The debt keeps its id 1 in hstcobra, the
    // same as that of the open title at the head office.
    Sql("insert into hstcobra (id_titulo,empresa,cliente,documento,datadocumento,datapagamento,historico) values "
        "(1,'MATRIZ','ACME','NF1','2024-01-02','2024-03-15','Parcelamento N.-00000001 Data:15/03/2024')");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,valorprevisto,"
        "datahoraatualizado) values (2,2,'MATRIZ','2','ACME','CO-01/02-00000001','2024-03-15',50,now()),"
        "(3,3,'MATRIZ','2','ACME','CO-02/02-00000001','2024-03-15',50,now()),"
        "(4,4,'NORTE','2','BIA','B','2024-03-15',50,now())");
    Sobe();
    // NF1 has left the open titles of the head office and two instalments of 50 stand for its 100.
    // Had it stayed, the client would owe both.
    EXPECT_THAT(Linhas("select documento from recpag order by id_titulo"),
                ElementsAre("CO-01/02-00000001", "CO-02/02-00000001", "B"));
}

/// The sheet that the client signs is printed where the agreement was made.
TEST_F(Troca, TheInstalmentsOfAnAgreementFollowWhatABranchDoesToThem) {
    // The id and the number of the instalment are separate, so one instalment can be posted again
    // under another id: lanca(3, 1) makes CO-01/02-00000001 once more.
    const auto lanca = [](int id, int parcela) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datavencimento,"
             "valorprevisto,datahoraatualizado) values (?,?,'NORTE','2','ACME',?,'2024-03-02','2024-04-02',50,now())",
             id, id, QString("CO-0%1/02-00000001").arg(parcela)});
    };
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        for (const int id : {1, 2}) lanca(id, id);
    }
    {
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, {1});
        transacao.Confirma();
    }
    lanca(3, 1);
    Sql({"update recpag set cliente='BIA',? where id_titulo=2", MomentoDaAlteracao});
    EnviaDaFilial();
    Entra("MATRIZ");
    Sql("insert into cliente (fantasia,nome,empresa) values ('ACME','','NORTE'),('BIA','BIA LIMA','NORTE')");
    // The slip sheet still has both instalments under their first ids and the first client.
    Sql("insert into bordero (id_titulo,empresa,cliente,documento,datavencimento,valorparcela,ocorrencia) values "
        "(1,'NORTE','ACME','CO-01/02-00000001','2024-04-02',50,'Pendente'),"
        "(2,'NORTE','ACME','CO-02/02-00000001','2024-04-02',50,'Pendente')");
    RecebeNaMatriz({"NORTE"});
    AtualizaBordero();
    // The first row has moved from title 1 to title 3, which has the same document. The second
    // keeps its title but takes over the new client, with the registered name behind the slash;
    // the first client's name is empty, so nothing follows it.
    EXPECT_THAT(Linhas("select ocorrencia,id_titulo,cliente from bordero"),
                ElementsAre("Pendente|3|ACME", "Pendente|2|BIA/BIA LIMA"))
        << "entered anew, and given to another client";
}

/// An account that both ends have sends each the returns of all its slips.
TEST_F(Troca, WhatWasPostedWithAPaymentComesWithItWhoseverItIs) {
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,valorprevisto) values "
        "(1,1,'MATRIZ','2','ACME','NF1','2024-01-02',100)");
    Entra("NORTE");
    // Titles 2 and 3 are the interest and the fee of the payment, linked by 'B', and 4 is a
    // commission linked by 'C'. They belong to the other company and are new to the head office;
    // the link to title 1 is what takes them along.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,valorprevisto,"
        "datapagamento,valorreal,situacao,id_origem,vinculo,datahoraatualizado) values "
        "(1,1,'MATRIZ','4','ACME','NF1','2024-01-02',100,'2024-03-15',100,'P2024-03-15 10:00:00',null,null,now()),"
        "(2,2,'MATRIZ','4','ACME','JUROS','2024-03-15',5,'2024-03-15',5,'P2024-03-15 10:00:00',1,'B',now()),"
        "(3,3,'MATRIZ','3','BANCO','TARIFA','2024-03-15',2,'2024-03-15',2,'P2024-03-15 10:00:00',1,'B',now()),"
        "(4,4,'MATRIZ','5','BIA','COMISSAO','2024-03-15',2,null,null,null,1,'C',now()),"
        "(5,5,'NORTE','2','BIA','B','2024-03-15',50,null,null,null,null,null,now())");
    Sobe();
    EXPECT_THAT(Linhas("select documento from recpag order by id_titulo"),
                ElementsAre("NF1", "JUROS", "TARIFA", "COMISSAO", "B"));
}

/// Each end made its own before it heard of the other's. Which of them the client keeps, nobody else can tell.
TEST_F(Troca, TwoAgreementsOnOneDebtAreNamed) {
    // Both ends use the same document for the instalment but different ids, 11 and 21, and both
    // record the agreement on debt 1. The equal agreement number thus does not make it one
    // agreement.
    const auto parcela = [](int parcela) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,valorprevisto) values "
             "(?,'NORTE','2','ACME','CO-01/01-00000001','2024-03-15',100)",
             parcela});
        Sql("insert into hstcobra (id_titulo,empresa,cliente,documento,datadocumento,datapagamento,historico) values "
            "(1,'NORTE','ACME','NF1','2024-01-02','2024-03-15','Parcelamento N.-00000001 Data:15/03/2024')");
    };
    parcela(11);
    Entra("NORTE");
    parcela(21);
    EnviaDaFilial();
    robo.Ok("[NF1] de [ACME] foi parcelado nas duas instalações");
    RecebeNaMatriz({"NORTE"});
    // Somebody at the head office decides for its own agreement: instalment 21 is deleted and the
    // fact 'X' records that.
    Sql("delete from recpag where id_titulo=21");
    Sql("insert into fatotitulo (id_titulo,fato,data,numero) values (21,'X','2024-03-15','A')");
    // The same package still contains 21. It must neither bring it back nor raise the question
    // again.
    RecebeNaMatriz({"NORTE"});
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("NORTE");
    // The branch has its own agreement until this package arrives, so it is told as well.
    robo.Ok("[NF1] de [ACME] foi parcelado nas duas instalações");
    RecebeNoNorte();
    // The recorded deletion has removed 21 at the branch too, and both ends have the same
    // instalment.
    EXPECT_THAT(Linhas("select id_titulo from recpag"), ElementsAre("11"));
}

/// As the program advises for some payments.
TEST_F(Troca, AnInstalmentThatIsPostedAnewIsNoSecondAgreement) {
    const auto lanca = [](int parcela, const char* documento) {
        Sql(
            {"insert into recpag (id_titulo,empresa,tipo,cliente,documento,datadocumento,valorprevisto) values "
             "(?,'NORTE','2','ACME',?,curdate(),50)",
             parcela, QString(documento)});
    };
    Entra("NORTE");
    lanca(11, "CO-01/02-00000001");
    lanca(12, "CO-02/02-00000001");
    Sql("insert into hstcobra (id_titulo,empresa,cliente,documento,datadocumento,datapagamento,historico) values "
        "(1,'NORTE','ACME','NF1','2024-01-02',curdate(),'Parcelamento N.-00000001 Data:15/03/2024')");
    Sobe();
    Entra("NORTE");
    {
        // Deletes the first instalment at the branch once both ends have it.
        TTransacaoDeTitulos transacao;
        ExcluiFamilia(transacao, {11});
        transacao.Confirma();
    }
    // Has the same document as the deleted instalment but a new id. It came with the deletion of
    // 11, so it takes that one's place and is no sign of a second agreement; no message is
    // announced for the exchange.
    lanca(13, "CO-01/02-00000001");
    Sobe();
    EXPECT_THAT(Linhas("select id_titulo from recpag order by 1"), ElementsAre("12", "13"));
}

/// What each end posted from the bank's return: the titles' payments, and the fees and the interest beside them.
TEST_F(Troca, AReturnReadAtBothEndsCostsOneFeeAndBringsOneInterest) {
    // Posts a paid title and, unless tarifa is 0, a fee of 2 with the id tarifa and an interest of
    // 5 with the next id. paga(1, "11:00:00", 11) makes title 1, fee 11 and interest 12.
    const auto paga = [](int titulo, const char* hora, int tarifa, int valor = 100) {
        const auto lanca = [&](int id, const char* tipo, TValor origem, int pago) {
            // The link is worked out from id_origem, which stands before vinculo in the list of
            // columns and so already has its value: the title itself gets null, its fee and
            // interest get 'B'.
            Sql(
                {"insert into recpag (id_titulo,tipo,id_origem,vinculo,empresa,datadocumento,datapagamento,valorreal,"
                 "situacao) values (?,?,?,if(id_origem is null,null,'B'),'NORTE','2024-03-15','2024-03-15',?,?)",
                 id, QString(tipo), origem, pago, QString("P2024-03-15 ") + hora});
        };
        lanca(titulo, "4", {}, valor);
        if (tarifa == 0) return;
        lanca(tarifa, "3", titulo, 2);
        lanca(tarifa + 1, "4", titulo, 5);
    };
    // The second was settled by hand with all that the client paid, but the bank kept its fee. So was the fifth, only
    // with its value.
    paga(1, "11:00:00", 11);
    // The 105 are the 100 of the title and the 5 of interest in one sum. From the other end only
    // fee 23 is still wanted; interest 24 would count the 5 twice.
    paga(2, "11:00:00", 0, 105);
    paga(3, "11:00:00", 31);
    paga(4, "11:00:00", 43);
    paga(5, "11:00:00", 0);
    paga(6, "10:00:00", 61);
    paga(7, "10:00:00", 71);
    // One end has archived these.
    const auto arquiva = [](int titulo) {
        // Matches the title itself and the rows that hang on it, so the fee and the interest are
        // archived with it.
        MoveRegistros({.Origem = "recpag", .Destino = "hstconta", .Condicao = {"? in (id_titulo,id_origem)", titulo}});
    };
    paga(8, "11:00:00", 81);
    paga(9, "11:00:00", 91);
    arquiva(8);
    Entra("NORTE");
    paga(1, "10:00:00", 13);
    paga(2, "10:00:00", 23);
    paga(3, "10:00:00", 0);
    // Both know these: the title was paid again.
    paga(4, "10:00:00", 43);
    // The head office has title 5 with its bare 100, so both fee 53 and interest 54 are missing
    // there and are taken from here.
    paga(5, "10:00:00", 53);
    // The case of title 2 with the ends changed: the later payment of 105 contains the interest,
    // so fee 61 stays and interest 62 goes.
    paga(6, "11:00:00", 0, 105);
    paga(7, "11:00:00", 0);
    paga(8, "10:00:00", 83);
    paga(9, "10:00:00", 93);
    // For title 8 the head office has archived the version that stays, for title 9 the branch has
    // archived the one that gives way.
    arquiva(9);
    // One end took these payments back.
    robo.Tolera("Títulos mudados nas duas instalações");
    const auto estorna = [](int titulo) {
        Sql(
            {"update recpag set tipo='2',datapagamento=null,valorreal=0,situacao='A2024-03-15 12:00:00' where "
             "id_titulo=?",
             titulo});
    };
    // Both ends take a payment back at 12 o'clock, the branch that of title 20 and the head office
    // that of title 21. The fee and interest of the end that did so remain, 201 and 202, and 213
    // and 214, even though title 21 was paid an hour later at the branch.
    paga(20, "11:00:00", 201);
    estorna(20);
    paga(21, "11:00:00", 211);
    Entra("MATRIZ");
    paga(20, "10:00:00", 203);
    paga(21, "10:00:00", 213);
    estorna(21);
    Entra("NORTE");
    const auto linhas = [] {
        // Reads the linked rows of both tables, so it does not matter at which end a title was
        // archived.
        return Linhas(
            "select id_titulo from recpag where vinculo='B' union all select id_titulo from hstconta where "
            "vinculo='B' order by 1");
    };
    const auto ficam = ElementsAre("11", "12", "23", "31", "32", "43", "44", "53", "54", "61", "71", "72", "81", "82",
                                   "91", "92", "201", "202", "213", "214");
    EnviaDaFilial();
    // The second receipt must neither add a fee again nor remove one that was kept.
    for (int vez = 0; vez < 2; ++vez) {
        RecebeNaMatriz({"NORTE"});
        EXPECT_THAT(linhas(), ficam);
    }
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(linhas(), ficam);
}

/// The client still owes the bank all of a title that it credited ahead of the due date.
TEST_F(Troca, WhatIsInCustodyIsSoAtBothEnds) {
    // Records the fact that the bank credited title 1, with the day and the value of the credit.
    const auto credita = [](TData dia, TMoeda valor) {
        const TFatoDeTitulo credito{.Titulo = 1, .Fato = TFato::Custodia, .Data = dia, .Valor = valor};
        TTransacaoDeTitulos transacao;
        AnotaFatos(transacao, {&credito, 1});
        transacao.Confirma();
    };
    credita({2024, 3, 4}, 90);  // which was undone since
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,empresa,tipo,datadocumento,datapagamento,valorprevisto,valorreal) values "
        "(1,'NORTE','4','2024-03-02','2024-03-10',100,95),(2,'NORTE','4','2024-03-02','2024-03-10',100,95)");
    credita({2024, 3, 10}, 95);
    EnviaDaFilial();
    for (int vez = 0; vez < 2; ++vez) {
        RecebeNaMatriz({"NORTE"});
        // Asks with the day and the value of the branch's payment, so the head office's older
        // credit of 90 cannot answer for it.
        EXPECT_TRUE(EmCustodia(1, {2024, 3, 10}, 95));
        // The older credit and the new one. A third would mean that the second receipt had
        // recorded the branch's credit again.
        EXPECT_EQ(Valor("select count(*) from fatotitulo where fato='C'"), "2");
    }
}

/// The head office corrected what had been paid and posted the rest, while the branch corrected the account.
TEST_F(Troca, ACorrectedPaymentThatGivesWayIsNamed) {
    Entra("NORTE");
    // The rows get a moment of 10 March, long before the corrections below, and the exchange that
    // follows makes the payments known to both ends.
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,cliente,datadocumento,datavencimento,valorprevisto,"
        "datapagamento,valorreal,clienteconta,situacao,datahoraatualizado) select seq,'NORTE','4',seq,'LUZ',"
        "'2024-03-02','2024-03-02',100,'2024-03-10',100,'CAIXA','P2024-03-10 10:00:00','2024-03-10 10:00:00' from "
        "seq_1_to_2");
    Sobe();
    Desce({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste, {16, 0, 0});
    Entra("MATRIZ");
    Sql({"update recpag set valorreal=30,? where documento=1", MomentoDaAlteracao});
    Sql({"update recpag set cliente='OUTRO',? where documento=2", MomentoDaAlteracao});
    FixaRelogio(HojeDoTeste, {17, 0, 0});
    Entra("NORTE");
    // Changes both documents an hour after the head office's corrections, so the branch's version
    // of the whole title wins and takes the 30 and the new client away.
    Sql({"update recpag set documento=concat(documento,'A'),?", MomentoDaAlteracao});
    EnviaDaFilial();
    // The titles are called by the documents that stay, 1A and 2A. The client is mentioned for the
    // second alone, where the version that gave way had another one.
    robo.Ok(
        "[1A] de [LUZ] ficou como na outra: pago em 10/03/2024 com 100,00 na conta CAIXA. Aqui estava pago em "
        "10/03/2024 com 30,00 na conta CAIXA.\n\n"
        "[2A] de [LUZ] ficou como na outra: pago em 10/03/2024 com 100,00 na conta CAIXA. Aqui estava pago em "
        "10/03/2024 com 100,00 na conta CAIXA, no nome de [OUTRO].");
    RecebeNaMatriz({"NORTE"});
}

/// The branch's package had gone up with the payment, but nobody fetched the head office's that evening.
TEST_F(Troca, ACorrectedPaymentIsNamedAfterHalfAnExchangeToo) {
    LancaNosDois();
    Sobe();
    Desce({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste, {16, 0, 0});
    Sql("insert into recpag (id_titulo,empresa,tipo,documento,cliente,datadocumento,datavencimento,valorprevisto,"
        "datapagamento,valorreal,situacao,datahoraatualizado) values (11,'NORTE','4','A','LUZ','2024-03-02',"
        "'2024-03-02',100,curdate(),100,concat('P',now()),now())");
    // The payment goes up, but no package comes down after it, so the branch has no sign yet that
    // the head office knows of it.
    Sobe();
    FixaRelogio(HojeDoTeste + 1, {10, 0, 0});
    Sql({"update recpag set valorreal=30,? where id_titulo=11", MomentoDaAlteracao});
    FixaRelogio(HojeDoTeste + 1, {14, 0, 0});
    Entra("NORTE");
    // Four hours after the head office's correction, so the branch's 100 stays and the 30 gives
    // way.
    Sql({"update recpag set documento='B',? where id_titulo=11", MomentoDaAlteracao});
    EnviaDaFilial();
    robo.Ok("Aqui estava pago em 15/03/2024 com 30,00");
    RecebeNaMatriz({"NORTE"});
}

/// Both ends were told of one payment of another value than was due, and each made something else of the difference:
/// the client would be billed what he does not owe, or never what he owes.
TEST_F(Troca, WhatOneEndMadeOfADifferenceIsNamedIfItGivesWay) {
    const auto edita = [](int titulo, const TSql& edicao) {
        Sql({"update recpag set ?,? where id_titulo=?", edicao, MomentoDaAlteracao, titulo});
    };
    const auto paga = [&](int titulo, int valor) {
        edita(titulo, {"tipo='4',datapagamento='2024-03-15',valorreal=?", valor});
    };
    // Posts the difference under the id titulo+10, linked by 'S': type 2 for what the client still
    // owes, type 1 for what he gets back. Both ends make the same id for the same title, so 14 at
    // one end is 14 at the other.
    const auto lancaDiferenca = [](int titulo, int valor, const char* tipo) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto,"
             "id_origem,vinculo,datahoraatualizado) values (?,?,'NORTE',?,'D','ACME','2024-03-15',?,?,'S',now())",
             titulo + 10, titulo + 10, QString(tipo), valor, titulo});
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto) select "
        "seq,seq,'NORTE','2',seq,'ACME','2024-03-02',100 from seq_1_to_4");
    Sobe();
    Desce({"Movimento Financeiro"});

    FixaRelogio(HojeDoTeste, {16, 0, 0});
    Entra("MATRIZ");
    // The client still owes 70.
    paga(1, 30), lancaDiferenca(1, 70, "2");
    // He was told that he owes 30, or 130.
    edita(2, "valorprevisto=30");
    edita(3, "valorprevisto=130");
    // The same at both ends.
    paga(4, 30), lancaDiferenca(4, 70, "2");

    FixaRelogio(HojeDoTeste, {17, 0, 0});
    Entra("NORTE");
    // The rest was given up.
    paga(1, 30);
    // The branch takes the 30 as a part of 100 and posts 70, whereas the head office had lowered
    // the title to 30, with nothing left to pay.
    paga(2, 30), lancaDiferenca(2, 70, "2");
    // The branch sees 30 too much in 130, while for the head office 130 was just what was due.
    paga(3, 130), lancaDiferenca(3, 30, "1");
    paga(4, 30), lancaDiferenca(4, 70, "2");

    robo.Tolera("Títulos mudados nas duas instalações");
    Sobe();
    const QString vistas = robo.Vistas().join('\n');
    // The three whose difference was treated unlike must be named. The fourth, with 30 paid and 70
    // posted at both ends, must not.
    for (const char* titulo : {"[1] de [ACME]", "[2] de [ACME]", "[3] de [ACME]"}) EXPECT_THAT(vistas, Tem(titulo));
    EXPECT_THAT(vistas, testing::Not(Tem("[4] de [ACME]")));
}

/// Nobody did anything to these at the other end since it heard of them.
TEST_F(Troca, WhatOnlyOneEndDidIsNoConflict) {
    const auto edita = [](const TSql& edicao, int titulo) {
        Sql({"update recpag set ?,? where id_titulo=?", edicao, MomentoDaAlteracao, titulo});
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto) select "
        "seq,seq,'NORTE','2',seq,'ACME','2024-03-02',100 from seq_1_to_2");
    Sobe();
    Desce({"Movimento Financeiro"});

    // A split that the branch undoes before it fetches the head office's package.
    FixaRelogio(HojeDoTeste, {16, 0, 0});
    // A split written by hand: title 1 is settled under DT-1, and title 3 is its one part, of the
    // full 100.
    edita("tipo='4',tipolancamento='DISTRIBUIDO',datapagamento='2024-03-15',valorreal=100,documentoauxiliar='DT-1{M}'",
          1);
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,tipolancamento,documento,cliente,datadocumento,"
        "valorprevisto,documentoauxiliar,datahoraatualizado) values (3,3,'NORTE','2','DISTRIBUIDOR','3','ACME',"
        "'2024-03-15',100,'DT-1',now())");
    Sobe();
    // This package contains the split that the branch is about to undo.
    EnviaDaMatriz({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste, {17, 0, 0});
    Entra("NORTE");
    {
        TTransacaoDeTitulos transacao;
        // Undoes the split an hour later, before that package is fetched.
        DevolveOrigens(transacao, {1});
        AnotaExclusao(transacao, std::vector<qint64>{3});
        Sql("delete from recpag where id_titulo=3");
        transacao.Confirma();
    }
    // The old split must not return and nothing is announced to robo: the head office merely sends
    // back what it had been given.
    RecebeNoNorte();
    Sobe();
    Desce({"Movimento Financeiro"});

    // Each end in turn, while the branch's clerk types the day as the period.
    for (int dia = 1; dia <= 3; ++dia) {
        FixaRelogio(HojeDoTeste + dia, {10, 0, 0});
        // The branch changes the title on the first and third day and the head office on the
        // second, to 101, 102 and 103.
        Entra(dia == 2 ? "MATRIZ" : "NORTE");
        edita({"valorprevisto=100+?", dia}, 2);
        FixaRelogio(HojeDoTeste + dia, {18, 0, 0});
        // The period is the single day. The exchange must still see that the change of the day
        // before came from the other end and was already known.
        const TEscopo hoje{"NORTE", HojeDoTeste + dia, HojeDoTeste + dia};
        Entra("NORTE");
        FilialEnviarMatriz(hoje);
        Entra("MATRIZ");
        // The one message expected is that of success, so a report of a conflict would fail the
        // test.
        robo.Ok(SucessoNaMatriz);
        MatrizReceberFilial(hoje, {"NORTE"});
        MatrizEnviarFilial({"MATRIZ", hoje.Inicio, hoje.Fim}, {"Movimento Financeiro"});
        RecebeNoNorte();
    }
}

/// A bill is open at both ends until the evening, and each clerk paid it when due, from the account that it names:
/// the supplier got the money twice. A client who pays is told of at both ends, and pays once.
TEST_F(Troca, ABillThatEachEndPaidIsNamed) {
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datavencimento,"
        "valorprevisto,clienteconta,situacao,datahoraatualizado) values "
        "(1,1,'NORTE','1','COELBA','P11','2024-03-02','2024-03-12',660.27,'BANCO','A2024-03-02 10:00:00',"
        "'2024-03-02 10:00:00')");
    // The account that the bill names is entered as active at both ends.
    Sql("insert into conta (clienteconta,ativa) values ('BANCO','S')");
    Entra("NORTE");
    Sql("insert into conta (clienteconta,ativa) values ('BANCO','S')");
    FixaRelogio({2024, 3, 11}, {18, 0, 0});
    // Brings the bill down while it is open, so each end can pay it without knowing of the other.
    Desce({"Movimento Financeiro"});
    // The two payments have the same day, value and account, and differ in their hour alone. For a
    // title to receive that would pass as one payment told at both ends; for a bill it has to be
    // named.
    for (const auto& [onde, hora] : {std::pair("MATRIZ", 10), {"NORTE", 11}}) {
        Entra(onde);
        FixaRelogio({2024, 3, 12}, {hora, 0, 0});
        Sql({"update recpag set tipo='3',datapagamento='2024-03-12',valorreal=valorprevisto,? where id_titulo=1",
             MomentoDaAlteracao});
    }
    robo.Ok("P11");
    Noite(12);
}

/// The branch paid it, and both ends knew. Then each one corrected its date.
TEST_F(Troca, ABillThatOneEndPaidIsNotToldAsPaidTwice) {
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,cliente,documento,datadocumento,datavencimento,"
        "valorprevisto,situacao,datahoraatualizado) values (1,1,'NORTE','1','COELBA','P11','2024-03-02','2024-03-12',"
        "660.27,'A2024-03-02 10:00:00','2024-03-02 10:00:00')");
    FixaRelogio({2024, 3, 11}, {18, 0, 0});
    Desce({"Movimento Financeiro"});
    FixaRelogio({2024, 3, 12}, {10, 0, 0});
    // The branch alone pays the bill, and that evening's exchange tells the head office.
    Sql({"update recpag set tipo='3',datapagamento='2024-03-12',valorreal=valorprevisto,? where id_titulo=1",
         MomentoDaAlteracao});
    Noite(12);
    for (const auto& [onde, hora] : {std::pair("MATRIZ", 10), {"NORTE", 11}}) {
        Entra(onde);
        FixaRelogio({2024, 3, 13}, {hora, 0, 0});
        // Both ends now have a changed title of type 3, as after a double payment, but the payment
        // in it is the one that both knew. No message is announced for the evening that follows.
        Sql({"update recpag set datadocumento='2024-03-03',? where id_titulo=1", MomentoDaAlteracao});
    }
    Noite(13);
}

}  // namespace
}  // namespace torvic
