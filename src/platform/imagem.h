#pragma once

#include <QByteArray>
#include <QImage>

namespace torvic {

/// The picture with white in place of its transparency.
QImage SobreBranco(const QImage& imagem);

/// The picture, laid on white, as the bytes of a file. Throws `TErro`.
QByteArray Codificada(const QImage& imagem, const char* formato, int qualidade = -1);

/// As the database keeps pictures.
inline QByteArray ComoJpeg(const QImage& imagem) {
    return Codificada(imagem, "JPEG", 90);
}

}  // namespace torvic
