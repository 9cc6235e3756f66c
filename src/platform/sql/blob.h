#pragma once

#include "platform/sql/gravavel.h"
#include "platform/sql/valor.h"

namespace torvic {

/// Long texts are stored in blob columns, as Windows-1252. The server converts nothing there, so a statement must take
/// them through this. It refuses what `ExigeGravavel` does.
inline QByteArray ParaBlob(const QString& texto) {
    ExigeGravavel(texto.toStdString());
    return TValor(texto).Bytes();
}

}  // namespace torvic
