/*
 * Exercises the functions that send statements to the database and decide what happens when one
 * fails: retry, repair, create the missing table, reopen the session, ask the user, log, show or
 * throw. The tests provoke real failures on a test server, and a scripted robot stands in for the
 * user at the dialogs. What the tests check is the return value or exception, the rows left in the
 * tables and the lines left in the log. An open transaction changes many of the outcomes, since
 * work done before the failure cannot simply be repeated.
 */
#include "db/acesso/comandos.h"

#include <gmock/gmock.h>

#include <QFile>
#include <QScopedValueRollback>

#include "core/estado/variaveis.h"
#include "core/navegacao.h"
#include "db/acesso/datasets.h"
#include "db/acesso/pesquisa.h"
#include "db/acesso/tabelas.h"
#include "db/log.h"
#include "db/relogio.h"
#include "db/schema/declaracao.h"
#include "platform/sql/transacao.h"
#include "platform/widgets/guarda.h"
#include "support/banco.h"
#include "support/robo.h"
#include "support/servidor.h"

namespace torvic {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

class Comandos : public TTesteComBanco {
protected:
    Comandos() {
        // MyISAM matters to several tests: rows stored before an error stay stored, and the rows
        // sit in a .MYD file that can be damaged by hand.
        rede.Executa("create table conta (recno int auto_increment primary key, saldo double) engine=myisam");
    }

    // A session killed from outside is not gone at once, so this waits until the client side
    // notices. Without the wait the next statement might still find the old session alive.
    void DerrubaSessao() {
        TConexao(ServidorDeTeste()).Executa({"kill ?", rede.Valor("select connection_id()")});
        ASSERT_TRUE(EsperaAte([&] { return !rede.Conectada(); }));
    }

