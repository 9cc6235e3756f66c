#pragma once

#include <optional>
#include <string>
#include <string_view>

// Windows-1252 is the code of the database's columns and of the files that banks read.

namespace torvic {

/// The byte of a character, when the code page has one.
std::optional<char> ByteCp1252(char32_t caractere);
char32_t CaractereCp1252(char byte);

/// One byte per character. What the code page lacks, and broken UTF-8, becomes `substituto`.
std::string ParaCp1252(std::string_view utf8, char substituto = '?');
/// To UTF-8. Every byte has a character, so nothing is lost.
std::string DeCp1252(std::string_view bytes);

/// The number of characters of a UTF-8 text.
std::size_t Comprimento(std::string_view utf8);

}  // namespace torvic
