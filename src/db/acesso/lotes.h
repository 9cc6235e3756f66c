#pragma once

#include <future>

#include "base/lotes.h"
#include "db/acesso/comandos.h"

namespace torvic {

/// Runs the statement that `comando` makes of each batch of `itens`. While the server works on one, another thread
/// writes the next, so `comando` may only read.
template <typename T, typename TComando>
void GravaEmLotes(std::span<T> itens, std::size_t porComando, const TComando& comando) {
    const std::vector<std::span<T>> lotes = EmLotes(itens, porComando);
    if (lotes.empty()) return;
    TSql atual = comando(lotes.front());
    for (std::size_t i = 1; i < lotes.size(); ++i) {
        std::future<TSql> proximo = std::async(comando, lotes[i]);
        GravaSql(atual);
        atual = proximo.get();
    }
    GravaSql(atual);
}

}  // namespace torvic
