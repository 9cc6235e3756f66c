/*
 * Turns each Windows-1252 byte into a three-digit number by a linear formula, and back by its
 * inverse.
 */
#include "core/conversao/codigo_digitos.h"

#include "base/cp1252.h"
#include "core/conversao/numeros.h"

namespace torvic {
namespace {

// Installed files depend on these two.
constexpr int Fator = 3;
// Codes 0 to 255 become 107 to 872, so three digits always suffice: "A" is 65 and gives 302, and
// (302 - 107) / 3 is 65 again.
constexpr int Parcela = 107;

}  // namespace

QString CodificaDigitos(const QString& texto) {
    QString digitos;
    for (const uchar codigo : ParaCp1252(texto.toStdString())) digitos += ZerosEsquerda(codigo * Fator + Parcela, 3);
    return digitos;
}

QString DecodificaDigitos(const QString& digitos) {
    std::string bytes;
    for (qsizetype i = 0; i < digitos.size(); i += 3) {
        bytes += static_cast<char>((TextoParaInteiro(digitos.mid(i, 3)) - Parcela) / Fator);
    }
    return QString::fromStdString(DeCp1252(bytes));
}

}  // namespace torvic
