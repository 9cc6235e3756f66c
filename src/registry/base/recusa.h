#pragma once

#include <QWidget>

#include "core/mensagem.h"
#include "registry/base/regras.h"

namespace torvic {

/// Runs a rule. Its `TErroDeCampo` becomes a message, and the focus goes to the control of `area` named after the
/// field.
template <class TRegra>
auto RecusandoEm(const QWidget* area, const TRegra& regra) {
    try {
        return regra();
    } catch (const TErroDeCampo& erro) {
        Recusa(erro.what(), area->findChild<QWidget*>(erro.Campo.toLower()));
    }
}

/// Gives a control the name by which a refusal finds it.
template <class T>
T* ComNome(const QString& campo, T* controle) {
    controle->setObjectName(campo);
    return controle;
}

}  // namespace torvic
