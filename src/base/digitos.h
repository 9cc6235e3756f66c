#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace torvic {

constexpr bool EhDigito(char c) {
    return c >= '0' && c <= '9';
}

/// Not empty, and nothing but 0 to 9.
bool TodoDigitos(std::string_view texto);
std::string SoDigitos(std::string_view texto);
/// Without the blanks and control characters at either end.
std::string_view Aparado(std::string_view texto);
/// "007" gives "7" and "000" gives "".
std::string_view SemZerosAEsquerda(std::string_view texto);
/// Pads to `largura`. A longer text comes back whole.
std::string ZerosAEsquerda(std::string_view texto, std::size_t largura);
std::string ZerosAEsquerda(std::int64_t numero, std::size_t largura);
/// "1234567" gives "1.234.567".
std::string ComMilhar(std::string_view digitos);

/// An optional sign and digits, with blanks around them or not.
std::optional<std::int64_t> LeInteiro(std::string_view texto);
/// "-1.234,5" gives "-1234.5". A "." must be followed by three digits, so "3.5" is no number.
std::optional<std::string> DecimalDeBrasileiro(std::string_view texto);

}  // namespace torvic
