/*
 * Lists four built-in icons and then the stored pictures by `imfast`, so the stored ones start at
 * position 4.
 */
#include "common/imagens/grupos.h"

#include <QListWidget>

#include "db/acesso/comandos.h"
#include "platform/widgets/aparencia/icones.h"

namespace torvic {

QList<QIcon> MontaImagemGrupoFast(QListWidget* visao) {
    QList<QIcon> imagens;
    for (const char* nome : {"estoque", "food", "tag", "draw-star"}) imagens << Icone(nome);
    for (const TLinha& linha : LeSql("select imreal from imggrupofastfood where imreal<>'' order by imfast")) {
        // Data that cannot be decoded still takes a place, so later positions do not shift.
        imagens << QPixmap::fromImage(QImage::fromData(linha[0].Bytes()));
    }
    if (visao) {
        visao->clear();
        // `count()` is read before the item is added, so labels start at 0.
        for (const QIcon& imagem : imagens) new QListWidgetItem(imagem, QString::number(visao->count()), visao);
    }
    return imagens;
}

}  // namespace torvic
