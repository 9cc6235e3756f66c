#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/data.h"

namespace torvic::boleto {

enum class TMascara : std::uint8_t { ddmmaa, ddmmaaaa, aaaammdd };
using enum TMascara;

constexpr int LarguraDe(TMascara mascara) {
    return mascara == ddmmaa ? 6 : 8;
}

/// Zeros for no date.
std::string FormataData(TData data, TMascara mascara);
/// Two-digit years are in the 2000s. Zeros, blanks and a day that does not exist give no date.
TData LeData(std::string_view texto, TMascara mascara);

}  // namespace torvic::boleto
