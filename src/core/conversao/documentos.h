#pragma once

#include <QString>

/// The check digits of taxpayer numbers, as the registries test them: separators are skipped, and neither the length
/// nor repeated digits are refused, because placeholders such as 000.000.000-00 are stored on purpose.
namespace torvic {

bool ValidaCpf(const QString& cpf);
bool ValidaCnpj(const QString& cnpj);

}  // namespace torvic
