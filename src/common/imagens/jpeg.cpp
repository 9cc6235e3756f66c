/*
 * Encodes the picture in memory and writes the file only after that succeeds, so an unreadable
 * source leaves no output.
 */
#include "common/imagens/jpeg.h"

#include <QBuffer>
#include <QFileInfo>
#include <QImage>

#include "platform/system/arquivos/arquivo.h"
#include "platform/texto.h"

namespace torvic {

QString BmpParaJpg(const QString& arquivo, int qualidade) {
    QBuffer jpeg;
    if (!QImage::fromData(LeArquivo(arquivo)).save(&jpeg, "JPEG", qualidade == 0 ? 100 : qualidade)) {
        throw Erro("O arquivo " + arquivo + " não é uma imagem.");
    }
    const QFileInfo origem(arquivo);
    // Only the last extension is replaced: "a.b.bmp" becomes "a.b.jpg".
    const QString destino = origem.path() + "/" + origem.completeBaseName() + ".jpg";
    GravaArquivo(destino, jpeg.data());
    return destino;
}

}  // namespace torvic
