#pragma once

#include <algorithm>
#include <span>
#include <vector>

namespace torvic {

/// `itens` in runs of at most `tamanho`, as statements take them. The runs point into `itens`.
template <typename T>
std::vector<std::span<T>> EmLotes(std::span<T> itens, std::size_t tamanho) {
    std::vector<std::span<T>> lotes;
    for (std::size_t i = 0; i < itens.size(); i += tamanho) {
        lotes.push_back(itens.subspan(i, std::min(tamanho, itens.size() - i)));
    }
    return lotes;
}

}  // namespace torvic
