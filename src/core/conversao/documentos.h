#pragma once

#include <QString>

/// The check digits of taxpayer numbers. Separators are skipped, and neither the length nor repeated digits are
/// refused. The registries add the length, and so keep placeholders such as 111.111.111-11, which a slip refuses.
namespace torvic {

bool ValidaCpf(const QString& cpf);
bool ValidaCnpj(const QString& cnpj);

}  // namespace torvic
