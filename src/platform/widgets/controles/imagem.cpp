/*
 * Shows a picture and stores it as a JPEG that fits its column. A picture given by the program is
 * kept in imagem_ first and then goes through DefineTexto; one from a field is decoded in
 * ExibeCampo, which remembers the bytes in bytes_ to skip equal ones.
 */
#include "platform/widgets/controles/imagem.h"

#include <QPainter>

#include "platform/imagem.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/aparencia/icones.h"
#include "platform/widgets/controles/escolha_imagem.h"

namespace torvic {

TImagem::TImagem() : TControleDeDados(this) {
    setFrameShape(StyledPanel);
    setMinimumSize(48, 48);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

TImagem::TImagem(TDataset& dados, const QString& campo) : TImagem() {
    Liga(dados, campo);
}

void TImagem::DefineImagem(const QImage& imagem) {
    // Bound to a dataset that has no field to offer now, the picture would have nowhere to go.
    if (Dataset() && !Campo()) return;
    imagem_ = imagem;
    // Texto() is derived from imagem_, so the picture must already be in place.
    DefineTexto(Texto());
}

void TImagem::CarregaArquivo(const QString& caminho) {
    DefineImagem(LeImagem(caminho));
}

void TImagem::Exibe(const QString& texto) {
    if (texto.isEmpty()) imagem_ = {};
    // The picture may no longer match those bytes, so the next ExibeCampo has to decode again.
    bytes_.reset();
    update();
}

void TImagem::ExibeCampo(const TCampo* campo) {
    const QByteArray bytes = campo ? campo->Bytes() : QByteArray();
    if (bytes == bytes_) return;
    bytes_ = bytes;
    imagem_ = QImage::fromData(bytes);
    update();
}

void TImagem::GravaEm(TCampo& campo) {
    if (imagem_.isNull()) return campo.Limpa();
    // Even the largest column must travel in one packet.
    constexpr qint64 Teto = 1 << 20;
    const qint64 limite = campo.Tamanho() > 0 ? std::min(campo.Tamanho(), Teto) : Teto;
    QByteArray bytes = ComoJpeg(imagem_);
    // Each try scales the full picture, not the previous try, so losses do not add up: 1600 wide
    // gives 1200, 900, 675. It ends at 16 or less.
    for (int largura = imagem_.width() * 3 / 4; bytes.size() > limite && largura > 16; largura = largura * 3 / 4) {
        bytes = ComoJpeg(imagem_.scaledToWidth(largura, Qt::SmoothTransformation));
    }
    campo = bytes;
}

void TImagem::paintEvent(QPaintEvent* evento) {
    {
        // The inner block ends this painter before QFrame opens its own on the same widget to draw
        // the frame.
        QPainter pintor(this);
        pintor.fillRect(contentsRect(), Cores::Branco);
        const QRect area = contentsRect().adjusted(2, 2, -2, -2);
        QRect destino({}, imagem_.isNull() ? QSize(32, 32) : imagem_.size());
        // It only shrinks: 400 by 200 in an area of 100 by 100 becomes 100 by 50, while a small
        // picture keeps its size.
        if (destino.width() > area.width() || destino.height() > area.height()) {
            destino.setSize(destino.size().scaled(area.size(), Qt::KeepAspectRatio));
        }
        destino.moveCenter(area.center());
        if (imagem_.isNull()) {
            Tingido(QIcon::fromTheme("insert-image"), Cores::Borda).paint(&pintor, destino);
        } else {
            // Scaled to the screen's real pixels, so that it stays sharp at a ratio of 2. The
            // proportion is already in destino.
            const QSize pontos = destino.size() * devicePixelRatio();
            pintor.drawImage(destino, imagem_.scaled(pontos, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
        }
    }
    QFrame::paintEvent(evento);
}

}  // namespace torvic
