/*
 * Puts a number before its noun; only 1 takes the singular, so 0 is plural.
 */
#pragma once

#include <QString>

namespace torvic {

/// "1 título", "3 títulos".
inline QString Quantos(qint64 numero, const QString& um, const QString& muitos) {
    return QString::number(numero) + ' ' + (numero == 1 ? um : muitos);
}

}  // namespace torvic
