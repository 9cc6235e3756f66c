#include <gmock/gmock.h>

#include <QDir>

#include "base/erro.h"
#include "core/arquivos.h"
#include "core/checagens.h"
#include "core/ftp.h"
#include "platform/system/pasta.h"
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

    robo.Ok("usar [ # ]").Ok("Caracteres Especiais").Ok("Valor está Incorreto").Ok("Dias está Incorreto");
    EXPECT_TRUE(ChecaProibidos("a$b#c", "#$"));
    EXPECT_TRUE(ChecaCaracteresEspeciais("a\\b"));
    EXPECT_THROW(ValidaValor("1.234,56", "Valor"), TAborto);
    EXPECT_THROW(ValidaInteiro("1,5", "Dias"), TAborto);
}

TEST(Arquivos, AMaskDeletesOnlyInItsOwnFolder) {
    for (const char* nome : {"troca/a.tmp", "troca/b.txt", "troca/sub.tmp/c.tmp"})
        GravaTexto(PreparaCaminho(nome), "x");
    CriaMarcador("Envio", CaminhoPrograma("troca"));
    ApagaArquivosMascara(CaminhoPrograma("troca/*.tmp"));
    EXPECT_EQ(QDir(CaminhoPrograma("troca")).entryList(QDir::AllEntries | QDir::NoDotAndDotDot),
              QStringList({"b.txt", "envio.db", "sub.tmp"}));
}

TEST(Transferencias, AskForEveryMissingPartOfTheAccount) {
    TRobo robo;
    robo.Ok("o endereço").Ok("a pasta").Ok("o login").Ok("a senha");
    EXPECT_FALSE(EnviaFtpGeral({}, CaminhoPrograma("a")));
}

TEST(Transferencias, AreTrueOnlyWhenTheyHappened) {
    const TServidorFtp servidor;
    const TContaFtp conta = servidor.Conta("docs");
    const QString local = CaminhoPrograma("nota.txt");
    GravaTexto(local, "um");
    EXPECT_TRUE(EnviaFtpGeral(conta, local));
    ApagaArquivo(local);
    EXPECT_TRUE(RecebeFtpGeral(conta, local));
    EXPECT_EQ(LeTexto(local), "um");
    EXPECT_TRUE(RemoveFtpGeral(conta, "nota.txt"));

    TRobo robo;
    robo.Ok("(InternetReceberGeral)").Ok("(InternetRemoverGeral)").Ok("(InternetEnviarGeral)");
    EXPECT_FALSE(RecebeFtpGeral(conta, local)) << "the old local file is no success";
    EXPECT_FALSE(RemoveFtpGeral({conta.Endereco, conta.Pasta, conta.Usuario, "errada"}, "nota.txt"));
    EXPECT_FALSE(EnviaFtpGeral(conta, CaminhoPrograma("nenhum")));
}

}  // namespace
}  // namespace torvic
