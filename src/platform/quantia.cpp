#include "platform/quantia.h"

#include <QRegularExpression>

namespace torvic {

std::optional<TMoeda> LeQuantia(const QString& texto) {
    static const QRegularExpression enfeite(R"(R\$|[\s\x{a0}])");
    static const QRegularExpression forma(R"(^(-?)([1-9]\d*(?:\.\d{3})+|\d*)(?:[.,](\d{0,2}))?$)");
    const QRegularExpressionMatch partes = forma.match(QString(texto).remove(enfeite));
    if (partes.capturedLength(2) + partes.capturedLength(3) == 0) return {};
    return TMoeda::DeDecimal(
        (partes.captured(1) + "0" + partes.captured(2).remove('.') + "." + partes.captured(3) + "0").toStdString());
}

QString ComVirgula(QString numero) {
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
