/*
 * Finds characters that Windows-1252 lacks, and either refuses the text or replaces them by
 * converting there and back.
 */
#include "platform/sql/gravavel.h"

#include "base/cp1252.h"
#include "platform/texto.h"

namespace torvic {

QString CaractereNaoGravavel(std::string_view utf8) {
    const auto continua = [](char c) { return (c & 0xC0) == 0x80; };
    for (std::size_t i = 0; i < utf8.size();) {
        const std::size_t inicio = i++;
        // ASCII always fits, so it skips the costlier conversion.
        if (!(utf8[inicio] & 0x80)) continue;
        while (i < utf8.size() && continua(utf8[i])) ++i;
        // For "✓", bytes E2 9C 93, the loop has added the two continuation bytes, so a whole
        // character is converted.
        const QString caractere = ParaQt(utf8.substr(inicio, i - inicio));
        if (ForaDoCp1252(caractere) >= 0) return caractere;
    }
    return {};
}

void ExigeGravavel(std::string_view utf8) {
    const QString caractere = CaractereNaoGravavel(utf8);
    if (!caractere.isEmpty())
        throw Erro("O caractere [" + caractere + "] não pode ser gravado. Apague-o e tente de novo.");
}

QString ComoGravavel(const QString& texto) {
    return ParaQt(DeCp1252(ParaCp1252(texto.toStdString())));
}

}  // namespace torvic
