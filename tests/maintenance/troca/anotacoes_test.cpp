/*
 * Checks what survives when head office and a branch change the same title between two exchanges
 * of packages. Entra chooses the end to work at, Sobe takes the branch's changes to head office
 * and Desce brings head office's back. FixaRelogio sets the clock before each change, because the
 * times written with the changes help decide which one stays. Notes kept by LembraAnotacoes are
 * settled column by column, apart from the version of the title that wins. Most tests end by
 * comparing both ends.
 */
#include "common/titulos/anotacoes.h"
#include "common/titulos/carimbo.h"
#include "db/acesso/comandos.h"
#include "maintenance/troca/troca.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

/// The head office issued one for a title of the branch, whose own first order has the same number.
TEST_F(Troca, EachEndKeepsTheServiceOrderThatItIssued) {
    // Writes a title, its service order and one item, all under the same order number. The plate
    // repeats the document and the value differs, so the rows show later which order belongs to
    // which title.
    const auto emite = [](int titulo, const char* documento, int valor) {
        Sql(
            {"insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,documentoauxiliar) values "
             "(?,?,'NORTE','2',?,'2024-03-02','OS-00000001/a0')",
             titulo, titulo, QString(documento)});
        Sql({"insert into os (empresa,numero,data,placa) values ('NORTE','OS-00000001/a0','2024-03-02',?)",
             QString(documento)});
        Sql(
            {"insert into osdet (empresa,numero,data,codigo,total) values "
             "('NORTE','OS-00000001/a0','2024-03-02','S',?)",
             valor});
    };
    emite(1, "NF1", 10);
    // Another company's order has that number, too.
    Sql("insert into osdet (empresa,numero,total) values ('SEDE','OS-00000001/a0',30)");
    // Before this the rows went into head office's database; from here the branch issues its own
    // order under the number already used there.
    Entra("NORTE");
    emite(2, "NF2", 20);
    EnviaDaFilial();
    // The first round meets the clash and reports it. The second receives the same package again
    // and must change nothing. The third brings a newer version of NF1, stamped an hour ahead,
    // which still names the clashing number.
    for (int vez = 0; vez < 3; ++vez) {
        if (vez == 0) robo.Ok("A ordem de serviço [OS-00000001/a0] que esta instalação fez para o título [NF1]");
        if (vez == 2) {
            // The branch had got the other title before that, and corrects it.
            Entra("NORTE");
            Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,documentoauxiliar,"
                "datahoraatualizado) values (1,1,'NORTE','2','NF1','2024-03-02','OS-00000001/a0',now()+interval 1 "
                "hour)");
            EnviaDaFilial();
        }
        RecebeNaMatriz({"NORTE"});
        // If the two orders still shared a number, the join would pair each title with both of
        // them. Exactly two rows, each with its own plate and value, show that they were separated
        // and that the titles follow their orders.
        EXPECT_THAT(Linhas("select t.documento,o.placa,d.total from recpag t join os o on "
                           "o.numero=t.documentoauxiliar join osdet d on d.numero=o.numero and "
                           "d.empresa=o.empresa"),
                    UnorderedElementsAre("NF1|NF1|10", "NF2|NF2|20"));
        EXPECT_EQ(Valor("select total from osdet where empresa='SEDE' and numero='OS-00000001/a0'"), "30");
    }
}