    TConexao& rede = TcDb->Rede;
    TRobo robo;
};

TEST_F(Comandos, AFailedStatementIsSentOnceLoggedAndShown) {
    robo.Ok("(ExecutaSql) Duplicate entry");
    // The first row takes recno 1 and stays, as MyISAM undoes nothing; the second row then
    // collides with it. Had the statement been sent again, null would have taken recno 2 and the
    // count would be 2.
    EXPECT_FALSE(ExecutaSql({"insert into conta values (null, 1), (1, ?)", TSegredo{"98765"}}));
    EXPECT_EQ(ContaSql("select count(*) from conta"), 1);
    ASSERT_EQ(LinhasDoLog("Executa Sql Rede").size(), 1);
    EXPECT_TRUE(LinhasDoLog()[0].contains("(1, ***)"));

    EXPECT_FALSE(ExecutaSqlLocal("nonsense"));
    EXPECT_FALSE(ExecutaSqlTmp("nonsense", {.Mostra = false}));
    // The total is the Rede line plus the Tmp line, so the failed local statement has added none.
    // Mostra = false silences the message of the Tmp statement but not its log line.
    EXPECT_EQ(LinhasDoLog().size(), 2);
    EXPECT_EQ(LinhasDoLog("Executa Sql Tmp").size(), 1);
}

TEST_F(Comandos, WhatThePairCannotMendIsLoggedAndThrownInPortuguese) {
    // The cases run in order against the same table. The first leaves the row (1, 1) behind before
    // its second row collides, and the last one edits that row to the value its new constraint
    // forbids. When the session is killed by its own statement the outcome is unknown, hence a
    // text that says the data may have been stored.
    const std::pair<std::function<void()>, const char*> casos[] = {
        {[] { GravaSql("insert into conta values (1, 1), (1, 2)"); }, "essa chave, por isso esta operação não foi"},
        {[] { (void)Existe("conta", "(select 1 union select 2)"); }, "a consulta não foi feita"},
        {[] { (void)Existe("conta", "nada=1"); }, "Falta um campo"},
        {[] { GravaSql("kill connection_id()"); }, "pode ter sido gravada"},
        {[] {
             GravaSql("alter table conta add constraint recusa check (saldo<>7)");
             TDataset conta;
             LeSql(conta, TSelecao{.Tabela = "conta"});
             conta.Edita();
             conta["saldo"] = 7;
             conta.Grava();
         },
         "recusa"},
    };
    for (const auto& [pedido, texto] : casos) EXPECT_THAT(pedido, ThrowsMessage<TErroSql>(HasSubstr(texto)));
    EXPECT_EQ(LeSql("select count(*) from conta").Valor(), 1);
    EXPECT_EQ(LinhasDoLog("Executa Sql Rede").size(), std::ssize(casos));
}

TEST_F(Comandos, ADatasetWhoseReadingWasGivenUpShowsNoAnswerToTheQuestionBefore) {
    TDataset dados;
    LeSql(dados, "select 'ACME' cliente");
    // The dataset still holds the ACME row when the second reading is given up. It must end up
    // closed, or the caller would take the old row for the answer to the new query.
    EXPECT_FALSE(Protege([&] {
        TConexao::Desistiu = true;
        LeSql(dados, "select 'BETA' cliente");
    }));
    EXPECT_FALSE(dados.Aberto());
}

TEST_F(Comandos, AFailureInATransactionIsLoggedAfterTheRollbackButAProbeIsNot) {
    {
        // The log is read after both transactions have closed, because the line is written once
        // the outer one has rolled back. The probe for a missing table fails as well but leaves no
        // line, which is why one is expected and not two.
        const TTransacao externa(rede);
        EXPECT_FALSE(ExisteArquivoMySql(rede, "nada"));
        const TTransacao interna(rede);
        EXPECT_THROW(rede.Executa({"update conta set nada=?", TSegredo{"98765"}}), TErroSql);
    }
    ASSERT_EQ(LinhasDoLog("Executa Sql Rede").size(), 1);
    EXPECT_TRUE(LinhasDoLog()[0].contains("set nada=***\nUnknown column"));
}

TEST_F(Comandos, AMissingTableFailsOnlyWhatWouldHaveBeenStored) {
    EXPECT_TRUE(ExecutaSql("drop table nada"));
    EXPECT_TRUE(ExecutaSql("update nada set a=1"));
    EXPECT_EQ(LinhasDoLog("Executa update").size(), 1);
    // Two answers for three calls: the insert and the count show a message, while ValorSql just
    // returns null. The drop and the update above succeed, since a missing table has nothing to
    // remove or change.
    robo.Ok("(ExecutaSql)").Ok("(ContaSql)");
    EXPECT_FALSE(ExecutaSql("insert into nada values (1)"));
    EXPECT_EQ(ContaSql("select count(*) from nada"), 0);
    EXPECT_TRUE(ValorSql("select 1 from nada").Nulo());
}

TEST_F(Comandos, KnownTablesAreCreatedOnDemandExceptInATransaction) {
    QStringList pedidas;
    // The hook receives the missing table's name and its connection, and returns true when the
    // statement is worth sending again. For "teimosa" it claims success without creating anything,
    // which must end in an exception after one request, not in an endless loop.
    const QScopedValueRollback<decltype(Navegacao.DeclaraTabelaAusente)> gancho(
        Navegacao.DeclaraTabelaAusente, [&](const QString& tabela, TConexao& conexao) {
            pedidas << tabela;
            return tabela == "teimosa" || ExecutaSql({"create table ? (n int)", Identificador(tabela)}, conexao);
        });
    EXPECT_NO_THROW((void)LeSql("select * from a, b"));
    EXPECT_TRUE(ExecutaSql("insert into C values (1)"));
    EXPECT_THROW((void)LeSql("select * from teimosa"), TErroSql);
    LimpaTabela("d");
    EXPECT_TRUE(TabelaVazia("d", TcDb->Tmp));

    // Creating a table commits the open transaction implicitly in MySQL, so here the hook must not
    // be called. The list at the end proves it: "e" is absent, "C" was asked for in lower case,
    // and no name appears twice.
    const TTransacao transacao(rede);
    EXPECT_THROW((void)ExecutaSql("update e set n=1"), TErroSql);
    EXPECT_THROW((void)LeSql("select * from e"), TErroSql);
    EXPECT_THROW((void)ValorSql("select * from e"), TErroSql);
    EXPECT_FALSE(ExisteArquivoMySql(rede, "e"));
    EXPECT_THAT(pedidas, ElementsAre("a", "b", "c", "teimosa", "d"));
}

TEST_F(Comandos, ADroppedSessionIsReopenedButNeverInsideATransaction) {
    DerrubaSessao();
    EXPECT_TRUE(ExecutaSql("insert into conta (saldo) values (1)"));
    // A new session would know nothing of what the transaction had already done, so resending
    // there would store half of the work. The failure has to reach the caller as an exception,
    // even from ExecutaSql, which elsewhere returns false.
    const TTransacao transacao(rede);
    DerrubaSessao();
    EXPECT_THROW((void)ExecutaSql("insert into conta (saldo) values (2)"), TErroSql);
}

TEST_F(Comandos, AnUnreachableServerAsksUntilTheUserGivesUp) {
    TConexao morta({.Socket = "/nonexistent/socket", .Banco = "torvic"});
    // One yes makes it try again before the refusals end it. The statement appears in the question
    // with its secret replaced by ***.
    robo.Sim("Importante (Abrir arquivo ma 1)").Nao("Sintaxe = select '***'").Nao("Database = torvic");
    TDataset dados;
    EXPECT_FALSE(AbrirArquivo(dados, {"select ?", TSegredo{"abacaxi"}}, morta));
    // Tmp belongs to the shared database object, so its parameters are borrowed for this scope and
    // put back at the end.
    const QScopedValueRollback semServidor(TcDb->Tmp.Parametros, morta.Parametros);
    robo.Nao("Devo continuar tentando");
    EXPECT_THAT([] { TTransacao{TcDb->Tmp}; }, ThrowsMessage<TErroSql>(HasSubstr("Não há conexão")));
    // With no server to ask for the date and the user declining, the date falls back to the local
    // one.
    robo.Nao().Nao();
    EXPECT_EQ(DataServidor(morta), HojeDoTeste);
}

TEST_F(Comandos, ARefusalOfTheServerWaitsForAnAnswer) {
    TConexao semBanco(ServidorDeTeste());
    semBanco.Parametros.Banco = "nenhum";
    // Watches for 1.5 seconds for a Sim button with a countdown. None may appear: a server that
    // answers with a refusal will not mend itself, so the dialog must wait for a person.
    robo.Janela("Unknown database",
                [](QWidget& janela) { EXPECT_FALSE(EsperaAte([&] { return BotaoDe(janela, "Sim [4 seg]"); }, 1500)); });
    EXPECT_FALSE(RetomaConexao(semBanco, "P"));
}

TEST_F(Comandos, AStatementRefusedByALockIsSentAgain) {
    rede.Executa("insert into conta (saldo) values (0)");
    // The session variable outlives the failed statements and counts the attempts. Attempts 1 and
    // 2 are refused with the lock timeout error and the third passes, so saldo goes from 0 to -1
    // exactly once.
    rede.Executa(
        "create trigger recusa before update on conta for each row begin set @envios=ifnull(@envios,0)+1; "
        "if @envios<3 then signal sqlstate 'HY000' set mysql_errno=1205; end if; end");
    EXPECT_TRUE(ExecutaSql("update conta set saldo=saldo-1"));
    EXPECT_EQ(ValorSql("select saldo from conta"), -1);
}

TEST_F(Comandos, ACrashedTableIsRepaired) {
    // The flush makes the server write out and close the table, so that the cut hits the file as
    // it really is. Losing 3 bytes breaks the last record, and the repair drops that record whole.
    const auto cortaUltimaLinha = [&] {
        rede.Executa("flush table conta");
        QFile dados(rede.Valor("select concat(@@datadir, database(), '/conta.MYD')").Texto());
        ASSERT_TRUE(dados.resize(dados.size() - 3));
    };
    rede.Executa("insert into conta (saldo) values (1), (2), (3)");
    cortaUltimaLinha();
    EXPECT_THAT(LeSql("select saldo from conta").Textos(), ElementsAre("1", "2"));
    cortaUltimaLinha();
    // The same damage is now met through the form of LeSql that fills a dataset. Three rows became
    // two above, and become one here.
    TDataset conta;
    LeSql(conta, "select saldo from conta");
    EXPECT_EQ(conta.Total(), 1);
}

TEST_F(Comandos, AMissingColumnEndsTheProgram) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // A server of the child's own would outlive it and hold the pipe on which its end is awaited.
    qputenv("TORVIC_TEST_SOCKET", ServidorDeTeste().Socket.toLocal8Bit());
    TDataset conta;
    // The robot's answer is prepared inside the statement because that part runs in the child
    // process; the parent never sees the message.
    EXPECT_EXIT((robo.Ok("Muito importante (6)"), AbrirArquivo(conta, "select nada from conta")),
                testing::ExitedWithCode(1), "");
}

