#pragma once

#include <QString>

#include <vector>

namespace torvic {

/// Runs the slip form, for printing only, on those rows of "recpag" or "hstconta", paid ones included. An open title
/// without a slip number gets one first; a title whose client is not registered is left out, with a message.
void ImprimeBoletosAvulsos(const QString& tabela, const std::vector<qint64>& recnos);

}  // namespace torvic
