/*
 * Checks the moving and replacing of rows between two tables whose columns differ in order, case
 * and number. The same tests run on InnoDB and on MyISAM; the latter has no rollback, so whatever
 * undoes a half-done move there can't rest on the transaction. Failures are provoked at the
 * awkward moments: a refused insert, a killed session, a cancel, a concurrent update. After each,
 * the tests read both tables back to see that no row was lost or doubled.
 */
#include "db/acesso/traslado.h"

#include <gmock/gmock.h>

#include <QTest>

#include "platform/sql/transacao.h"
#include "platform/widgets/form.h"
#include "platform/widgets/progresso/gauge.h"
#include "platform/widgets/progresso/trabalho_longo.h"
#include "support/banco.h"
#include "support/consultas.h"
#include "support/gestos.h"
#include "support/servidor.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Traslado : public TTesteComBanco, public testing::WithParamInterface<const char*> {
protected:
    Traslado() {
        const TSql motor = Identificador(GetParam());
        Sql(
            {"create table ativa (recno int auto_increment primary key, nome varchar(9), valor int, so_aqui int) "
             "engine=?",
             motor});
        // Nota exists here alone and so_aqui in the source alone, so columns must be paired by
        // name, without regard to case. The unique key on NOME is what makes inserts fail in the
        // tests below.
        Sql(
            {"create table antiga (recno int auto_increment primary key, Valor int, nota varchar(9), NOME varchar(9) "
             "unique) engine=?",
             motor});
        Sql("insert into ativa (nome, valor) values ('A', 1), ('B', 2), ('C', 3), ('D', 4)");
        Sql("insert into antiga (nome, valor) values ('X', 8), ('Y', 9)");
    }

    static QStringList Linhas(const char* tabela) {
        return TextosDasLinhas(
            TcDb->Rede.Consulta({"select nome, valor from ? order by recno", Identificador(tabela)}));
    }
};

INSTANTIATE_TEST_SUITE_P(Engines, Traslado, testing::Values("InnoDB", "MyISAM"));

TEST_P(Traslado, MovesTheChosenRowsByColumnName) {
    // The condition reads the destination, which the move itself changes. At first min(valor)/2 is
    // 8/2=4, which picks A with 1 and C with 3. Once they are copied it is 1/2=0.5 and picks
    // nobody, so the delete must go by the rows chosen at the start and not ask again.
    const auto movidos = MoveRegistros({.Origem = "ativa",
                                        .Destino = "antiga",
                                        .Condicao = "valor<>2 and valor<(select min(valor)/2 from antiga)",
                                        .Trocas = {{"Nota", "concat(nome,'!')"}}});
    EXPECT_EQ(movidos.Linhas, 2);
    EXPECT_THAT(Linhas("ativa"), ElementsAre("B|2", "D|4"));
    EXPECT_THAT(Linhas("antiga"), ElementsAre("X|8", "Y|9", "A|1", "C|3"));
    // The recno handed back is the one that the first moved row received in the destination.
    EXPECT_EQ(Valor({"select nota from antiga where recno=?", movidos.Recno}), "A!");
    EXPECT_EQ(MoveRegistros({.Origem = "ativa", .Destino = "antiga", .Condicao = "valor>9"}).Linhas, 0);
}

TEST_P(Traslado, AFailedInsertLeavesBothTablesAsTheyWere) {
    // The third row now collides with the X already there, after A and B could have gone in. On
    // MyISAM these have to be taken out again by other means than a rollback, and the replacement
    // must also leave Y in place.
    Sql("update ativa set nome='X' where nome='C'");
    const TTraslado todas{.Origem = "ativa", .Destino = "antiga"};
    EXPECT_THROW(MoveRegistros(todas), TErroSql);
    EXPECT_THROW(SubstituiRegistros(todas, "nome='Y'"), TErroSql);
    EXPECT_THAT(Linhas("ativa"), ElementsAre("A|1", "B|2", "X|3", "D|4"));
    EXPECT_THAT(Linhas("antiga"), ElementsAre("X|8", "Y|9"));
}

