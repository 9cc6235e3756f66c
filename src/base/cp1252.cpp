/*
 * Converts text between UTF-8 and Windows-1252, one character at a time by way of its Unicode
 * number. Bytes below 0x80 and from 0xA0 up equal that number; the rest go through `Altos`, by
 * position in one direction and by search in the other.
 */
#include "base/cp1252.h"

#include <algorithm>

namespace torvic {
namespace {

/// Bytes 0x80 to 0x9F. The five without a character stand for themselves, as they do in the server.
constexpr std::u32string_view Altos = U"€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8DŽ\x8F\x90‘’“”•–—˜™š›œ\x9DžŸ";
// The position in the table is the byte less 0x80, so a character lost or added would shift all
// that follow.
static_assert(Altos.size() == 32);

// Has no byte in the code page, so broken input ends up as `substituto`.
constexpr char32_t Invalido = 0xFFFD;

bool Continuacao(char byte) {
    return (byte & 0xC0) == 0x80;
}

// Removes at least one byte per call, which is what ends the loop in `ParaCp1252`. The text must
// not be empty.
char32_t TiraCaractere(std::string_view& utf8) {
    const auto primeiro = static_cast<unsigned char>(utf8.front());
    utf8.remove_prefix(1);
    if (primeiro < 0x80) return primeiro;
    // A continuation byte without a lead, or C0 and C1, which could only begin overlong forms.
    if (primeiro < 0xC2) return Invalido;
    const int seguintes = primeiro < 0xE0 ? 1 : primeiro < 0xF0 ? 2 : 3;
    char32_t caractere = primeiro & (0x3F >> seguintes);
    for (int i = 0; i < seguintes; ++i) {
        // The byte that broke the sequence is left in place and read as the start of the next
        // character.
        if (utf8.empty() || !Continuacao(utf8.front())) return Invalido;
        caractere = caractere << 6 | (utf8.front() & 0x3F);
        utf8.remove_prefix(1);
    }
    // Refuses overlong forms such as E0 82 A9, which would otherwise pass for ©.
    return seguintes > 1 && caractere < 0x800 ? Invalido : caractere;
}

}  // namespace

std::optional<char> ByteCp1252(char32_t caractere) {
    if (caractere < 0x80 || (caractere >= 0xA0 && caractere <= 0xFF)) return static_cast<char>(caractere);
    const auto posicao = Altos.find(caractere);
    if (posicao == Altos.npos) return {};
    return static_cast<char>(0x80 + posicao);
}

char32_t CaractereCp1252(char byte) {
    const auto codigo = static_cast<unsigned char>(byte);
    return codigo >= 0x80 && codigo < 0xA0 ? Altos[codigo - 0x80] : codigo;
}

std::string ParaCp1252(std::string_view utf8, char substituto) {
    std::string bytes;
    bytes.reserve(utf8.size());
    while (!utf8.empty()) bytes += ByteCp1252(TiraCaractere(utf8)).value_or(substituto);
    return bytes;
}

std::string DeCp1252(std::string_view bytes) {
    std::string utf8;
    utf8.reserve(bytes.size());
    for (const char byte : bytes) {
        const char32_t caractere = CaractereCp1252(byte);
        if (caractere < 0x80) {
            utf8 += byte;
            continue;
        }
        if (caractere < 0x800) {
            utf8 += static_cast<char>(0xC0 | caractere >> 6);
        } else {
            // The euro sign, U+20AC, becomes E2 82 AC. Nothing in `Altos` needs four bytes.
            utf8 += static_cast<char>(0xE0 | caractere >> 12);
            utf8 += static_cast<char>(0x80 | (caractere >> 6 & 0x3F));
        }
        utf8 += static_cast<char>(0x80 | (caractere & 0x3F));
    }
    return utf8;
}

std::size_t Comprimento(std::string_view utf8) {
    // "ação" has 6 bytes, 2 of them continuations, hence 4 characters.
    return utf8.size() - std::ranges::count_if(utf8, Continuacao);
}

}  // namespace torvic
