#pragma once

#include <QStringList>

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

/// The same for many products, in one pass over the movements and with no message.
void RecontaProdutos(const QStringList& codigos, const QString& empresa);

}  // namespace torvic
