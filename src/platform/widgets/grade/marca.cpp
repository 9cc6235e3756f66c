#include "platform/widgets/grade/marca.h"

#include "platform/widgets/estilo.h"

namespace torvic {

QIcon CaixaDeMarca(bool marcada) {
    const QString chave = marcada ? "caixa-marcada" : "caixa-vazia";
    QPixmap figura;
    if (QPixmapCache::find(chave, &figura)) return figura;
    figura = QPixmap(48, 48);
    figura.fill(Qt::transparent);
    QPainter pintor(&figura);
    pintor.setRenderHint(QPainter::Antialiasing);
    pintor.setPen(QPen(Cores::TextoSuave, 3));
    pintor.setBrush(Cores::Branco);
    pintor.drawRoundedRect(QRectF(4.5, 4.5, 39, 39), 5, 5);
    pintor.setPen(QPen(Cores::Verde, 7, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    if (marcada) pintor.drawPolyline(QPolygon({{13, 25}, {21, 34}, {36, 14}}));
    pintor.end();
    QPixmapCache::insert(chave, figura);
    return figura;
}

}  // namespace torvic
