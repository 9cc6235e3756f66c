/*
 * Reads amounts and counts in the forms people type them, and gives nothing when a text does not
 * fit. Regular expressions decide whether a point marks thousands or decimals before any
 * conversion takes place.
 */
#include "platform/quantia.h"

#include <QRegularExpression>

#include "base/digitos.h"

namespace torvic {

std::optional<TMoeda> LeQuantia(const QString& texto) {
    static const QRegularExpression enfeite(R"(R\$|[\s\x{a0}])");
    static const QRegularExpression forma(R"(^(-?)([1-9]\d*(?:\.\d{3})+|\d*)(?:[.,](\d{0,2}))?$)");
    const QRegularExpressionMatch partes = forma.match(QString(texto).remove(enfeite));
    // Both lengths are 0 when the form does not match and when there is no digit, as in "-" or
    // ",".
    if (partes.capturedLength(2) + partes.capturedLength(3) == 0) return {};
    // The added zeros fill an empty side: "1.500,5" becomes "01500.50" and ",5" becomes "0.50".
    return TMoeda::DeDecimal(
        (partes.captured(1) + "0" + partes.captured(2).remove('.') + "." + partes.captured(3) + "0").toStdString());
}

std::optional<qint64> LeContagem(const QString& texto) {
    static const QRegularExpression semCentavos(",0+$");
    const QString inteiro = texto.trimmed().remove(semCentavos);
    const auto decimal = inteiro.contains(',') ? std::nullopt : DecimalDeBrasileiro(inteiro.toStdString());
    return decimal ? LeInteiro(*decimal) : std::nullopt;
}

QString ComVirgula(QString numero) {
    // "1234.567" gets a comma, since thousands would have a point after the 1; "1.500.00" has two
    // points and stays.
    static const QRegularExpression pontoDecimal(R"(^-?(?![1-9]\d{0,2}\.\d{3}$)\d*\.\d*$)");
    numero = numero.trimmed();
    return pontoDecimal.match(numero).hasMatch() ? numero.replace('.', ',') : numero;
}

QString TextoDeValorIncorreto(const QString& rotulo) {
    return " " + rotulo +
           " está Incorreto, o Valor Padrão deve ser do tipo [312875,34] sem pontos e virgula apenas nos centavos, "
           "por favor Verifique.";
}

}  // namespace torvic