TEST_P(Traslado, ReplacingKeepsTheSourceAndTheNewRowsThatMeetTheOldCondition) {
    TTransacao transacao(TcDb->Rede);
    // The old condition removes X, whose 8 is below 9, and spares Y. The new C and D also have
    // values below 9, so a delete that ran by condition after the copy would take them too.
    SubstituiRegistros({.Origem = "ativa", .Destino = "antiga", .Condicao = "valor>2"}, "valor<9");
    transacao.Confirma();
    EXPECT_THAT(Linhas("antiga"), ElementsAre("Y|9", "C|3", "D|4"));
    EXPECT_EQ(Linhas("ativa").size(), 4);
}

TEST_P(Traslado, WhoeverReplacesARowOfHisIdentityGetsItsPlace) {
    // These get recno 3 to 6. V, Z, z2 and X are to be replaced. D has V's value of 4 and inherits
    // recno 3, while A finds nobody with its 1 and gets a new number, like B and C.
    Sql("insert into antiga (nome, valor) values ('V', 4), ('W', 2), ('Z', 3), ('z2', 3)");
    SubstituiRegistros({.Origem = "ativa", .Destino = "antiga", .Identidade = "valor"}, "valor in (3,4,8)");
    // B's place is still taken, and two had C's identity.
    EXPECT_THAT(TextosDasLinhas(TcDb->Rede.Consulta("select nome,recno<=6 from antiga order by nome")),
                ElementsAre("A|0", "B|0", "C|0", "D|1", "W|1", "Y|1"));
    EXPECT_EQ(Valor("select recno from antiga where nome='D'"), "3");
}

TEST_P(Traslado, OfThoseWithAnIdentityOnlyWhoeverChangedIsWrittenAnew) {
    Sql("alter table antiga drop key nome");
    Sql("create table nova like antiga");
    Sql("insert into antiga (nome, valor, nota) values ('Ana', 1, null), ('Beto', 2, 'x'), ('Caio', 3, ''), "
        "('Davi', 4, 'y')");
    // The same people in reverse order. Ana and Davi are equal, null included; BETO differs in
    // case alone and Caio in null against empty text, and both differences count as changes.
    Sql("insert into nova (nome, valor, nota) values ('Davi', 4, 'y'), ('Caio', 3, null), ('BETO', 2, 'x'), "
        "('Ana', 1, null)");
    Sql("create trigger apagada before delete on antiga for each row set @apagadas=concat_ws(',',@apagadas,old.nome)");
    // The coalesce is needed because a null would make group_concat leave the whole row out.
    const TSql agora = "select group_concat(recno,nome,valor,coalesce(nota,'-') order by recno) from antiga";
    SubstituiRegistros({.Origem = "nova", .Destino = "antiga", .Identidade = "valor"}, "valor<5");
    EXPECT_EQ(Valor(agora), "1X8-,2Y9-,3Ana1-,4BETO2x,5Caio3-,6Davi4y");
    if (GetParam() == std::string_view("InnoDB")) EXPECT_EQ(Valor("select @apagadas"), "Beto,Caio");
}

TEST_P(Traslado, ASessionKilledHalfWayLeavesEachRowInOneTable) {
    Sql("insert into ativa (nome, valor) select seq, seq from seq_5_to_25000");
    // Read beforehand, since the session can't be asked for its number by the other connection
    // that kills it.
    const TValor sessao = TcDb->Rede.Valor("select connection_id()");
    EXPECT_THROW(MoveRegistros({.Origem = "ativa",
                                .Destino = "antiga",
                                .Andamento =
                                    [&](qint64, qint64) {
                                        TConexao(ServidorDeTeste()).Executa({"kill ?", sessao});
                                    }}),
                 TErroSql);
    // 25000 rows in ativa and 2 in antiga, with names that don't repeat. A lost row would lower
    // both numbers, and a row present in both tables would raise the first alone.
    EXPECT_EQ(Valor("select concat(count(*),'|',count(distinct nome)) from "
                    "(select nome from ativa union all select nome from antiga) ambas"),
              "25002|25002");
}