/// Else a remark, or the number of an invoice, would go with the version that gives way.
TEST_F(Troca, WhatOneEndNotesOnATitleStaysWhateverTheOtherDoesToIt) {
    // The exchange runs at 18:00, after all of the day's changes. The flag decides whether head
    // office sends before or after it has received the branch's package, and the result must not
    // depend on that.
    const auto trocam = [&](int quando, bool matrizAntes = false) {
        FixaRelogio(HojeDoTeste + quando, {18, 0, 0});
        const auto desce = [&] { Desce({"Movimento Financeiro"}); };
        if (matrizAntes) desce();
        Sobe();
        if (!matrizAntes) desce();
    };
    int dia = 0;
    // The update and the notes share one transaction, so a note cannot be stored without the value
    // it describes.
    const auto anota = [&](const char* onde, int hora, const QString& coluna, const char* texto) {
        Entra(onde);
        FixaRelogio(HojeDoTeste + dia, {hora, 0, 0});
        TTransacaoDeTitulos transacao;
        // The last placeholder is 1 for custoprincipal, which widens the update to the linked rows
        // 7 to 12 as well. Other columns change just titles 1 to 6.
        Sql({"update recpag set ?=?,? where id_titulo<=6 or ?", Identificador(coluna), QString(texto),
             MomentoDoBoleto(), int{coluna == "custoprincipal"}});
        for (int titulo = 1; titulo <= 6; ++titulo) LembraAnotacoes(transacao, titulo, {coluna});
        transacao.Confirma();
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,datavencimento,valorprevisto,"
        "historico) select seq,seq,'NORTE','2',seq,'2024-03-02','2024-04-02',100,'x' from seq_1_to_6");
    // What was posted with a title is of its centre.
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,id_origem,vinculo) select "
        "6+seq,6+seq,'NORTE','4','J','2024-03-02',seq,'D' from seq_1_to_6");
    // An exchange dated the day before gives both ends the same titles, so later differences come
    // from the edits below.
    trocam(-1);
    for (const bool matrizAntes : {false, true}) {
        dia = matrizAntes ? 1 : 0;
        // Both ends write nf, the branch at 10:00 and head office at 11:00, so the later one must
        // win: 77 on the first day and 78 on the second.
        anota("NORTE", 10, "nf", matrizAntes ? "79" : "78");
        anota("MATRIZ", 11, "nf", matrizAntes ? "78" : "77");
        // An emptied text is a note too: the blank has to replace the 'x' at the other end and not
        // be taken for missing data.
        anota("NORTE", 12, "historico", "");
        anota("MATRIZ", 12, "custoprincipal", matrizAntes ? "B" : "A");
        const TSql edicoes[] = {
            {"datavencimento=?", HojeDoTeste + 40 + dia},
            {"numerodocumento=?", 101 + dia},
            {"tipo='4',datapagamento=?,valorreal=100", HojeDoTeste + dia},
        };
        // Titles 1, 3 and 5 are edited at head office and 2, 4 and 6 at the branch; the first
        // three at 9:00, before the notes, and the rest at 14:00, after them. Each kind of edit
        // thus happens once at each end, for example the due date on title 1 at 9:00 and on title
        // 4 at 14:00.
        for (int i = 0; i < 6; ++i) {
            Entra(i % 2 ? "NORTE" : "MATRIZ");
            FixaRelogio(HojeDoTeste + dia, {i < 3 ? 9 : 14, 0, 0});
            Sql({"update recpag set ?,? where id_titulo=?", edicoes[i % 3],
                 i % 3 == 1 ? MomentoDoBoleto() : MomentoDaAlteracao, i + 1});
        }
        trocam(dia, matrizAntes);
        for (const char* onde : {"MATRIZ", "NORTE"}) {
            Entra(onde);
            EXPECT_THAT(Linhas("select distinct nf,historico from recpag where id_titulo<=6"),
                        ElementsAre(matrizAntes ? "78|" : "77|"));
            EXPECT_THAT(Linhas("select distinct custoprincipal from recpag"), ElementsAre(matrizAntes ? "B" : "A"));
            // Titles 1 and 4 share the new due date and the others keep the old one, giving two
            // distinct dates. Titles 2 and 5 have a number and 3 and 6 a payment, so no edit was
            // lost to a note.
            EXPECT_EQ(Linhas("select count(distinct datavencimento),count(numerodocumento),count(datapagamento) from "
                             "recpag where id_titulo<=6"),
                      QStringList{"2|2|2"});
        }
    }
}

