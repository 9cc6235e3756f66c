#pragma once

#include <QPoint>

#include "platform/widgets/eventos.h"

namespace torvic {

/// One step in the direction of an arrow key; null for any other key.
inline QPoint DirecaoDaSeta(const TTecla& tecla) {
    return {(tecla.Codigo == Qt::Key_Right) - (tecla.Codigo == Qt::Key_Left),
            (tecla.Codigo == Qt::Key_Down) - (tecla.Codigo == Qt::Key_Up)};
}

}  // namespace torvic
