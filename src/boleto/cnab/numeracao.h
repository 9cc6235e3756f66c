#pragma once

#include <string_view>
#include <vector>

#include "boleto/tipos.h"

namespace torvic::boleto::cnab {

/// Refuses a return for that line of it, counted from 0.
[[noreturn]] void RecusaLinha(std::size_t indice, std::string_view motivo);

/// Throws when the numbers of a return's lines, or the counts in its trailers, show that a line is missing, repeated or
/// out of place. CNAB 400 numbers its lines; CNAB 240 numbers the records of each batch. Where a bank leaves these
/// columns blank or zero they prove nothing. Returns whether they are filled.
bool ConfereNumeracao(const std::vector<std::string_view>& linhas, TLayoutRemessa layout);

}  // namespace torvic::boleto::cnab
