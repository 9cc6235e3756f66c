/*
 * Exercises the connection against a real test server: values and conditions, kinds of failure,
 * nested transactions, lost sessions, deadlocks, and the private server that the program starts
 * for itself. Tests of the Conexao fixture work on one session and watch it from a second one,
 * which sees just what has been committed and can kill the first. The server tests at the end
 * install and start servers in temporary folders.
 */
#include "platform/sql/conexao.h"

#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <QTemporaryDir>
#include <filesystem>
#include <thread>

#include "platform/sql/blob.h"
#include "platform/sql/transacao.h"
#include "platform/system/arquivos/arquivo.h"
#include "support/servidor.h"

namespace torvic {
namespace {

// Text known only at run time cannot become a command by itself; it has to go in as a value for a
// question mark. Literals are still accepted, as the tests below show.
static_assert(!std::is_constructible_v<TSql, QString> && !std::is_constructible_v<TSql, const char*> &&
              !std::is_constructible_v<TSql, std::string>);

class Conexao : public testing::Test {
protected:
    Conexao() {
        conexao.Executa(
            "create table t (recno int auto_increment primary key, nome varchar(40), valor double(16,2), dia date, "
            "foto blob) engine=InnoDB");
    }

    // Counts through the other session, so rows of an open transaction are not included.
    qint64 Linhas() { return outra.Valor("select count(*) from t").Inteiro(); }
    // Kill returns before the session is gone. The loop waits until the server no longer lists it,
    // so that the next statement surely meets a dead session.
    void Derruba(qint64 sessao) {
        outra.Executa({"kill ?", sessao});
        while (!outra.Valor({"select 1 from information_schema.processlist where id=?", sessao}).Nulo()) continue;
    }

