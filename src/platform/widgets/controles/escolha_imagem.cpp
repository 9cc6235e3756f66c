#include "platform/widgets/controles/escolha_imagem.h"

#include <QFileDialog>
#include <QImageReader>

#include "platform/texto.h"

namespace torvic {

QImage LeImagem(const QString& caminho) {
    QImageReader leitor(caminho);
    leitor.setAutoTransform(true);
    leitor.setDecideFormatFromContent(true);
    QImage imagem = leitor.read();
    if (imagem.isNull()) throw Erro("O arquivo [" + caminho + "] não é uma imagem.");
    // Scaled, one with a palette would keep to its few colours, and be speckled with them.
    if (imagem.colorCount() > 0) imagem.convertTo(QImage::Format_ARGB32);
    return imagem;
}

QImage PedeImagem(QWidget* pai) {
    const QString caminho = QFileDialog::getOpenFileName(pai, "Escolher imagem", {},
                                                         "Imagens (*.jpg *.jpeg *.png *.bmp *.gif *.JPG *.PNG *.BMP)");
    return caminho.isEmpty() ? QImage() : LeImagem(caminho);
}

}  // namespace torvic
