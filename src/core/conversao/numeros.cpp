/*
 * Reads and writes numbers in the Brazilian notation. Two strict readers, built on regular
 * expressions, decide what is a number; the lenient ones strip separators first, hand the rest to
 * them and turn a refusal into 0. Writing goes the other way, from Qt's text to one with a decimal
 * comma.
 */
#include "core/conversao/numeros.h"

#include <QRegularExpression>

#include <algorithm>

#include "core/conversao/textos.h"

namespace torvic {

std::optional<qint64> InteiroDoTexto(const QString& texto) {
    // A "$" marks hexadecimal, so "$1F" is 31. Only the sign and the digits are captured, since
    // toLongLong would refuse the "$".
    static const QRegularExpression forma(R"(^([+-]?)(?:([0-9]+)|\$([0-9a-fA-F]+))$)");
    const QRegularExpressionMatch partes = forma.match(Apara(texto));
    const int base = partes.capturedLength(3) > 0 ? 16 : 10;
    bool leu = false;
    const qint64 numero = (partes.captured(1) + partes.captured(2) + partes.captured(3)).toLongLong(&leu, base);
    // Without a match the captures are empty and the conversion fails, as it does for a number
    // beyond 64 bits.
    return leu ? std::optional(numero) : std::nullopt;
}

std::optional<double> RealDoTexto(const QString& texto) {
    // A "." is refused here, so callers must remove thousands separators first.
    static const QRegularExpression forma(R"(^[+-]?([0-9]+,?[0-9]*|,[0-9]+)([eE][+-]?[0-9]+)?$)");
    bool leu = false;
    const double numero = forma.match(Apara(texto)).captured().replace(',', '.').toDouble(&leu);
    return leu ? std::optional(numero) : std::nullopt;
}

qint64 TextoParaInteiro(const QString& texto) {
    QString limpo = texto;
    // Stops at the first kind of separator found and removes it once: "1.234" gives 1234, but
    // "1.234.567" keeps a "." and ends as 0.
    for (QChar separador : QStringView(u"./*")) {
        if (const qsizetype posicao = limpo.indexOf(separador); posicao >= 0) {
            limpo.remove(posicao, 1);
            break;
        }
    }
    return InteiroDoTexto(limpo).value_or(0);
}

double TextoParaReal(const QString& texto) {
    return RealDoTexto(QString(texto).remove('.')).value_or(0);
}

QString RealParaTexto(double valor) {
    if (valor == 0) return "0";
    QString texto = QString::number(valor, 'G', 15);
    // 'G' turns to exponents below 0.0001. For this one exponent plain decimals are written
    // instead: nineteen places hold its 15 digits, and 0.00001 becomes "0,00001", while 0.000001
    // becomes "1E-6".
    if (texto.endsWith("E-05")) texto = QString::number(valor, 'f', 19).remove(QRegularExpression("0+$"));
    return texto.replace("E+", "E").replace("E-0", "E-").replace('.', ',');
}

QString ZerosEsquerda(qint64 numero, int largura) {
    // printf takes a negative width as left alignment, hence the lower limit of 0. With width 4,
    // -5 gives "-005".
    return QString::asprintf("%0*lld", std::max(largura, 0), numero);
}

double MaiorValor(const QString& primeiro, const QString& segundo) {
    return std::max(TextoParaReal(primeiro), TextoParaReal(segundo));
}

}  // namespace torvic