/// Or the service would be invoiced again, or the client lose the discount that he was given.
TEST_F(Troca, ACorrectionAtOneEndAndAServiceOrderIssuedAtTheOtherBothStay) {
    const auto trocam = [&](int dia) {
        FixaRelogio(HojeDoTeste + dia, {18, 0, 0});
        Sobe();
        Desce({"Movimento Financeiro"});
    };
    // The order number is written with MomentoDoBoleto and the discount with MomentoDaAlteracao.
    // The two kinds of time let the order and the discount be merged instead of one version
    // replacing the other.
    const auto fatura = [](int titulo) {
        Sql({"update recpag set documentoauxiliar=concat('OS-',id_titulo),? where id_titulo=?", MomentoDoBoleto(),
             titulo});
    };
    const auto desconta = [](int titulo) {
        Sql({"update recpag set valorprevisto=90,? where id_titulo=?", MomentoDaAlteracao, titulo});
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,valorprevisto) select "
        "seq,seq,'NORTE','2',seq,'2024-03-02',100 from seq_1_to_4");
    trocam(-1);
    // In each pass a title gets its order at one end and its discount at the other, at the same
    // hour, and the roles are swapped between the two titles. Neither end is simply the later one.
    for (const auto& [hora, naMatriz, naFilial] : {std::tuple(10, 1, 2), {15, 3, 4}}) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Entra("MATRIZ");
        fatura(naMatriz), desconta(naFilial);
        Entra("NORTE");
        fatura(naFilial), desconta(naMatriz);
    }
    // The second exchange, a day later with no new edits, must not undo what the first one merged.
    for (int dia = 0; dia < 2; ++dia) trocam(dia);
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_THAT(Linhas("select documentoauxiliar,valorprevisto from recpag order by id_titulo"),
                    ElementsAre("OS-1|90", "OS-2|90", "OS-3|90", "OS-4|90"));
    }
}

/// It counts as written before the last package that came in from any branch, and one of them is closed for the winter.
TEST_F(Troca, WhatIsNotedOnATitleOfLongAgoTravelsToo) {
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        // Records a package received from SUL in December, later than the October date of the
        // titles. A cut-off taken from that arrival would skip them.
        Sql("insert into renome (campo,antigo,novo,momento) values ('chegou','SUL','','2023-12-01 18:00')");
        Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,datahoraatualizado) select "
            "seq,seq,'NORTE','2',seq,'2023-10-02','2023-10-02' from seq_1_to_2");
        // Each end notes on a different title. Head office must therefore hold both after Sobe,
        // and the branch both after Desce.
        const int titulo = QString(onde) == "NORTE" ? 1 : 2;
        TTransacaoDeTitulos transacao;
        Sql({"update recpag set nf='77',documentoauxiliar='OS-1',? where id_titulo=?", MomentoDoBoleto(), titulo});
        LembraAnotacoes(transacao, titulo, {"nf", OrdemDaNota});
        transacao.Confirma();
    }
    Sobe();
    EXPECT_THAT(Linhas("select nf,documentoauxiliar from recpag"), ElementsAre("77|OS-1", "77|OS-1"));
    Desce({"Movimento Financeiro"});
    EXPECT_THAT(Linhas("select nf,documentoauxiliar from recpag"), ElementsAre("77|OS-1", "77|OS-1"));
}

TEST_F(Troca, AnOlderBranchMayNoteAnewWhatWasNotedHere) {
    const auto recebe = [&] {
        Entra("NORTE");
        EnviaDaFilial();
        // Strips the identities from the branch's package, as an older branch would send it, so
        // the title has to be matched without them.
        TiraAsIdentidades("Norte.zip");
        RecebeNaMatriz({"NORTE"});
    };
    const auto anota = [](int hora, const char* nf, bool lembra) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        TTransacaoDeTitulos transacao;
        // With lembra false the branch changes nf as an ordinary edit and remembers no note, the
        // way an older program would. There is a single title, so no condition is needed.
        Sql({"update recpag set nf=?,?", QString(nf), lembra ? MomentoDoBoleto() : MomentoDaAlteracao});
        if (lembra) LembraAnotacoes(transacao, LeSql("select id_titulo from recpag").Valor().Inteiro(), {"nf"});
        transacao.Confirma();
    };
    Entra("NORTE");
    Sql("insert into recpag (id_recpag,empresa,tipo,documento,cliente,datadocumento,valorprevisto) values "
        "(1,'NORTE','2','A','ACME','2024-03-02',100)");
    recebe();
    anota(8, "77", true);
    EnviaDaMatriz({"Movimento Financeiro"});
    Entra("NORTE");
    // Head office's note of 8:00 has reached the branch, which then writes 78 at 10:00. The
    // remembered 77 must not be put back over this later edit, although nothing marks the edit as
    // a note.
    anota(10, "78", false);
    FixaRelogio(HojeDoTeste, {11, 0, 0});
    recebe();
    EXPECT_THAT(Linhas("select nf from recpag"), ElementsAre("78"));
}

