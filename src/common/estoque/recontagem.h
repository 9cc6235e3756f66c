#pragma once

#include <QString>

#include "base/moeda.h"

namespace torvic {

struct TOpcoesRecontagem {
    bool Perguntar = false;
    /// Tells the user whether the balance was right.
    bool Avisar = false;
};

/// Recounts one product of one company, logs the outcome and returns the balance. A failure throws and leaves the old
/// one. A service is zeroed, with a message: so never call it inside a transaction.
TMoeda RecontaProduto(const QString& codigo, const QString& empresa, TOpcoesRecontagem opcoes = {});

}  // namespace torvic
