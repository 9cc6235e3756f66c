#pragma once

#include <QString>

#include <vector>

namespace torvic {

/// Runs the slip form, for printing only, on those rows of "recpag" or "hstconta" that have or may get a slip, paid
/// ones included, unless open ones lie in another account. An open title without a slip number gets one first; a title
/// whose client is not registered is left out, with a message. Throws TErro when none remains.
void ImprimeBoletosAvulsos(const QString& tabela, const std::vector<qint64>& titulos);

}  // namespace torvic
