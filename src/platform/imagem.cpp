/*
 * Turns a picture into the bytes of a file, on a white ground, so that formats without
 * transparency, such as JPEG, show white there.
 */
#include "platform/imagem.h"

#include <QBuffer>
#include <QPainter>

#include "base/erro.h"

namespace torvic {

QImage SobreBranco(const QImage& imagem) {
    if (!imagem.hasAlphaChannel()) return imagem;
    QImage opaca(imagem.size(), QImage::Format_RGB32);
    opaca.fill(Qt::white);
    // The painter is a temporary, so painting has ended before `opaca` is returned.
    QPainter(&opaca).drawImage(opaca.rect(), imagem);
    return opaca;
}

QByteArray Codificada(const QImage& imagem, const char* formato, int qualidade) {
    QBuffer saida;
    if (!SobreBranco(imagem).save(&saida, formato, qualidade)) {
        throw TErro(std::string("Não foi possível gerar a imagem ") + formato);
    }
    return saida.data();
}

}  // namespace torvic
