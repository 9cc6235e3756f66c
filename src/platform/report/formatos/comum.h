#pragma once

#include <span>

#include "platform/report/exportacao.h"

namespace torvic {

/// Calls `acao` with the number of each page asked for, reporting progress.
void ParaCadaPagina(const TDocumento& documento, const TExportacao& como, const std::function<void(int)>& acao);

/// Puts items with a `Caixa` into rows, top to bottom and then left to right. Tops that nearly agree share a row.
template <class T>
std::vector<std::vector<T>> EmFileiras(std::vector<T> itens) {
    constexpr double MesmaFileira = 1.2;
    std::ranges::stable_sort(itens, {}, [](const T& item) { return item.Caixa.top(); });
    std::vector<std::vector<T>> fileiras;
    for (T& item : itens) {
        if (fileiras.empty() || item.Caixa.top() - fileiras.back().front().Caixa.top() > MesmaFileira)
            fileiras.emplace_back();
        fileiras.back().push_back(std::move(item));
    }
    for (auto& fileira : fileiras)
        std::ranges::stable_sort(fileira, {}, [](const T& item) { return item.Caixa.left(); });
    return fileiras;
}

/// The texts among `operacoes`, except the turned ones. Each box is moved down to its first baseline, where the
/// texts of one row agree whatever their size.
std::vector<TOpTexto> TextosDe(std::span<const TOperacao> operacoes);

}  // namespace torvic
