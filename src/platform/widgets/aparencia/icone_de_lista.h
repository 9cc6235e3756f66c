#pragma once

#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/aparencia/icones.h"

namespace torvic {

/// For an item of a list or tree: it turns white on the chosen row. Null for an empty name.
inline QIcon IconeDeLista(const QString& nome, int lado = 22) {
    if (nome.isEmpty()) return {};
    const QIcon original = Icone(nome);
    QIcon icone(original.pixmap(lado));
    icone.addPixmap(Tingido(original, Cores::Branco).pixmap(lado), QIcon::Selected);
    return icone;
}

}  // namespace torvic
