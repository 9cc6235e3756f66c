#include <gmock/gmock.h>

#include <QDirIterator>
#include <QRegularExpression>

#include "common/chaves/definicoes.h"
#include "platform/system/arquivos/arquivo.h"

// A right without a line is denied to everybody, and a switch without one is off for good. This finds the keys that are
// written out in code and in the table editor's catalogue; one that is put together at run time fails whichever test
// reaches it (see `ConfereChave`).

namespace torvic {
namespace {

struct TUso {
    const TDefinicoes& Definicoes;
    const char* Arquivos;
    /// Captures `chave` and, for a family of rights, its `comandos`.
    const char* Padrao;
};

QStringList Chaves(const QRegularExpressionMatch& uso) {
    static const QHash<QChar, QString> verbos{{'I', "incluir"}, {'A', "alterar"}, {'E', "excluir"}, {'P', "imprimir"}};
    QStringList chaves;
    for (const QChar comando : uso.captured("comandos")) chaves << uso.captured("chave") + verbos[comando.toUpper()];
    return chaves.isEmpty() ? QStringList{uso.captured("chave")} : chaves;
}

TEST(Definicoes, EveryKeyThatTheProgramTestsHasALine) {
    constexpr char Codigo[] = R"(\.(cpp|h)$)", Catalogo[] = R"(^tables/.*\.txt$)";
    const TUso usos[] = {
        {SenhaBase(), Codigo, R"re((?:\bTemDireito\(|\.Direito =)\s*"(?<chave>\w+)"(?!\s*\+))re"},
        {SenhaBase(), Codigo, R"re(\bEstadoBotao\([^;"]*,\s*"(?!true"|false")(?<chave>\w+)"\))re"},
        {SenhaBase(), Codigo, R"re(\bSolicitaLiberacao\([^;]*?\.Chave =\s*"(?!Supervisor")(?<chave>\w+)")re"},
        {ConfigBase(), Codigo, R"re(\bConfigAtiva\(\s*"(?<chave>\w+)"\))re"},
        {ConfigBase(), Codigo, R"re((?:\bGravaConfigAtiva\(|\.Interruptor =)\s*"(?<chave>\w+)")re"},
        {ConfigBaseLocal(), Codigo, R"re(\b(?:Grava)?ConfigLocal\(\s*"(?<chave>\w+)")re"},
        {SenhaBase(), Catalogo, R"(^ +rights (?<comandos>\w+) (?<chave>\w+))"},
        {SenhaBase(), Catalogo, R"((?:^ +right \S+|^ [^#\n]*\b(?:(?:if|and|not) right|editor \w+)) (?<chave>\w+))"},
        {ConfigBase(), Catalogo, R"(^ [^#\n]*\b(?:if|and|not) switch (?<chave>\w+))"},
    };

    QStringList semLinha;
    bool achouAlguma = false;
    for (QDirIterator arquivos(TORVIC_FONTES, QDir::Files, QDirIterator::Subdirectories); arquivos.hasNext();) {
        const QString nome = QDir(TORVIC_FONTES).relativeFilePath(arquivos.next());
        const QString texto = LeArquivo(arquivos.filePath());
        for (const TUso& uso : usos) {
            if (!nome.contains(QRegularExpression(uso.Arquivos))) continue;
            for (const auto& achado :
                 QRegularExpression(uso.Padrao, QRegularExpression::MultilineOption).globalMatch(texto)) {
                achouAlguma = true;
                for (const QString& chave : Chaves(achado))
                    if (!uso.Definicoes.Busca(chave)) semLinha << nome + ": " + chave;
            }
        }
    }
    EXPECT_TRUE(achouAlguma);
    EXPECT_TRUE(semLinha.isEmpty()) << "add a line to src/common/chaves/resources for:\n"
                                    << semLinha.join('\n').toStdString();
}

}  // namespace
}  // namespace torvic
