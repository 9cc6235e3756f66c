/*
 * Keeps the program folder in one variable for the whole process and builds checked paths below
 * it. `DefinePastaPrograma` has to run before paths are asked for, since those already handed out
 * do not follow a change.
 */
#include "platform/system/arquivos/pasta.h"

#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>

#include <algorithm>

#include "base/erro.h"

namespace torvic {
namespace {

QString& PastaDefinida() {
    static QString pasta = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + "/torvic";
    return pasta;
}

}  // namespace

void DefinePastaPrograma(const QString& pasta) {
    const QString absoluta = QDir::cleanPath(QDir(pasta).absolutePath());
    QDir().mkpath(QFileInfo(absoluta).path());
    // Only the last folder gets the private permissions, so its parents are made first. `mkdir`
    // also fails when the folder exists, hence the separate `isDir` test.
    QDir().mkdir(absoluta, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    if (!QFileInfo(absoluta).isDir()) throw TErro(("Não foi possível criar a pasta " + absoluta).toStdString());
    PastaDefinida() = absoluta;
}

QString PastaPrograma() {
    return PastaDefinida();
}

QString CaminhoPrograma(const QString& relativo) {
    // "Dados\ABC.txt" becomes "dados/abc.txt". Empty parts are dropped, so a leading slash does
    // not make the path absolute; a ".." part is refused below.
    const QStringList partes = relativo.toLower().replace('\\', '/').split('/', Qt::SkipEmptyParts);
    if (!std::ranges::all_of(partes, NomeSimples)) throw TErro(("Caminho inválido: " + relativo).toStdString());
    return partes.isEmpty() ? PastaPrograma() : PastaPrograma() + '/' + partes.join('/');
}

QString PreparaCaminho(const QString& relativo) {
    const QString caminho = CaminhoPrograma(relativo);
    QDir().mkpath(QFileInfo(caminho).path());
    return caminho;
}

QString PreparaCaminho(const QString& pasta, const QString& nome) {
    // The prepared path is in lower case, so its last part is replaced by `nome` as given.
    return QFileInfo(PreparaCaminho(pasta + '/' + nome)).dir().filePath(nome);
}

bool NomeSimples(const QString& nome) {
    const auto proibido = [](QChar c) { return c == '/' || c == '\\' || c.unicode() < ' '; };
    return !nome.isEmpty() && nome != "." && nome != ".." && std::ranges::none_of(nome, proibido);
}

}  // namespace torvic
