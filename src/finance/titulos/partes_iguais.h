#pragma once

#include <vector>

#include "base/moeda.h"

namespace torvic {

/// `total` in at least one part of whole centavos, the last of which takes the remainder. Rounded, 200,00 in three ends
/// in 66,66 and a tiny total may end below zero; cut, it ends in 66,68.
inline std::vector<TMoeda> PartesIguais(TMoeda total, int partes, TArredondamento modo = TArredondamento::Comercial) {
    std::vector<TMoeda> valores(partes, total.Proporcao(1, partes, 2, modo));
    valores.back() = total - valores.front() * (partes - 1);
    return valores;
}

}  // namespace torvic
