#include "core/conversao/documentos.h"

namespace torvic {
namespace {

/// `peso(k)` weighs the k-th digit, from 1, for the first check digit; the second takes the weights one place earlier.
bool DigitosConferem(const QString& documento, int (*peso)(int)) {
    qint64 soma1 = 0;
    qint64 soma2 = 0;
    int k = 0;
    for (QChar c : QStringView(documento).chopped(qMin(documento.size(), qsizetype{2}))) {
        if (c == '/' || c == '-' || c == '.') continue;
        // A CNPJ may hold letters, and each character is worth its ASCII code less that of "0".
        const int digito = c.isLetterOrNumber() && c <= '~' ? c.toUpper().unicode() - '0' : 0;
        soma2 += digito * peso(k);
        soma1 += digito * peso(++k);
    }
    const auto verificador = [](qint64 soma) { return soma % 11 < 2 ? 0 : 11 - soma % 11; };
    const qint64 primeiro = verificador(soma1);
    return documento.right(2) == QString::number(primeiro) + QString::number(verificador(soma2 + 2 * primeiro));
}

}  // namespace

bool ValidaCpf(const QString& cpf) {
    return DigitosConferem(cpf, [](int k) { return 11 - k; });
}

bool ValidaCnpj(const QString& cnpj) {
    return DigitosConferem(cnpj, [](int k) { return k < 5 ? 6 - k : 14 - k; });
}

QString SemPontuacao(const QString& documento) {
    return documento.toUpper().removeIf([](QChar c) { return c > '~' || !c.isLetterOrNumber(); });
}

QString PrimeiroNumero(std::initializer_list<QString> numeros) {
    const auto preenchido = [](const QString& numero) {
        return std::ranges::any_of(numero, [](QChar c) { return c.isLetterOrNumber() && c != '0'; });
    };
    const auto* primeiro = std::ranges::find_if(numeros, preenchido);
    return primeiro == numeros.end() ? QString() : *primeiro;
}

}  // namespace torvic
