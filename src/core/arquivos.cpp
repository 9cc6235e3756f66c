#include "core/arquivos.h"

#include <QFile>
#include <QFileInfo>

#include "platform/system/arquivo.h"
#include "platform/system/zip.h"

namespace torvic {

void ApagaArquivo(const QString& arquivo) {
    QFile::remove(arquivo);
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

void Compacta(const QString& arquivo, const QString& zip) {
    AdicionaAoZip(zip, {{arquivo}});
}

}  // namespace torvic