TEST_F(Comandos, TableQuestions) {
    EXPECT_TRUE(CampoExiste("conta", rede, "saldo"));
    EXPECT_FALSE(CampoExiste("nada", rede));
    EXPECT_EQ(UltimoRegistro("conta"), 0);
    GravaSql("insert into conta (saldo) values (0.1), (0.2), (5)");
    // All three must be false: a table asked about without a field, a table with three rows, and a
    // missing table, which does not count as empty.
    EXPECT_FALSE(CampoExiste("conta", rede) || TabelaVazia("conta") || TabelaVazia("nada"));
    EXPECT_EQ(TestaTabelaCampo(rede, "conta", "nada"), TEstadoCampo::SemCampo);
    EXPECT_EQ(TestaTabelaCampo(rede, "nada", "saldo"), TEstadoCampo::SemTabela);
    EXPECT_TRUE(CampoTipoMySql(rede, "Conta", "Saldo", "doub"));
    // In binary floating point 0.1 + 0.2 gives 0.30000000000000004, so the sum has to be tidied
    // before it is shown.
    EXPECT_EQ(TValor(SomaSql("conta", "saldo", "saldo<1")).Texto(), "0,3");

    // Copies the rows onto the same table. Null stands in the place of recno in the select, so the
    // copies are numbered 4, 5 and 6 instead of colliding with 1 to 3, and the copy of saldo 5 is
    // the last.
    GravaSql({"insert into conta (?) select ? from conta", ListaCamposTabela("conta", TRecnoNaLista::Incluido),
              ListaCamposTabela("conta", TRecnoNaLista::Nulo)});
    EXPECT_EQ(UltimoRegistro("conta", "recno", "saldo=5"), 6);
}

