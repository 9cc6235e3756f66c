#pragma once

#include "platform/widgets/controles/marcas.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/leiaute.h"

namespace torvic {

/// The list under a caption. A click on the caption ticks every item, or none when all were.
inline TItem ComMarcaTodos(const QString& rotulo, TListaMarcavel* lista) {
    const TItem item{rotulo, lista};
    QLabel* legenda = RotuloDe(lista);
    legenda->setToolTip("Marcar ou desmarcar todos");
    legenda->setCursor(Qt::PointingHandCursor);
    AoClicar(legenda, [lista] { lista->MarcaTodos(!lista->TodosMarcados()); });
    return item;
}

}  // namespace torvic
