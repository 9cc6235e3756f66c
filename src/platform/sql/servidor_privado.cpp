#include "platform/sql/servidor_privado.h"

#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <QCryptographicHash>
#include <QDeadlineTimer>
#include <QDir>
#include <QProcess>
#include <QSaveFile>
#include <QStandardPaths>
#include <QStorageInfo>
#include <QTemporaryDir>
#include <QThread>
#include <QVersionNumber>
#include <csignal>

#include "platform/texto.h"

namespace torvic {
namespace {

constexpr int MaiorCaminhoDeSocket = 107;
constexpr int MilissegundosEntreOlhadas = 5;

/// Runs one of the server's tools to its end. Throws `falha` with what the tool printed.
void RodaFerramenta(const QString& nome, const QStringList& argumentos, int segundos, const QString& falha) {
    QProcess ferramenta;
    ferramenta.setProcessChannelMode(QProcess::MergedChannels);
    ferramenta.start(ProgramaDoMariaDb(nome), QStringList{"--no-defaults"} + argumentos);
    // Long work keeps its windows painted, as while a statement runs.
    const QDeadlineTimer prazo(segundos * 1000LL);
    while (!ferramenta.waitForFinished(40) && ferramenta.state() != QProcess::NotRunning && !prazo.hasExpired()) {
        if (TConexao::EnquantoEspera) TConexao::EnquantoEspera();
    }
    if (ferramenta.state() != QProcess::NotRunning || ferramenta.exitStatus() != QProcess::NormalExit ||
        ferramenta.exitCode() != 0) {
        throw Erro(falha + ":\n" + ferramenta.readAll().left(1500));
    }
}

void CriaPastaReservada(const QString& pasta) {
    const QByteArray nome = QFile::encodeName(pasta);
    mkdir(nome.constData(), 0700);
    struct stat estado {};
    if (lstat(nome.constData(), &estado) != 0 || !S_ISDIR(estado.st_mode) || estado.st_uid != geteuid() ||
        chmod(nome.constData(), 0700) != 0) {
        throw Erro("Não foi possível reservar a pasta " + pasta + " para este usuário.");
    }
}

/// Where the server may not open as many files as it asks for, it makes do with those that it began with: 1024, too few
/// for a backup. So it begins with all that it may have, up to its wish, since it sets memory aside for each.
bool IniciaComMaisArquivos(QProcess& servidor, qint64& processo) {
    constexpr rlim_t Desejo = 32'000;
    rlimit habitual{};
    getrlimit(RLIMIT_NOFILE, &habitual);
    const rlimit ampliado{std::max(habitual.rlim_cur, std::min(habitual.rlim_max, Desejo)), habitual.rlim_max};
    setrlimit(RLIMIT_NOFILE, &ampliado);
    const bool iniciou = servidor.startDetached(&processo);
    setrlimit(RLIMIT_NOFILE, &habitual);
    return iniciou;
}

QByteArray Conteudo(const QString& caminho) {
    QFile arquivo(caminho);
    return arquivo.open(QIODevice::ReadOnly) ? arquivo.readAll() : QByteArray();
}

/// Empty for a process that has ended, also while nobody has reaped it.
QByteArray LinhaDeComando(qint64 processo) {
    return Conteudo(QString("/proc/%1/cmdline").arg(processo));
}

bool Vivo(qint64 processo) {
    const QByteArray estado = Conteudo(QString("/proc/%1/status").arg(processo));
    // The first thread of a process turns zombie while the others may still hold its files.
    return !estado.isEmpty() && !(estado.contains("State:\tZ") && estado.contains("Threads:\t1\n"));
}

}  // namespace

QString ProgramaDoMariaDb(const QString& nome) {
    QString caminho = QStandardPaths::findExecutable(nome);
    if (caminho.isEmpty()) caminho = QStandardPaths::findExecutable(nome, {"/usr/sbin", "/usr/local/sbin"});
    if (caminho.isEmpty()) throw Erro("O programa " + nome + " não está instalado neste computador.");
    return caminho;
}

TServidorPrivado::TServidorPrivado(const QString& pasta) : pasta_(QDir(pasta).absolutePath()) {
    if (const QString real = QDir(pasta).canonicalPath(); !real.isEmpty()) pasta_ = real;
}

QString TServidorPrivado::Socket() const {
    const QString naPasta = pasta_ + "/mysql/run/mysql.sock";
    if (QFile::encodeName(naPasta).size() <= MaiorCaminhoDeSocket) return naPasta;
    const QByteArray resumo = QCryptographicHash::hash(pasta_.toUtf8(), QCryptographicHash::Sha256).toHex().left(16);
    return QString("/tmp/torvic-%1-%2/mysql.sock").arg(geteuid()).arg(QString::fromLatin1(resumo));
}

TParametrosConexao TServidorPrivado::Parametros(const QString& banco) const {
    return {.Socket = Socket(), .Banco = banco};
}

bool TServidorPrivado::Instalado() const {
    return QFileInfo::exists(PastaDeDados() + "/mysql");
}

void TServidorPrivado::Instala() {
    if (Instalado()) return;
    const QString nova = PastaDeDados() + ".nova";
    QDir(nova).removeRecursively();
    if (!QDir().mkpath(pasta_ + "/mysql")) throw Erro("Não foi possível criar a pasta " + pasta_ + "/mysql.");
    CriaPastaReservada(nova);

    // The installer is a shell script that splits paths at blanks, so it gets the folder through a link.
    // Without --force it refuses a computer whose name does not resolve, though no account here uses that name.
    const QTemporaryDir passagem("/tmp/torvic-XXXXXX");
    QFile::link(nova, passagem.filePath("data"));
    RodaFerramenta("mariadb-install-db",
                   {"--datadir=" + passagem.filePath("data"), "--tmpdir=" + passagem.path(), "--skip-test-db",
                    "--skip-name-resolve", "--force", "--auth-root-authentication-method=normal",
                    "--lower-case-table-names=1", "--innodb-log-file-size=64M"},
                   300, "Não foi possível instalar o servidor de dados");
    QDir().rmdir(PastaDeDados());
    if (!QDir().rename(nova, PastaDeDados())) throw Erro("Não foi possível criar a pasta " + PastaDeDados() + '.');
}

void TServidorPrivado::Configura(int porta, const QStringList& extras) {
    // Paths go on the command line, so that the folder can be moved. Root is dropped from every host but the socket
    // before any connection is taken, and without name resolution no TCP client passes for "localhost".
    const QStringList linhas =
        QStringList{
            "[mysqld]",
            porta > 0 ? "port=" + QString::number(porta) : "skip-networking",
            "skip-name-resolve",
            "lower_case_table_names=1",
            "character-set-server=latin1",
            "collation-server=latin1_swedish_ci",
            "sql_mode=",
            "local-infile=0",
            "max_allowed_packet=64M",
            "innodb_buffer_pool_size=512M",
            "innodb_log_file_size=256M",
        } +
        extras;
    QDir().mkpath(pasta_);
    GravaConfiguracao(linhas.join('\n').toUtf8() + '\n');
}

void TServidorPrivado::AmpliaLog() {
    constexpr qint64 LivreNoDisco = qint64{2} << 30;
    const QByteArray antes = Conteudo(ArquivoDeConfiguracao());
    const QByteArray depois =
        QByteArray(antes).replace("\ninnodb_log_file_size=64M\n", "\ninnodb_log_file_size=256M\n");
    if (depois != antes && QStorageInfo(pasta_).bytesAvailable() > LivreNoDisco) GravaConfiguracao(depois);
}

void TServidorPrivado::GravaConfiguracao(const QByteArray& texto) {
    QSaveFile arquivo(ArquivoDeConfiguracao());
    if (!arquivo.open(QIODevice::WriteOnly) || arquivo.write(texto) < 0 ||
        !arquivo.setPermissions(QFile::ReadOwner | QFile::WriteOwner) || !arquivo.commit()) {
        throw Erro("Não foi possível gravar " + ArquivoDeConfiguracao() + ": " + arquivo.errorString());
    }
}

bool TServidorPrivado::Responde() const {
    // Whoever owns the socket's folder would be taken for the server.
    const QFileInfo pasta(QFileInfo(Socket()).path());
    if (pasta.isSymLink() || pasta.ownerId() != geteuid()) return false;
    try {
        TConexao(Parametros()).Conecta();
        return true;
    } catch (const TErroSql& erro) {
        return erro.Falha() == TFalhaSql::AcessoNegado;
    }
}

void TServidorPrivado::Inicia(int segundos) {
    const QDeadlineTimer prazo(segundos * 1000LL);
    // One that was started a moment ago has no command line yet, and later writes its pid file anew.
    const auto presente = [this] {
        for (int vez = 0; vez < 5 && QFileInfo::exists(ArquivoDePid()); ++vez, QThread::msleep(20))
            if (Processo() != 0) return true;
        return false;
    };
    // A server that is there but does not answer is on its way up or down.
    while (presente() && !Responde() && !prazo.hasExpired()) QThread::msleep(MilissegundosEntreOlhadas);
    if (Responde()) return;
    // A second one would wait for the data until this one ends, and then run on with nobody to stop it.
    if (EmExecucao()) throw Erro("O servidor de dados está em execução, mas não responde.");

    if (!QFileInfo::exists(ArquivoDeConfiguracao())) Configura();
    CriaPastaReservada(QFileInfo(Socket()).path());
    CriaPastaReservada(pasta_ + "/mysql/tmp");
    QFile inicio(pasta_ + "/mysql/inicio.sql");
    if (!inicio.open(QIODevice::WriteOnly) ||
        inicio.write("delete from mysql.global_priv where user='' or (user='root' and host<>'localhost');\n"
                     "flush privileges;\n") < 0 ||
        !inicio.flush()) {
        throw Erro("Não foi possível gravar " + inicio.fileName() + ": " + inicio.errorString());
    }

    QStringList argumentos{"--defaults-file=" + ArquivoDeConfiguracao(), "--datadir=" + PastaDeDados(),
                           "--socket=" + Socket(), "--pid-file=" + ArquivoDePid(), "--log-error=" + ArquivoDeLog(),
                           "--init-file=" + inicio.fileName(), "--tmpdir=../tmp",
                           // Or any account could make it write files in a folder of the account's choice.
                           "--skip-symbolic-links"};
    if (geteuid() == 0) argumentos << "--user=root";
    QProcess servidor;
    servidor.setProgram(ProgramaDoMariaDb("mariadbd"));
    servidor.setArguments(argumentos);
    servidor.setWorkingDirectory(PastaDeDados());
    servidor.setStandardInputFile(QProcess::nullDevice());
    servidor.setStandardOutputFile(QProcess::nullDevice());
    servidor.setStandardErrorFile(ArquivoDeLog(), QIODevice::Append);
    qint64 processo = 0;
    if (IniciaComMaisArquivos(servidor, processo)) {
        // The server itself writes it only once it has opened the data. Should this program end before that, the next
        // start must find it, or a second one would wait behind it and spoil a later start.
        if (QFile pid(ArquivoDePid()); pid.open(QIODevice::WriteOnly)) pid.write(QByteArray::number(processo));
        while (Vivo(processo) && !Responde() && !prazo.hasExpired()) QThread::msleep(MilissegundosEntreOlhadas);
    }
    if (!Responde()) throw Erro("O servidor de dados não iniciou.\n" + FimDoLog());
}

bool TServidorPrivado::DadosDesatualizados() const {
    // The installer and the upgrade leave their version in this file, which has had two names.
    QVersionNumber dosDados;
    for (const char* marca : {"/mysql_upgrade_info", "/mariadb_upgrade_info"}) {
        dosDados =
            std::max(dosDados, QVersionNumber::fromString(QString::fromLatin1(Conteudo(PastaDeDados() + marca))));
    }
    return dosDados < QVersionNumber::fromString(TConexao(Parametros()).Valor("select version()").Texto());
}

void TServidorPrivado::AtualizaDados() {
    // Without --force the tool does nothing within one series, and leaves the old version in its file.
    RodaFerramenta("mariadb-upgrade", {"--socket=" + Socket(), "--user=root", "--force", "--silent"}, 3600,
                   "Não foi possível atualizar os dados para a nova versão do servidor");
}

bool TServidorPrivado::Para(int segundos) {
    const qint64 processo = Processo();
    if (processo == 0) return true;
    kill(static_cast<pid_t>(processo), SIGTERM);
    const QDeadlineTimer prazo(segundos * 1000LL);
    while (Vivo(processo) && !prazo.hasExpired()) QThread::msleep(MilissegundosEntreOlhadas);
    return !Vivo(processo);
}

QString TServidorPrivado::FimDoLog(int linhas) const {
    QStringList todas = QString::fromUtf8(Conteudo(ArquivoDeLog()).right(16'000)).split('\n', Qt::SkipEmptyParts);
    todas.removeIf([](const QString& linha) { return linha.contains("[Note]"); });
    return todas.mid(std::max<qsizetype>(todas.size() - linhas, 0)).join('\n');
}

qint64 TServidorPrivado::Processo() const {
    const qint64 processo = Conteudo(ArquivoDePid()).trimmed().toLongLong();
    const QByteArray marca = QFile::encodeName("--datadir=" + PastaDeDados()) + '\0';
    return processo > 0 && LinhaDeComando(processo).contains(marca) ? processo : 0;
}

}  // namespace torvic
