/*
 * Runs a private MariaDB server in a folder of its own and puts every statement under a time
 * limit. Inicia makes the folder, starts the server and opens one connection per database; Executa
 * sends a statement from a second thread while the calling one watches the clock and `vigia_`.
 * When a statement hangs or brings the server down, Mata ends the process. Nothing starts it
 * again, so the owner must then discard the object.
 */
#include "maintenance/myisam/quarentena.h"

#include <fcntl.h>
#include <mysqld_error.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <unistd.h>

#include <QDeadlineTimer>
#include <QDir>
#include <csignal>
#include <future>

#include "platform/sql/servidor_privado.h"
#include "platform/texto.h"

namespace torvic {
namespace {

using namespace std::chrono_literals;

// Indexed by TBanco, so the order must be that of the enum. The names serve as folders and as
// databases, and montagem.cpp writes "entrada" out in a statement.
constexpr const char* Bancos[] = {"entrada", "saida"};

// The temporary folder and the socket are relative to the folder where Inicia starts the server.
// Recovery is off so that damage is reported by the checks and not repaired when a table is
// opened.
QStringList Argumentos(const QString& pasta) {
    QStringList argumentos{"--no-defaults",
                           "--datadir=" + pasta,
                           "--secure-file-priv=" + pasta,
                           "--tmpdir=.",
                           "--socket=socket",
                           "--skip-networking",
                           "--skip-grant-tables",
                           "--skip-symbolic-links",
                           "--skip-stack-trace",
                           "--skip-innodb",
                           "--default-storage-engine=MyISAM",
                           "--myisam-recover-options=OFF",
                           "--lower-case-table-names=1",
                           "--max-allowed-packet=64M",
                           "--sync-frm=0"};
    if (geteuid() == 0) argumentos << "--user=root";
    return argumentos;
}

}  // namespace

TQuarentena::TQuarentena(const QString& pasta, std::function<void()> vigia) : pasta_(pasta), vigia_(std::move(vigia)) {
    try {
        Inicia();
    } catch (...) {
        // The destructor does not run for an object whose constructor throws.
        Encerra();
        throw;
    }
}

TQuarentena::~TQuarentena() {
    Encerra();
}

QString TQuarentena::Pasta(TBanco banco) const {
    return pasta_ + '/' + Bancos[static_cast<int>(banco)];
}

void TQuarentena::Inicia() {
    // The server asks for no password, so only this user may reach its socket.
    const QDir pasta(pasta_);
    if (!QDir().mkdir(pasta_, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner) ||
        !std::ranges::all_of(Bancos, [&](const char* banco) { return pasta.mkdir(banco); })) {
        throw Erro("Não foi possível criar a pasta " + pasta_ + '.');
    }
    descritor_ = open(QFile::encodeName(pasta_).constData(), O_DIRECTORY | O_CLOEXEC);

    // This runs in the child before the server's program is loaded. Linux sends the death signal
    // when the thread that started the child ends, not just the process, so that thread must
    // outlive the server's use.
    servidor_.setChildProcessModifier([] {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        const rlimit semDespejo{};
        setrlimit(RLIMIT_CORE, &semDespejo);
    });
    servidor_.setWorkingDirectory(pasta_);
    servidor_.setStandardInputFile(QProcess::nullDevice());
    servidor_.setStandardOutputFile(QProcess::nullDevice());
    servidor_.setStandardErrorFile(QProcess::nullDevice());
    servidor_.start(ProgramaDoMariaDb("mariadbd"), Argumentos(pasta_));

    const QDeadlineTimer prazo(60s);
    for (std::size_t i = 0; i < conexoes_.size(); ++i) {
        TConexao& conexao = conexoes_[i];
        conexao.Parametros = {.Socket = QString("/proc/self/fd/%1/socket").arg(descritor_), .Banco = Bancos[i]};
        while (!conexao.Conectada()) {
            try {
                // Without the first mode, a row copied with 0 in its auto-increment key would get
                // a new number; without the second, a missing engine would be quietly replaced by
                // the default one.
                conexao.Executa("set sql_mode='NO_AUTO_VALUE_ON_ZERO,NO_ENGINE_SUBSTITUTION', time_zone='+00:00'");
            } catch (const TErroSql& erro) {
                vigia_();
                // Serves as the pause between attempts, and lets QProcess notice that the server
                // has ended, which `state()` tells below.
                servidor_.waitForFinished(5);
                if (erro.Falha() != TFalhaSql::Conexao || servidor_.state() == QProcess::NotRunning ||
                    prazo.hasExpired())
                    throw Erro("O servidor que confere os arquivos não iniciou.\n" + erro.Retorno());
            }
        }
    }
}

// The future's destructor waits for the thread, so on any exception the server must be killed
// first, or leaving would block on a frozen statement. While `enquanto` runs, this statement's
// limit is not looked at; the calls made inside it keep their own.
TResultado TQuarentena::Executa(TBanco banco, const TSql& sql, const std::function<void()>& enquanto) {
    const QDeadlineTimer prazo(Prazo);
    auto resposta = std::async(std::launch::async, [&] { return conexoes_[static_cast<int>(banco)].Consulta(sql); });
    try {
        if (enquanto) enquanto();
        while (resposta.wait_for(40ms) != std::future_status::ready) {
            vigia_();
            if (prazo.hasExpired()) throw TArquivoRecusado("a tabela está danificada (a sua leitura não termina)");
        }
    } catch (...) {
        // A frozen server takes no order to stop a statement.
        Mata();
        throw;
    }
    try {
        return resposta.get();
    } catch (const TErroSql& erro) {
        // If the work was given up meanwhile, this throws and the table is not blamed for it.
        vigia_();
        if (CulpaDaTabela(erro)) throw TArquivoRecusado("a tabela está danificada (" + erro.Retorno() + ')');
        if (erro.Falha() != TFalhaSql::Conexao) throw;
        Mata();
        throw TArquivoRecusado("a tabela está danificada (a sua leitura derruba o servidor)");
    }
}

void TQuarentena::Mata() {
    servidor_.kill();
    servidor_.waitForFinished();
}

void TQuarentena::Encerra() {
    // The server must be gone before its folder is removed, or it could still write there.
    Mata();
    if (descritor_ >= 0) close(descritor_);
    QDir(pasta_).removeRecursively();
}

bool CulpaDaTabela(const TErroSql& erro) {
    using enum TFalhaSql;
    constexpr unsigned DoAmbiente[] = {ER_DISK_FULL, ER_RECORD_FILE_FULL, ER_ERROR_ON_WRITE, ER_QUERY_INTERRUPTED};
    return std::ranges::count(DoAmbiente, erro.Numero()) == 0 &&
           std::ranges::count(std::array{Conexao, AcessoNegado, SemBanco, Bloqueio}, erro.Falha()) == 0;
}

}  // namespace torvic