    TConexao conexao{BancoDeTeste()};
    // Must be declared after conexao, whose parameters it takes.
    TConexao outra{conexao.Parametros};
};

TEST_F(Conexao, HostileValuesComeBackUnchanged) {
    // The length is given because the first byte is a zero, which would otherwise end the text.
    const QByteArray bytes("\0\xFF'\\", 4);
    for (const QString& texto : {QString("d'água \"x\" \\"), QString("'); drop table t; -- ?"),
                                 QString::fromUtf8("a\0b\x1A", 4), QString("€ 100%_")}) {
        conexao.Executa(
            {"insert into t (nome, valor, dia, foto) values (?, ?, ?, ?)", texto, 4.35_rs, TData(2024, 3, 15), bytes});
        const TLinha linha = conexao.Consulta({"select * from t where nome like ?", Contem(texto)}).Primeira();
        // Each round adds a row, so this shows that the search found the new one: the percent sign
        // and underscore in the last text match themselves. Column names ignore case.
        EXPECT_EQ(linha["RECNO"].Inteiro(), conexao.UltimoId());
        EXPECT_EQ(linha["nome"].Texto(), texto);
        EXPECT_EQ(linha["valor"].Moeda(), 4.35_rs);
        EXPECT_EQ(linha["valor"].Texto() + ' ' + linha["dia"].Texto(), "4,35 15/03/2024");
        EXPECT_EQ(linha["foto"].Bytes(), bytes);
    }
    // A table or column name cannot be sent as a value, so it is checked instead; each part
    // between dots must be a plain name.
    for (const char* nome : {"", "a b", "a`b", "t;", "a..b", "a."}) EXPECT_THROW(Identificador(nome), TErro) << nome;
}

TEST_F(Conexao, WhatTheTablesCannotHoldIsRefusedAndNotStoredAsAQuestionMark) {
    // The accented letter and the curly quotes pass; the message names, in brackets, the letter
    // that cannot be stored.
    for (const QString letra : {"✓", "😀", "ł"}) {
        const auto recusa = testing::ThrowsMessage<TErro>(testing::HasSubstr("[" + letra.toStdString() + "]"));
        EXPECT_THAT([&] { conexao.Executa({"insert into t (nome) values (?)", QString("é " + letra)}); }, recusa);
        EXPECT_THAT([&] { ParaBlob("“ação” " + letra); }, recusa);
    }
    EXPECT_EQ(Linhas(), 0);
}

TEST_F(Conexao, ConditionsComposeWithoutLeaking) {
    conexao.Executa("insert into t (nome, valor) values ('a', 1), ('b', 2), ('c', null)");
    TSelecao selecao{.Tabela = "t", .Colunas = "nome", .Condicao = {"nome=? or nome=?", "a", "b"}, .Ordem = "nome"};
    // The added condition must apply to the whole "or". Bound to its last half alone, it would let
    // "a", whose value is 1, through as well.
    selecao.Condicao.E({"valor in (?)", std::vector{2, 3}});
    EXPECT_EQ(conexao.Consulta(selecao.Sql()).Textos(), QStringList{"b"});
    // An empty list matches nothing instead of producing a broken "in ()".
    EXPECT_TRUE(conexao.Consulta({"select * from t where nome in (?)", QStringList{}}).Vazio());
}

TEST_F(Conexao, FailuresAreToldApartAndHoldNoSecret) {
    const std::pair<TSql, TFalhaSql> casos[] = {
        {"select * from nada", TFalhaSql::SemTabela},
        {"select nada from t", TFalhaSql::SemColuna},
        {"create table t (a int)", TFalhaSql::JaExiste},
        {TSql("update t set set ") + TSql{"nome=?", TSegredo{"s3nha"}}, TFalhaSql::Outra},
    };
    for (const auto& [sql, falha] : casos) {
        try {
            conexao.Executa(sql);
            ADD_FAILURE() << sql;
        } catch (const TErroSql& erro) {
            EXPECT_EQ(erro.Falha(), falha) << sql;
            EXPECT_FALSE((erro.Comando() + erro.what()).contains("s3nha"));
        }
    }
}

TEST_F(Conexao, OnlyTheOutermostTransactionCommits) {
    QStringList acoes;
    TTransacao externa(conexao);
    externa.TravaAteOFim("numero");
    // The first round ends without confirming, so its row and its actions are dropped. The second
    // confirms, but that takes effect when the outer transaction commits.
    for (const char* nome : {"desfeita", "mantida"}) {
        TTransacao interna(conexao);
        conexao.Executa({"insert into t (nome) values (?)", nome});
        // This action gives up, and the one registered after it must run all the same.
        TTransacao::DepoisDeConfirmar(conexao, [] { Aborta(); });
        TTransacao::DepoisDeConfirmar(conexao, [&acoes, nome] { acoes << nome; });
        if (QString(nome) == "mantida") interna.Confirma();
    }
    EXPECT_EQ(Linhas(), 0);
    EXPECT_TRUE(acoes.isEmpty());
    // The lock taken by name belongs to the outer transaction and outlasts both inner ones; with
    // no time to wait, another session fails at once.
    EXPECT_THROW(TTrava(outra, "numero", 0), TErroSql);

    EXPECT_NO_THROW(externa.Confirma()) << "giving up what follows a commit does not undo it";
    EXPECT_EQ(outra.Consulta("select nome from t").Textos(), QStringList{"mantida"});
    EXPECT_EQ(acoes, QStringList{"mantida"});
    EXPECT_NO_THROW(TTrava(outra, "numero", 0));
}

TEST_F(Conexao, WindowsLiveWhileAServerOfThisComputerHangs) {
    const QTemporaryDir pasta;
    const QString caminho = pasta.filePath("surdo");
    sockaddr_un endereco{.sun_family = AF_UNIX};
    std::ranges::copy(QFile::encodeName(caminho), endereco.sun_path);
    // It listens but never answers, so the client connects and then waits in vain for the
    // greeting.
    const int surdo = socket(AF_UNIX, SOCK_STREAM, 0);
    ASSERT_EQ(bind(surdo, reinterpret_cast<sockaddr*>(&endereco), sizeof endereco), 0);
    ASSERT_EQ(listen(surdo, 1), 0);

    // Static so that the hook can use it without capturing; set to zero apart, for when the test
    // runs again in the same process.
    static int pinturas;
    pinturas = 0;
    TConexao::EnquantoEspera = [] { return ++pinturas < 0; };
    // The hook is shared by all connections, so it is cleared even if the test throws.
    const auto limpeza = qScopeGuard([&] {
        TConexao::EnquantoEspera = nullptr;
        close(surdo);
    });
    EXPECT_THROW(TConexao({.Socket = caminho, .SegundosParaConectar = 1}).Conecta(), TErroSql);
    EXPECT_GT(pinturas, 5);
}

TEST_F(Conexao, ALostSessionIsReopenedButNeverInsideATransaction) {
    Derruba(conexao.Valor("select connection_id()").Inteiro());
    EXPECT_FALSE(conexao.Conectada());
    {
        TTransacao transacao(conexao);
        conexao.Executa("insert into t (nome) values ('a')");
        Derruba(conexao.Valor("select connection_id()").Inteiro());
        // Reopening here would store "b" without "a", which died with the old session. The
        // transaction refuses everything up to its end, including the commit.
        EXPECT_THROW(conexao.Executa("insert into t (nome) values ('b')"), TErroSql);
        EXPECT_THROW(conexao.Executa("insert into t (nome) values ('c')"), TErroSql);
        EXPECT_THROW(transacao.Confirma(), TErroSql);
    }
    // Once the transaction is over, the connection may reopen.
    EXPECT_EQ(conexao.Valor("select count(*) from t").Inteiro(), 0);
}

TEST_F(Conexao, NothingMoreIsWrittenAfterADeadlockUndidTheTransaction) {
    conexao.Executa("insert into t (nome) values ('a'), ('b'), ('c'), ('d')");
    {
        // The server undoes the one that has written less.
        const TTransacao maior(outra);
        outra.Executa("update t set valor=1 where recno in (2,3,4)");
        TTransacao menor(conexao);
        conexao.Executa("update t set valor=2 where recno=1");
        // Closes the circle: outra holds rows 2 to 4 and asks for 1, while conexao holds 1 and
        // asks for 2. Declared last, the thread is joined before either transaction ends.
        const std::jthread cruzada([&] { outra.Executa("update t set valor=1 where recno=1"); });
        EXPECT_THROW(conexao.Executa("update t set valor=2 where recno=2"), TErroSql);
        // The server has already undone the whole transaction, so a statement let through now
        // would stand on its own.
        EXPECT_THROW(conexao.Executa("insert into t (nome) values ('e')"), TErroSql);
        EXPECT_THROW(menor.Confirma(), TErroSql);
    }
    EXPECT_EQ(Linhas(), 4);
}

TEST(ServidorPrivado, RunsInALongFolderWithBlanksAndKeepsRootOffTheNetwork) {
    const QTemporaryDir base;
    // The path is longer than a Unix socket address can hold, about 108 bytes, so the socket
    // cannot simply live in this folder.
    TServidorPrivado servidor(base.path() + "/Cobrança da Firma/" + QString(90, 'x'));
    servidor.Instala();
    // As on a desktop.
    rlimit arquivos{};
    getrlimit(RLIMIT_NOFILE, &arquivos);
    // A child process inherits the limit, so it is lowered just while the server starts and then
    // put back.
    const rlim_t antes = std::exchange(arquivos.rlim_cur, 1024);
    setrlimit(RLIMIT_NOFILE, &arquivos);
    servidor.Inicia();
    arquivos.rlim_cur = antes;
    setrlimit(RLIMIT_NOFILE, &arquivos);
    EXPECT_GE(TConexao(servidor.Parametros()).Valor("select @@open_files_limit").Inteiro(), 4096)
        << "too few for a backup";
    EXPECT_EQ(TConexao(servidor.Parametros()).Consulta("select host from mysql.user where user='root'").Textos(),
              QStringList{"localhost"});
    EXPECT_EQ(TConexao(servidor.Parametros()).Valor("select @@skip_networking").Inteiro(), 1);
    EXPECT_EQ(
        std::filesystem::status(std::filesystem::path(servidor.Socket().toStdString()).parent_path()).permissions(),
        std::filesystem::perms::owner_all);
    {
        const QTemporaryDir fora;
        TConexao root(servidor.Parametros("mysql"));
        for (const char* motor : {"myisam", "innodb"})
            root.Executa({"create table ? (a int) engine=? data directory=?", Identificador(motor),
                          Identificador(motor), fora.path()});
        // The statements succeed, yet no table file may land outside the server's own folder.
        EXPECT_TRUE(QDir(fora.path()).isEmpty());
    }
    EXPECT_TRUE(servidor.Para());
    EXPECT_FALSE(servidor.Responde());

    // A server that dies on a bad option must be reported with the reason it gave.
    servidor.Configura(0, {"opcao_que_nao_existe=1"});
    EXPECT_THAT([&] { servidor.Inicia(); }, testing::ThrowsMessage<TErro>(testing::HasSubstr("opcao_que_nao_existe")));
}

/// The program that started it gave up waiting, or was killed.
TEST(ServidorPrivado, OneThatIsStillStartingIsWaitedForAndNotStartedTwice) {
    TPastaDeServidor pasta;
    pasta.Servidor.Instala();
    // With no time to wait this fails while the server goes on starting. The second call must join
    // that one, and the single start in the log proves it.
    EXPECT_THROW(pasta.Servidor.Inicia(0), TErro);
    pasta.Servidor.Inicia();
    EXPECT_EQ(LeArquivo(pasta.Caminho() + "/mysql/erro.log").count("Starting MariaDB"), 1);
}

}  // namespace
}  // namespace torvic