/// Or nobody at the other end could ever correct them.
TEST_F(Troca, WhatWasNotedWhileAClockWasAheadGivesWayToALaterNote) {
    const auto anota = [](const TDataHora& quando, const char* nf) {
        FixaRelogio(quando.Data, quando.Hora);
        TTransacaoDeTitulos transacao;
        Sql({"update recpag set nf=?,?", QString(nf), MomentoDoBoleto()});
        LembraAnotacoes(transacao, 1, {"nf"});
        transacao.Confirma();
    };
    const auto trocam = [&](int hora) {
        FixaRelogio(HojeDoTeste, {hora, 0, 0});
        Sobe();
        Desce({"Movimento Financeiro"});
    };
    Entra("NORTE");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento) values "
        "(1,1,'NORTE','2','A','2024-03-02')");
    trocam(8);
    Entra("MATRIZ");
    // The note is dated a year ahead and spreads to both ends in the next exchange. Compared by
    // time alone it would beat each correction made before that date, including the 78 written at
    // 11:00 today.
    anota({HojeDoTeste + 365, {9, 0}}, "77");
    trocam(10);
    anota({HojeDoTeste, {11, 0}}, "78");
    trocam(12);
    for (const char* onde : {"MATRIZ", "NORTE"}) {
        Entra(onde);
        EXPECT_THAT(Linhas("select nf from recpag"), ElementsAre("78"));
    }
}

/// The branch was opened by a clock that is an hour ahead, and then received nothing for a month.
TEST_F(Troca, ANoteTakesNoCorrectionBackOfWhichTheBranchHasNotHeard) {
    // The branch's opening is recorded at 9:00 by its fast clock, while head office enters the
    // title at 8:10 by the right one. The title therefore looks older than the branch itself.
    FixaRelogio(HojeDoTeste, {9, 0, 0});
    Entra("NORTE");
    Sql("insert into renome (campo,antigo,novo,momento) values ('aberta','NORTE','',now())");
    FixaRelogio(HojeDoTeste, {8, 10, 0});
    Entra("MATRIZ");
    Sql("insert into recpag (id_titulo,id_recpag,empresa,tipo,documento,datadocumento,valorprevisto) values "
        "(1,1,'NORTE','2','A','2024-03-02',100)");
    Desce({"Movimento Financeiro"});
    FixaRelogio(HojeDoTeste + 1);
    Entra("MATRIZ");
    // This correction to 150 is not sent, so the branch still holds 100 when it adds its note 34
    // days later.
    Sql({"update recpag set valorprevisto=150,?", MomentoDaAlteracao});
    FixaRelogio(HojeDoTeste + 35);
    Entra("NORTE");
    TTransacaoDeTitulos transacao;
    Sql({"update recpag set nf='77',?", MomentoDoBoleto()});
    LembraAnotacoes(transacao, 1, {"nf"});
    transacao.Confirma();
    Sobe();
    // The note arrives with a more recent time than the correction, yet it must bring nf alone.
    // Taking the branch's whole version would turn 150 back into 100.
    EXPECT_THAT(Linhas("select valorprevisto,nf from recpag"), ElementsAre("150|77"));
}

}  // namespace
}  // namespace torvic
