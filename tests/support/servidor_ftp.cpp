/*
 * Runs pyftpdlib as a child process over a temporary folder and learns the address from what it
 * prints. The constructor returns only once that address is known, and throws otherwise. The
 * destructor kills the child and waits for its end while the folder still exists.
 */
#include "support/servidor_ftp.h"

#include <QDir>
#include <QRegularExpression>

#include "base/erro.h"

namespace torvic {
namespace {

constexpr char Usuario[] = "filial";
constexpr char Senha[] = "s3nh@:%/";

}  // namespace

TServidorFtp::TServidorFtp() {
    processo_.setProcessChannelMode(QProcess::MergedChannels);
    processo_.start("/usr/bin/python3", {"-m", "pyftpdlib", "--interface=127.0.0.1", "--port=0", "--write",
                                         "--directory", raiz_.path(), "--username", Usuario, "--password", Senha});
    // Output comes in arbitrary pieces, so the loop gathers it before matching. The comma closes
    // the port: of 40213, a piece ending in "40" does not match yet.
    const QRegularExpression anuncio(R"(server on (127\.0\.0\.1:\d+),)");
    QString saida;
    while (endereco_.isEmpty() && processo_.waitForReadyRead(60000)) {
        saida += processo_.readAll();
        endereco_ = anuncio.match(saida).captured(1);
    }
    if (endereco_.isEmpty()) throw TErro("The FTP server did not start: " + saida.toStdString());
}

TServidorFtp::~TServidorFtp() {
    processo_.kill();
    processo_.waitForFinished();
}

TContaFtp TServidorFtp::Conta(const QString& pasta) const {
    QDir().mkpath(raiz_.path() + '/' + pasta);
    return {.Endereco = endereco_, .Pasta = pasta, .Usuario = Usuario, .Senha = Senha};
}

QString TServidorFtp::Caminho(const QString& remoto) const {
    const QString caminho = QDir::cleanPath(raiz_.path() + '/' + remoto);
    QDir().mkpath(QFileInfo(caminho).path());
    return caminho;
}

}  // namespace torvic
