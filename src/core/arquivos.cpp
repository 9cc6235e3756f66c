#include "core/arquivos.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>

#include "platform/system/arquivos/arquivo.h"
#include "platform/system/arquivos/pasta.h"
#include "platform/system/arquivos/zip.h"

namespace torvic {

void ApagaArquivo(const QString& arquivo) {
    QFile::remove(arquivo);
}

void ApagaArquivosMascara(const QString& mascara) {
    const QFileInfo modelo(mascara);
    QDir pasta = modelo.dir();
    for (const QString& nome : pasta.entryList({modelo.fileName()}, QDir::Files)) pasta.remove(nome);
}

qint64 TamanhoArquivo(const QString& arquivo) {
    return QFile::exists(arquivo) ? QFileInfo(arquivo).size() : 50;
}

void GravaTexto(const QString& arquivo, const QString& texto) {
    GravaLinhas(arquivo, {texto});
}

QString LeTexto(const QString& arquivo) {
    return LeLinhas(arquivo).value(0);
}

void CriaMarcador(const QString& nome, const QString& pasta) {
    GravaTexto(CaminhoPrograma(nome), {});
    CopiaArquivo(CaminhoPrograma(nome), QDir(pasta).filePath(nome.toLower() + ".db"));
}

void Compacta(const QString& arquivo, const QString& zip) {
    AdicionaAoZip(zip, {{arquivo}});
}

}  // namespace torvic
