/*
 * Gives the tests a database server and cleans up after them. The first request builds one object
 * for the run, which takes the server named by the environment or starts its own in a temporary
 * folder; databases are then made under a prefix holding the process id. At exit, databases on an
 * outside server are dropped by that prefix, while a server of the program's own goes with its
 * folder.
 */
#include "support/servidor.h"

#include <QCoreApplication>
#include <QProcess>
#include <QStorageInfo>
#include <QTcpServer>
#include <csignal>

#include "platform/system/arquivos/arquivo.h"
#include "support/gestos.h"

namespace torvic {
namespace {

QString ModeloDaPasta(const QString& onde) {
    const bool cabe = QStorageInfo("/dev/shm").bytesAvailable() > (qint64{4} << 30);
    return (!onde.isEmpty() ? onde : cabe ? "/dev/shm" : "/tmp") + "/torvic-servidor-XXXXXX";
}

class TServidorDaRodada {
public:
    TServidorDaRodada() {
        Parametros.Socket = qEnvironmentVariable("TORVIC_TEST_SOCKET");
        if (Parametros.Socket.isEmpty()) Parametros.Socket = proprio_.emplace().Socket();
    }

    ~TServidorDaRodada() {
        if (proprio_) return;
        try {
            TConexao conexao(Parametros);
            conexao.Executa("set lock_wait_timeout=5");
            for (const QString& banco : conexao.Consulta({"show databases like ?", ComecaCom(Prefixo)}).Textos()) {
                conexao.Executa({"drop database ?", Identificador(banco)});
            }
        } catch (const TErroSql&) {
            // What is left goes with the server, at the end of the run.
        }
    }

    TParametrosConexao Parametros;
    // Process 123 gets "t123x"; the closing letter keeps it from matching the databases of process
    // 1234.
    const QString Prefixo = QString("t%1x").arg(QCoreApplication::applicationPid());

private:
    std::optional<TServidorDescartavel> proprio_;
};

TServidorDaRodada& Rodada() {
    static TServidorDaRodada rodada;
    return rodada;
}

}  // namespace

TPastaDeServidor::TPastaDeServidor(const QString& onde) : pasta_(ModeloDaPasta(onde)), Servidor(pasta_.path()) {
    // A detached shell outlives this process: it looks once a second, and if the process is gone
    // while the folder remains, it kills the server and removes the folder. When the folder goes
    // first, there is nothing left to kill and it ends.
    QProcess vigia;
    vigia.setProgram("sh");
    vigia.setArguments({"-c",
                        R"(while [ -d "/proc/$1" ] && [ -d "$2" ]; do sleep 1; done
                           [ -d "$2" ] && kill -9 $(cat "$2/mysql/mysql.pid"); rm -rf "$2")",
                        "sh", QString::number(QCoreApplication::applicationPid()), pasta_.path()});
    vigia.setStandardOutputFile(QProcess::nullDevice());
    vigia.setStandardErrorFile(QProcess::nullDevice());
    vigia.startDetached();
}

TPastaDeServidor::~TPastaDeServidor() {
    Servidor.Para();
}

TServidorDescartavel::TServidorDescartavel() {
    pasta_.Servidor.Instala();
    pasta_.Servidor.Configura(
        0, {"innodb_flush_log_at_trx_commit=0", "innodb_doublewrite=0", "innodb_file_per_table=0",
            "innodb_stats_persistent=0", "innodb_log_file_size=64M", "sync_frm=0", "table_definition_cache=8000"});
    pasta_.Servidor.Inicia();
}

TServidorPendurado::TServidorPendurado(const QString& arquivoDoProcesso)
    : processo_(LeArquivo(arquivoDoProcesso).trimmed().toInt()) {
    // kill() takes 0 and negative numbers as process groups, and toInt() gives 0 for text that is
    // no number, so neither may get through.
    if (processo_ <= 0) throw TErro("no server to hang");
    kill(processo_, SIGSTOP);
    // On a busy machine it still answers for a moment.
    EsperaAte([estado = QString("/proc/%1/status").arg(processo_)] { return LeArquivo(estado).contains("State:\tT"); });
}

TServidorPendurado::~TServidorPendurado() {
    if (processo_ > 0) kill(processo_, SIGCONT);
}

QString PortaLivre() {
    // Each test program begins elsewhere.
    static int porta = 10000 + static_cast<int>(QCoreApplication::applicationPid() * 7 % 20000);
    // Process 1234 starts from 18638 and tries 18639 first. The counter is kept between calls, so
    // the next call goes on from there, and the listener frees the port on return.
    QTcpServer ocupante;
    while (!ocupante.listen(QHostAddress::Any, static_cast<quint16>(++porta))) {
    }
    return QString::number(porta);
}

TParametrosConexao ServidorDeTeste() {
    return Rodada().Parametros;
}

TParametrosConexao BancoDeTeste(const QString& sufixo) {
    TParametrosConexao parametros = ServidorDeTeste();
    // Connects before Banco is set, since the database may not exist yet.
    TConexao conexao(parametros);
    parametros.Banco = Rodada().Prefixo + sufixo;
    conexao.Executa({"create or replace database ?", Identificador(parametros.Banco)});
    return parametros;
}

}  // namespace torvic
