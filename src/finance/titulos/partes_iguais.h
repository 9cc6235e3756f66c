#pragma once

#include <vector>

#include "base/moeda.h"

namespace torvic {

/// `total` in at least one part of whole centavos, the last of which takes the remainder. Rounded, 200,00 in three ends
/// in 66,66; cut, it ends in 66,68. A total so small that rounding up would leave nothing for the last part is cut.
inline std::vector<TMoeda> PartesIguais(TMoeda total, int partes, TArredondamento modo = TArredondamento::Comercial) {
    std::vector<TMoeda> valores(partes, total.Proporcao(1, partes, 2, modo));
    valores.back() = total - valores.front() * (partes - 1);
    const bool falta = modo != TArredondamento::Corte && total > 0 && valores.back() <= 0;
    return falta ? PartesIguais(total, partes, TArredondamento::Corte) : valores;
}

}  // namespace torvic
