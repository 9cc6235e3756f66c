#pragma once

#include <QString>

namespace torvic {

/// Upper case for text that is stored or looked up. `QString::toUpper` will not do: it makes "SS" of "ß", and of "µ"
/// and "ƒ" capitals that the tables cannot hold.
inline QString EmMaiusculas(QString texto) {
    for (QChar& letra : texto) {
        if (letra != u'µ' && letra != u'ƒ') letra = letra.toUpper();
    }
    return texto;
}

}  // namespace torvic
