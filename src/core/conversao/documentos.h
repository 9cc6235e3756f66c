#pragma once

#include <QString>

/// The check digits of taxpayer numbers. Separators are skipped, and neither the length nor repeated digits are
/// refused. The registries add the length, and so keep placeholders such as 111.111.111-11, which a slip refuses.
namespace torvic {

bool ValidaCpf(const QString& cpf);
/// The first twelve places may be letters.
bool ValidaCnpj(const QString& cnpj);

/// The digits of a CPF or CNPJ, and the letters that a CNPJ may have, in capitals.
QString SemPontuacao(const QString& documento);

/// The first CPF, CNPJ or telephone that is one. An unfilled mask is stored as its punctuation, and many type zeros for
/// "none".
QString PrimeiroNumero(std::initializer_list<QString> numeros);

}  // namespace torvic
