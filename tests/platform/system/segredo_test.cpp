/*
 * Checks password hashes, sealed secrets and the machine identity, along with the lengths their
 * database columns allow. Secrets depend on a key file in the program folder, and the identity on
 * that folder's path, so tests that change either must expect different results afterwards.
 */
#include "platform/system/segredo.h"

#include <gmock/gmock.h>

#include "platform/system/arquivos/pasta.h"
#include "platform/system/maquina.h"

namespace torvic {
namespace {

TEST(Senhas, OnlyThePasswordItselfMatchesItsHash) {
    const QString guardada = CodificaSenha("senha1234");
    EXPECT_LE(guardada.size(), 128);
    // Two hashes of the same password differ, so hashes can only be compared through ConfereSenha.
    EXPECT_NE(guardada, CodificaSenha("senha1234"));
    EXPECT_TRUE(ConfereSenha("senha1234", guardada));
    EXPECT_FALSE(ConfereSenha("senha1239", guardada));
    EXPECT_FALSE(ConfereSenha(guardada, guardada));
    EXPECT_FALSE(ConfereSenha("", ""));
    EXPECT_FALSE(ConfereSenha("123", "123"));
}

TEST(Segredos, OpenOnlyWithTheKeyThatSealedThem) {
    const QString selado = SelaSegredo("çãO'1");
    EXPECT_EQ(AbreSegredo(selado), "çãO'1");
    // Sealing twice changes nothing, and text that was never sealed opens as itself; a truncated
    // seal gives no value.
    EXPECT_EQ(SelaSegredo(selado), selado);
    EXPECT_LE(SelaSegredo(QString(140, 'x')).size(), 255);
    EXPECT_EQ(AbreSegredo("em claro"), "em claro");
    EXPECT_EQ(AbreSegredo(selado.left(12)), std::nullopt);
    EXPECT_FALSE(QFile::permissions(CaminhoPrograma(ArquivoChave)) & (QFile::ReadGroup | QFile::ReadOther));

    QFile::remove(CaminhoPrograma(ArquivoChave));
    EXPECT_EQ(AbreSegredo(selado), std::nullopt);
    // Sealing makes a new key when the file is gone, and the old secret stays closed under it.
    SelaSegredo("com outra chave");
    EXPECT_EQ(AbreSegredo(selado), std::nullopt);
}

TEST(Maquina, EachProgramFolderHasAnIdentityThatFitsItsColumn) {
    const QString pasta = PastaPrograma();
    const QString identidade = IdentidadeDoMicro();
    // 8 plus 18 to 42 characters: 26 to 50 in all.
    EXPECT_THAT(identidade.toStdString(), testing::MatchesRegex("[0-9A-F]{8}[0-9]{18,42}"));
    DefinePastaPrograma(pasta + "2");
    EXPECT_FALSE(QFile::permissions(PastaPrograma()) & (QFile::ExeGroup | QFile::ExeOther));
    EXPECT_NE(IdentidadeDoMicro(), identidade);
    DefinePastaPrograma(pasta);
    EXPECT_EQ(IdentidadeDoMicro(), identidade);
}

}  // namespace
}  // namespace torvic
