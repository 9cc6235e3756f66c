/*
 * Checks the routines that refuse bad input, delete files by mask and transfer files by FTP. The
 * Checa functions show a message and return true when they find a fault, whereas the Valida
 * functions show it and throw TAborto. The transfers run against a local TServidorFtp, and their
 * results must tell what really happened on both sides.
 */
#include <gmock/gmock.h>

#include <QDir>
#include <QKeyEvent>
#include <QWindow>

#include "base/erro.h"
#include "core/arquivos.h"
#include "core/checagens.h"
#include "core/ftp/ftp.h"
#include "core/ftp/transferir.h"
#include "platform/system/arquivos/pasta.h"
#include "support/robo.h"
#include "support/servidor_ftp.h"

namespace torvic {
namespace {

TEST(Checagens, RefuseWithTheirMessage) {
    TRobo robo;
    EXPECT_FALSE(ChecaProibidos("abc", "#$"));
    EXPECT_FALSE(ChecaCaracteresEspeciais("a-b"));
    ValidaValor("1234,56", "Valor");
    ValidaInteiro("-5", "Dias");

    // The messages are queued in the order of the calls below. For "a$b#c" the one named is #,
    // first in the list of forbidden characters, although $ comes first in the text.
    robo.Ok("usar [ # ]").Ok("Caracteres Especiais").Ok("Valor está Incorreto").Ok("Dias está Incorreto");
    EXPECT_TRUE(ChecaProibidos("a$b#c", "#$"));
    EXPECT_TRUE(ChecaCaracteresEspeciais("a\\b"));
    // A thousands dot is refused here even though the decimal comma is right; "1234,56" passed
    // above.
    EXPECT_THROW(ValidaValor("1.234,56", "Valor"), TAborto);
    EXPECT_THROW(ValidaInteiro("1,5", "Dias"), TAborto);
}

TEST(Arquivos, AMaskDeletesOnlyInItsOwnFolder) {
    // The folder sub.tmp matches the mask by its own name, so its survival shows that a mask does
    // not remove folders.
    for (const char* nome : {"troca/a.tmp", "troca/b.txt", "troca/sub.tmp/c.tmp"})
        GravaTexto(PreparaCaminho(nome), "x");
    // The marker shows up in the listing as envio.db, with its name in lower case.
    CriaMarcador("Envio", CaminhoPrograma("troca"));
    ApagaArquivosMascara(CaminhoPrograma("troca/*.tmp"));
    EXPECT_EQ(QDir(CaminhoPrograma("troca")).entryList(QDir::AllEntries | QDir::NoDotAndDotDot),
              QStringList({"b.txt", "envio.db", "sub.tmp"}));
}

TEST(Transferencias, AskForEveryMissingPartOfTheAccount) {
    TRobo robo;
    // One call brings four messages, so the check goes on past the first gap before it returns
    // false.
    robo.Ok("o endereço").Ok("a pasta").Ok("o login").Ok("a senha");
    EXPECT_FALSE(EnviaFtpGeral({}, CaminhoPrograma("a")));
}

TEST(Transferencias, AreTrueOnlyWhenTheyHappened) {
    const TServidorFtp servidor;
    const TContaFtp conta = servidor.Conta("docs");
    const QString local = CaminhoPrograma("nota.txt");
    GravaTexto(local, "um");
    EXPECT_TRUE(EnviaFtpGeral(conta, local));
    // With the local copy gone, the text read back can only have come from the server.
    ApagaArquivo(local);
    EXPECT_TRUE(RecebeFtpGeral(conta, local));
    EXPECT_EQ(LeTexto(local), "um");
    EXPECT_EQ(ListaFtpGeral(conta), QStringList{"nota.txt"});
    EXPECT_TRUE(RemoveFtpGeral(conta, "nota.txt"));
    EXPECT_TRUE(RemoveFtpGeral(conta, "nota.txt")) << "it is gone, as was asked";
    EXPECT_EQ(ListaFtpGeral(conta), QStringList());

    GravaTexto(servidor.Caminho("docs/pasta.zip/a"), "a folder can be neither deleted nor overwritten");
    GravaTexto(CaminhoPrograma("pasta.zip"), "x");
    TRobo robo;
    // The three failures in order: nota.txt is no longer on the server, pasta.zip is a folder
    // there, and the local file "nenhum" was never written.
    robo.Ok("(InternetReceberGeral)").Ok("(InternetRemoverGeral)").Ok("(InternetEnviarGeral)");
    EXPECT_FALSE(RecebeFtpGeral(conta, local)) << "the old local file is no success";
    EXPECT_FALSE(RemoveFtpGeral(conta, "pasta.zip"));
    EXPECT_FALSE(EnviaFtpGeral(conta, CaminhoPrograma("nenhum")));
    robo.Ok("(InternetEnviarGeral)").Ok("não foi possível conectar 127.0.0.1:1 !!!");
    EXPECT_FALSE(EnviaFtpGeral(conta, CaminhoPrograma("pasta.zip")));
    EXPECT_FALSE(RecebeFtpGeral({"127.0.0.1:1", "/", "a", "b"}, local));
}

TEST(Transferencias, PararEndsADownloadAndLeavesNoFile) {
    const TServidorFtp servidor;
    GravaTexto(servidor.Caminho("grande"), QString(1000000, 'x'));
    TTransferir janela(servidor.Conta());
    janela.Recebe("grande", CaminhoPrograma("primeiro"));
    SalvaPng(janela, "transferir");
    EXPECT_TRUE(TextoDaJanela(janela).contains("Donwload (primeiro)"));

    // The key is posted, not sent, so it waits in the queue until a download lets events through.
    // That may happen too late to stop the first one, hence the loop: it repeats the download for
    // up to ten seconds, and if none is stopped it returns normally and the expected TAborto is
    // missed.
    QCoreApplication::postEvent(janela.windowHandle(), new QKeyEvent(QEvent::KeyPress, Qt::Key_Escape, {}));
    const auto baixaSemFim = [&] {
        for (QDeadlineTimer prazo(10000); !prazo.hasExpired();) {
            // Removes what a finished round left, so that a file found at the end could only come
            // from the stopped download.
            ApagaArquivo(CaminhoPrograma("segundo"));
            janela.Recebe("grande", CaminhoPrograma("segundo"));
        }
    };
    EXPECT_THROW(baixaSemFim(), TAborto);
    EXPECT_FALSE(QFile::exists(CaminhoPrograma("segundo")));
}

}  // namespace
}  // namespace torvic