TEST_P(Traslado, ACancelBetweenTheCopyAndTheDeleteLeavesEachRowInOneTable) {
    Sql("create trigger lenta before delete on ativa for each row do sleep(0.1)");
    TForm form("Arquivando");
    const TMostrador mostrador{new TGauge, Legenda(), Botao("Cancelar", "cancelar", {})};
    form.Monta({mostrador.Texto, mostrador.Gauge, mostrador.Cancelar});
    Ativa(form);
    {
        TTrabalhoLongo trabalho(mostrador);
        // Queued, so that the key is pressed when the move lets events through and not before it
        // has begun.
        QMetaObject::invokeMethod(
            &form, [&] { QTest::keyClick(form.windowHandle(), Qt::Key_Escape); }, Qt::QueuedConnection);
        EXPECT_THROW(MoveRegistros({.Origem = "ativa", .Destino = "antiga", .Andamento = trabalho.Andamento()}),
                     TAborto);
    }
    // Four rows and two make 6 whether the move was undone or finished; a copy left beside its
    // source would give more.
    EXPECT_EQ(Linhas("ativa").size() + Linhas("antiga").size(), 6);
}

TEST_P(Traslado, NoValueIsCutToFit) {
    Sql("alter table ativa modify nome varchar(20), modify valor double(12,4), add preco double(12,4), add dia "
        "datetime");
    Sql("alter table antiga add preco double(5,2), add dia date");
    // The cases build on each other, as each update changes the same row and keeps the rest. In
    // the first, nine letters, 999.99 and midnight just fit, and so_aqui=0 counts as no loss. Then
    // an hour of the day, a 1 in a column without a counterpart, a fraction in an integer, 1000 in
    // double(5,2), a third decimal and a tenth letter are each reported, in the source's column
    // order.
    const std::pair<TSql, const char*> casos[] = {
        {"nome='NOVE_AQUI',valor=2,preco=999.99,dia='2024-03-15',so_aqui=0", ""},
        {"dia='2024-03-15 10:00',so_aqui=1", "so_aqui,dia"},
        {"dia=null,so_aqui=null,valor=2.5,preco=1000", "valor,preco"},
        {"valor=2,preco=0.125,nome='DEZ_LETRAS'", "nome,preco"},
    };
    for (const auto& [valores, cortadas] : casos) {
        Sql({"update ativa set ? where recno=2", valores});
        EXPECT_EQ(ColunasCortadas({.Origem = "ativa", .Destino = "antiga", .SemPerdas = true}).join(','), cortadas);
    }
    // Row 2 still holds the last case's values and stops the whole move; without it the other
    // three go.
    EXPECT_THROW(MoveRegistros({.Origem = "ativa", .Destino = "antiga"}), TErro);
    EXPECT_EQ(MoveRegistros({.Origem = "ativa", .Destino = "antiga", .Condicao = "recno<>2"}).Linhas, 3);
}

// The second connection writes to the source from within the move's own thread. A lock on the
// whole table, as MyISAM takes, would leave each waiting for the other.
class TrasladoConcorrente : public Traslado {};
INSTANTIATE_TEST_SUITE_P(Engines, TrasladoConcorrente, testing::Values("InnoDB"));

TEST_P(TrasladoConcorrente, ARowThatComesToMatchMeanwhileIsNotDeletedUncopied) {
    Sql("insert into ativa (nome, valor) select seq, 0 from seq_5_to_15000");
    TConexao outra;
    CopiaConexaoRede(outra);
    // D meets the condition only after the rows were chosen. It must stay in the source: a delete
    // by condition would remove it though it was never copied.
    MoveRegistros({.Origem = "ativa", .Destino = "antiga", .Condicao = "valor=0", .Andamento = [&](qint64, qint64) {
                       outra.Executa("update ativa set valor=0 where recno=4");
                   }});
    EXPECT_THAT(Linhas("ativa"), ElementsAre("A|1", "B|2", "C|3", "D|0"));
    EXPECT_THAT(TextosDasLinhas(outra.Consulta("select nome from antiga where nome='D'")), IsEmpty());
}

}  // namespace
}  // namespace torvic
