/*
 * Runs the FTP client against a small server from the test support, whose Caminho gives the local
 * path of a remote file, so both ends can be compared byte by byte. Transfers report through
 * Progresso, where a callback can stop them with Aborta; the caller then sees TAborto, while a
 * failure arrives as TErro. In both cases the file at the destination must keep its old content.
 */
#include "platform/system/rede/rede.h"

#include <gmock/gmock.h>

#include <QTcpServer>

#include "base/erro.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "support/servidor_ftp.h"

namespace torvic {
namespace {

TEST(Ftp, SendsReceivesAndRemoves) {
    const TServidorFtp servidor;
    // Line ends, a zero and FF, 700,000 bytes in all: a transfer in text mode or one that stops at
    // a zero would change them.
    const QByteArray conteudo = QByteArray("a\r\nb\n\0\xFF", 7).repeated(100000);
    const QString local = CaminhoPrograma("ida");
    GravaArquivo(local, conteudo);
    for (const char* pasta : {"", "docs/2024", "/docs/2024/"}) {
        SCOPED_TRACE(pasta);
        TClienteFtp cliente(servidor.Conta(pasta));
        // The blank, the accent and the "#" need escaping if the name becomes part of a URL, where
        // "#" would begin a fragment.
        const QString noServidor = servidor.Caminho(pasta + QString("/título #1.zip"));
        cliente.Envia(local, "título #1.zip");
        EXPECT_TRUE(LeArquivo(noServidor) == conteudo);
        cliente.Recebe("título #1.zip", CaminhoPrograma("volta"));
        EXPECT_TRUE(LeArquivo(CaminhoPrograma("volta")) == conteudo);
        EXPECT_TRUE(cliente.Lista().contains("título #1.zip"));
        cliente.Remove("título #1.zip");
        EXPECT_FALSE(QFile::exists(noServidor));
        // Removing a file that is already gone counts as done.
        EXPECT_NO_THROW(cliente.Remove("título #1.zip"));
    }
}

TEST(Ftp, AFailedOrCancelledDownloadKeepsTheLocalFile) {
    const TServidorFtp servidor;
    GravaArquivo(servidor.Caminho("existe"), "novo");
    const QString local = CaminhoPrograma("antigo");
    GravaArquivo(local, "antigo");

    TClienteFtp cliente(servidor.Conta());
    EXPECT_THROW(cliente.Recebe("falta", local), TErro);
    // The line break would end the command and send a second one that deletes "existe", which the
    // last check looks for.
    EXPECT_THROW(cliente.Remove("x\r\nDELE existe"), TErro);
    cliente.Progresso = [](qint64, qint64) { Aborta(); };
    EXPECT_THROW(cliente.Recebe("existe", local), TAborto);

    EXPECT_EQ(LeArquivo(local), "antigo");
    EXPECT_TRUE(QFile::exists(servidor.Caminho("existe")));
}

TEST(Ftp, AStoppedUploadKeepsTheRemoteFileAndListsNoOther) {
    const TServidorFtp servidor;
    GravaArquivo(servidor.Caminho("contrato.pdf"), "antigo");
    const QString local = CaminhoPrograma("novo");
    GravaArquivo(local, QByteArray(1 << 20, 'x'));

    TClienteFtp cliente(servidor.Conta());
    // Waits until some bytes have gone out, so the stop falls inside the transfer and not before
    // it.
    cliente.Progresso = [](qint64 feito, qint64) {
        if (feito > 0) Aborta();
    };
    EXPECT_THROW(cliente.Envia(local, "contrato.pdf"), TAborto);
    cliente.Progresso = {};
    // Whatever the stopped upload left on the server must not appear in the list.
    EXPECT_EQ(cliente.Lista(), QStringList{"contrato.pdf"});
    EXPECT_TRUE(LeArquivo(servidor.Caminho("contrato.pdf")) == "antigo");

    cliente.Envia(local, "contrato.pdf");
    EXPECT_TRUE(LeArquivo(servidor.Caminho("contrato.pdf")) == LeArquivo(local));
    EXPECT_EQ(QDir(servidor.Caminho("")).entryList(QDir::Files), QStringList{"contrato.pdf"});
}

TEST(Ftp, ASilentServerEndsAtTheTimeLimit) {
    // The system completes connections to a listening socket by itself, so the client connects and
    // then waits for a greeting that does not come. Only the time limit of one second ends this.
    QTcpServer mudo;
    ASSERT_TRUE(mudo.listen(QHostAddress::LocalHost));
    const QString endereco = "127.0.0.1:" + QString::number(mudo.serverPort());
    TClienteFtp cliente({.Endereco = endereco});
    cliente.LimiteSegundos = 1;
    EXPECT_THROW(cliente.Recebe("a", CaminhoPrograma("a")), TErro);

    // An accepted connection is enough here; no FTP greeting is needed.
    EXPECT_TRUE(ServidorResponde(endereco));
    mudo.close();
    EXPECT_FALSE(ServidorResponde(endereco));
}

}  // namespace
}  // namespace torvic
