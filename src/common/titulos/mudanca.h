#pragma once

#include "base/evento.h"

namespace torvic {

/// Titles were written here and committed. Windows that show some follow it through a `TTitulosEmDia`.
inline TEvento<> TitulosMudaram;

}  // namespace torvic
