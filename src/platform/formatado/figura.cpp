/*
 * Writes a picture into the name of an image format as a base64 data URI, and reads such a name
 * back, so that the text needs no file beside it. The size on the page and the pixels stored are
 * limited separately.
 */
#include "platform/formatado/figura.h"

#include "platform/imagem.h"

namespace torvic {

QTextImageFormat FiguraEmbutida(const QImage& imagem, QSizeF tamanho) {
    constexpr QSizeF MaiorNaPagina(640, 640);
    constexpr int MaiorLado = 1600;
    constexpr int MaiorPng = 100'000;
    if (tamanho.isEmpty()) tamanho = imagem.size();
    // Only shrinks: 1280 x 320 becomes 640 x 160, while 300 x 200 stays as it is.
    if (tamanho.boundedTo(MaiorNaPagina) != tamanho) tamanho.scale(MaiorNaPagina, Qt::KeepAspectRatio);
    const QImage guardada = std::max(imagem.width(), imagem.height()) > MaiorLado
                                ? imagem.scaled(MaiorLado, MaiorLado, Qt::KeepAspectRatio, Qt::SmoothTransformation)
                                : imagem;
    // A drawing stays sharp as PNG; a photograph is far smaller as JPEG.
    const QByteArray png = Codificada(guardada, "png");
    QTextImageFormat figura;
    figura.setName(png.size() <= MaiorPng ? "data:image/png;base64," + png.toBase64()
                                          : "data:image/jpeg;base64," + ComoJpeg(guardada).toBase64());
    // A very thin picture, such as 6400 x 2, is scaled to a height of 0.2, which would round to 0.
    figura.setWidth(std::max(1, qRound(tamanho.width())));
    figura.setHeight(std::max(1, qRound(tamanho.height())));
    return figura;
}

QImage ImagemEmbutida(const QString& nome) {
    if (!nome.startsWith("data:image/")) return {};
    const QByteArray bytes = QByteArray::fromBase64(QStringView(nome).sliced(nome.indexOf(',') + 1).toLatin1());
    // A vector picture could in turn name a file.
    for (const char* formato : {"png", "jpeg", "bmp", "gif"})
        if (QImage imagem = QImage::fromData(bytes, formato); !imagem.isNull()) return imagem;
    return {};
}

}  // namespace torvic
