/*
 * Reads and writes whole files on top of QFile and `TGravacao`. Reading checks the error state of
 * the file as well as the returned data, and each write ends in `Conclui`, without which the
 * destination keeps its old content. The line functions add decoding and line ends to the same two
 * paths.
 */
#include "platform/system/arquivos/arquivo.h"

#include <fcntl.h>
#include <unistd.h>

#include <QFileInfo>
#include <QSettings>
#include <cerrno>

#include "base/cp1252.h"
#include "base/erro.h"
#include "platform/system/arquivos/codificacao.h"

namespace torvic {
namespace {

// QFile can return part of the data and report the failure only through `error`, so both are
// tested.
void ExigeLeitura(bool leu, const QFile& arquivo) {
    if (leu && arquivo.error() == QFile::NoError) return;
    throw TErro(("Não foi possível ler o arquivo " + arquivo.fileName() + ": " + arquivo.errorString()).toStdString());
}

bool Descarrega(const QString& caminho) {
    const int descritor = open(QFile::encodeName(caminho), O_RDONLY | O_CLOEXEC);
    if (descritor < 0) return false;
    // File systems that cannot do it say so: for a folder, those that a virtual machine shares with its host.
    const bool gravado = fsync(descritor) == 0 || errno == EINVAL;
    // The close comes first in the condition so that the descriptor is released even when the
    // flush failed.
    return close(descritor) == 0 && gravado;
}

}  // namespace

QByteArray LeArquivo(const QString& caminho) {
    QFile arquivo(caminho);
    ExigeLeitura(arquivo.open(QIODevice::ReadOnly), arquivo);
    const QByteArray conteudo = arquivo.readAll();
    ExigeLeitura(true, arquivo);
    return conteudo;
}

void GravaArquivo(const QString& caminho, const QByteArray& conteudo, TAcessoArquivo acesso) {
    TGravacao gravacao(caminho, acesso);
    gravacao.Escreve(conteudo);
    gravacao.Conclui();
}

void CopiaArquivo(const QString& origem, const QString& destino) {
    QFile arquivo(origem);
    // The source is opened before the destination, so a missing source fails before any writing
    // starts.
    ExigeLeitura(arquivo.open(QIODevice::ReadOnly), arquivo);
    TGravacao gravacao(destino);
    while (!arquivo.atEnd()) {
        const QByteArray trecho = arquivo.read(1 << 20);
        // Before the end of the file an empty piece means a failed read; without this test the
        // loop would never end.
        ExigeLeitura(!trecho.isEmpty(), arquivo);
        gravacao.Escreve(trecho);
    }
    gravacao.Conclui();
}

void ForcaGravacao(const QString& caminho) {
    if (!Descarrega(caminho)) throw TErro(("Não foi possível gravar o arquivo " + caminho + '.').toStdString());
    // The file's name is an entry of its folder, which has to be flushed separately.
    Descarrega(QFileInfo(caminho).path());
}

QStringList LeLinhas(const QString& caminho) {
    if (!QFile::exists(caminho)) return {};
    QStringList linhas = TextoDosBytes(LeArquivo(caminho)).replace("\r\n", "\n").split('\n');
    // The final line end leaves an empty piece after the split: "a\r\nb\r\n" gives "a", "b" and
    // "". An empty file splits into one empty piece and so has no lines.
    if (linhas.last().isEmpty()) linhas.removeLast();
    return linhas;
}

void GravaLinhas(const QString& caminho, const QStringList& linhas, TAcessoArquivo acesso) {
    QString texto;
    for (const QString& linha : linhas) texto += linha + "\r\n";
    GravaArquivo(caminho, QByteArray::fromStdString(ParaCp1252(texto.toStdString())), acesso);
}

QString LeIni(const QString& caminho, const QString& chave) {
    // QSettings reads a value with commas as a list.
    return QSettings(caminho, QSettings::IniFormat).value(chave).toStringList().join(',');
}

}  // namespace torvic
