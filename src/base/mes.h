#pragma once

#include "base/data.h"

namespace torvic {

inline TData InicioDoMes(TData dia) {
    return {dia.Ano(), dia.Mes(), 1};
}

inline TData FimDoMes(TData dia) {
    return {dia.Ano(), dia.Mes(), UltimoDiaDoMes(dia.Ano(), dia.Mes())};
}

}  // namespace torvic
