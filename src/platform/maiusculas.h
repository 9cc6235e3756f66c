#pragma once

#include <QString>

namespace torvic {

/// Upper case for text that is stored or looked up. `QString::toUpper` will not do: it makes "SS" of "ß", and of "µ" a
/// Greek letter that the server refuses to compare with a column.
inline QString EmMaiusculas(QString texto) {
    for (QChar& letra : texto) {
        if (letra != u'µ') letra = letra.toUpper();
    }
    return texto;
}

}  // namespace torvic