TEST_F(Comandos, TheLogFollowsTheServersMonth) {
    const QScopedValueRollback<QString> usuario(Variaveis.UsuarioAtivo, "ANA");
    GravaLog("Executa Sql Rede", " é 100%; ");
    GravaLog("Nada", "  ");
    // Moving the clock into April sends the next lines to lg042024. The March table keeps a single
    // line, because the entry with a blank detail was not written.
    FixaRelogio({2024, 4, 1}, {0, 0, 1});
    GravaLog(" ERRO ", "x", "BIA");
    GravaLog("Liberou", "x", "D'ÁVILA");

    const TResultado marco = rede.Consulta("select * from lg032024");
    ASSERT_EQ(marco.Total(), 1);
    EXPECT_EQ(marco[0]["sistema"], "Cobranca");
    EXPECT_EQ(marco[0]["usuario"], "Ana");
    EXPECT_EQ(marco[0]["operacao"], "Executa sql Rede");
    EXPECT_EQ(marco[0]["data"].Texto(), "15/03/2024 10:20:30");
    EXPECT_THAT(marco[0]["detalhe"].Texto().toStdString(), testing::MatchesRegex("\\[Versão:.*]\r\né 100"));
    EXPECT_THAT(rede.Consulta("select usuario from lg042024").Textos(), ElementsAre("ERRO", "D'ÁVILA"));
}

TEST_F(Comandos, TheLogWaitsForTheCommitAndNeverLogsItself) {
    // The first pass rolls back and takes its entry with it; the second commits, so one line
    // remains.
    for (const bool confirma : {false, true}) {
        TTransacao transacao(rede);
        GravaLog("Baixa", "x");
        if (confirma) transacao.Confirma();
    }
    EXPECT_EQ(LinhasDoLog().size(), 1);

    // From here the log table refuses any operation but Baixa. The failing ERRO entry passes
    // without a message, and the failing "Outra" shows one; neither may try to log its own
    // failure, as that would fail again without end.
    rede.Executa("alter table lg032024 add check (operacao='Baixa')");
    GravaLog("ERRO", "x");
    robo.Ok("(ExecutaSql)");
    GravaLog("Outra", "x");
}

}  // namespace
}  // namespace torvic
