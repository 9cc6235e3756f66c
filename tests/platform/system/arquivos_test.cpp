/*
 * Exercises the path, text, ini, zip and process functions on real files below the program folder.
 * Cria puts a file there and returns its full path, which the tests pass to the function under
 * test before they read the bytes back from disk. Many checks pair a failure with a look at the
 * older content, which has to survive it. No test removes what it wrote, and the name "nenhum"
 * must stay absent because several tests use it as the missing file.
 */
#include <gmock/gmock.h>

#include <QDir>

#include "base/erro.h"
#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/codificacao.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/arquivos/zip.h"
#include "platform/system/processo.h"

namespace torvic {
namespace {

using testing::ElementsAre;

// Takes a relative name that may contain folders, such as "txt/b.txt", with no other step to make
// them. The content is written as raw bytes, so a test decides itself about encoding and line
// ends.
QString Cria(const QString& relativo, const QByteArray& conteudo) {
    const QString caminho = PreparaCaminho(relativo);
    GravaArquivo(caminho, conteudo);
    return caminho;
}

TEST(Caminhos, AreLowerCaseOnlyBelowTheProgramFolderAndCannotLeaveIt) {
    EXPECT_EQ(CaminhoPrograma("\\Bmp\\Botao1.BMP"), PastaPrograma() + "/bmp/botao1.bmp");
    EXPECT_TRUE(CaminhoPrograma("x").endsWith("/Pasta Torvic/x"));
    // "pdf/../../x" goes down one folder and up two, so it would end beside the program folder.
    // The backslash form must be caught as well, and so must a line break in a name.
    for (const char* fuga : {"..", "pdf/../../x", "pdf\\..\\..\\x", "a\nb"}) EXPECT_THROW(CaminhoPrograma(fuga), TErro);
}

TEST(Arquivos, TextIsWindows1252WithCrLf) {
    const QString caminho = PreparaCaminho("txt/a.txt");
    GravaLinhas(caminho, {"Ação €", "", "fim"}, TAcessoArquivo::SoDoUsuario);
    // In Windows-1252 "ç" is E7, "ã" is E3 and "€" is 80. The last line gets its CR LF too, yet
    // reading back gives three lines and no empty fourth.
    EXPECT_EQ(LeArquivo(caminho), "A\xE7\xE3o \x80\r\n\r\nfim\r\n");
    EXPECT_THAT(LeLinhas(caminho), ElementsAre("Ação €", "", "fim"));
    EXPECT_FALSE(QFile::permissions(caminho) & (QFile::ReadGroup | QFile::ReadOther));
    // A lone LF and a last line without an end are accepted on reading; a missing file counts as
    // no lines and is no error.
    EXPECT_THAT(LeLinhas(Cria("txt/b.txt", "um\ndois")), ElementsAre("um", "dois"));
    EXPECT_TRUE(LeLinhas(CaminhoPrograma("txt/nenhum.txt")).isEmpty());
}

TEST(Arquivos, TextOfOtherProgramsMayBeUnicode) {
    // Bytes count as UTF-8 only if the whole text is valid: one lone E3 in the fifth case turns
    // all of it into Windows-1252, so its correct C3 A3 shows as "Ã£". The UTF-16 case needs the
    // explicit length 6, since the literal contains zero bytes.
    const std::pair<QByteArray, const char*> casos[] = {
        {"Jo\xC3\xA3o \xE2\x82\xAC", "João €"},     {"\xEF\xBB\xBFJOAO", "JOAO"},
        {QByteArray("\xFF\xFEJ\0\xE3\0", 6), "Jã"}, {"CAF\xC9\x85", "CAFÉ…"},
        {"Jo\xC3\xA3o e Jo\xE3o", "JoÃ£o e João"},  {"JO\xC3\xA3O IRM\xC3", "JOÃ£O IRMÃ"},
    };
    for (const auto& [bytes, texto] : casos) EXPECT_EQ(TextoDosBytes(bytes), texto);
}

TEST(Arquivos, AnUnfinishedOrFailedWriteLeavesTheOldFile) {
    const QString caminho = Cria("inteiro/a", "antigo");
    // The temporary dies at the end of this statement without being completed, so its text must be
    // dropped.
    TGravacao(caminho).Escreve("pela metade");
    EXPECT_THROW(CopiaArquivo(CaminhoPrograma("nenhum"), caminho), TErro);
    EXPECT_EQ(LeArquivo(caminho), "antigo");
    // Hidden files are listed too, so a leftover work file whose name starts with a dot would be
    // noticed.
    EXPECT_THAT(QDir(CaminhoPrograma("inteiro")).entryList(QDir::Files | QDir::Hidden), ElementsAre("a"));

    const QByteArray grande(3'000'001, 'x');
    CopiaArquivo(Cria("grande", grande), caminho);
    EXPECT_TRUE(LeArquivo(caminho) == grande);
}

TEST(Arquivos, AFileMustReachTheDiskAndAFolderWhereItsFileSystemCan) {
    EXPECT_NO_THROW(ForcaGravacao(Cria("firme/a", "a")));
    // /proc has no disk behind it, so a folder that cannot be synced there must pass, while a
    // missing path is still an error.
    EXPECT_NO_THROW(ForcaGravacao("/proc/self"));
    EXPECT_THROW(ForcaGravacao(CaminhoPrograma("firme/nenhum")), TErro);
}

TEST(Arquivos, IniValuesKeepTheirSigns) {
    // An ini reader such as QSettings decodes percent signs and splits at commas, which would
    // change this value. Only the first equals sign separates key and value.
    const QString caminho = Cria("a.ini", "; comentário\n[conta]\nsenha=%&a=b,c\n");
    EXPECT_EQ(LeIni(caminho, "conta/senha"), "%&a=b,c");
    EXPECT_EQ(LeIni(caminho, "conta/outra"), "");
}

TEST(Zip, AddsToAnArchiveAndAFailureLeavesItAsItWas) {
    const QString zip = CaminhoPrograma("a.zip");
    AdicionaAoZip(zip, {{Cria("z/a.txt", "velho")}, {Cria("z/b.txt", "")}});
    AdicionaAoZip(zip, {{Cria("z/a.txt", "novo")}});
    // The first entry is good and the second is missing; c.txt must not stay in the archive
    // either.
    EXPECT_THROW(AdicionaAoZip(zip, {{Cria("z/c.txt", "c")}, {CaminhoPrograma("nenhum")}}), TErro);
    EXPECT_THAT(ExtraiZip(zip, CaminhoPrograma("saida")), ElementsAre("a.txt", "b.txt"));
    EXPECT_EQ(LeArquivo(CaminhoPrograma("saida/a.txt")), "novo");
}

TEST(Zip, ExtractionCannotLeaveItsFolder) {
    const QString zip = CaminhoPrograma("hostil.zip");
    const QString origem = Cria("origem", "x");
    // Each name is cut to its last part, whichever slash it uses. "a/.." has no usable last part
    // and is left out, so four entries give three files.
    AdicionaAoZip(zip, {{origem, "../fuga"}, {origem, "..\\..\\Barra"}, {origem, "/tmp/raiz"}, {origem, "a/.."}});
    EXPECT_THAT(ExtraiZip(zip, CaminhoPrograma("cerca/dentro")), ElementsAre("fuga", "Barra", "raiz"));
    EXPECT_TRUE(QDir(CaminhoPrograma("cerca")).entryList(QDir::Files).isEmpty());
    // The function gets the entry's name and returns the name to write; an empty result skips the
    // entry.
    const auto soUm = [](const QString& nome) { return nome == "Barra" ? "barra.MYD" : ""; };
    EXPECT_THAT(ExtraiZip(zip, CaminhoPrograma("escolha"), soUm), ElementsAre("barra.MYD"));
}

TEST(Zip, DamageIsFoundAndOverwritesNothing) {
    const QString zip = CaminhoPrograma("dano.zip");
    AdicionaAoZip(zip, {{Cria("dano/d", QByteArray("conteudo bom ").repeated(50))}});
    EXPECT_NO_THROW(TestaZip(zip));
    QByteArray bytes = LeArquivo(zip);
    // The first entry's header has 30 fixed bytes plus the one-letter name, so byte 36 lies behind
    // both and the archive can still be opened.
    bytes[36] = ~bytes[36];
    GravaArquivo(zip, bytes);
    EXPECT_THROW(TestaZip(zip), TErro);
    // The target folder holds the source file "d", which a careless extraction would replace
    // before noticing the damage.
    EXPECT_THROW(ExtraiZip(zip, CaminhoPrograma("dano")), TErro);
    EXPECT_TRUE(LeArquivo(CaminhoPrograma("dano/d")).startsWith("conteudo bom"));
    EXPECT_THROW(ListaZip(Cria("texto.zip", "isto não é um zip")), TErro);
}

TEST(Processos, ACommandLineGoesThroughNoShell) {
    ASSERT_TRUE(IniciaLinhaComando("touch \"com branco\" a;b"));
    // The program runs on its own, hence the polling. touch creates its files in the order given,
    // so once "a;b" exists "com branco" does too.
    EXPECT_TRUE(QTest::qWaitFor([] { return QFile::exists(CaminhoPrograma("a;b")); }, 30000));
    EXPECT_TRUE(QFile::exists(CaminhoPrograma("com branco")));
    EXPECT_FALSE(IniciaLinhaComando("/nenhum/programa"));
    EXPECT_FALSE(AbreEnderecoWeb("file:///etc/passwd"));
}

}  // namespace
}  // namespace torvic
