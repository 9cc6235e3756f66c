#pragma once

#include <QString>

namespace torvic {

/// The words and line breaks of an RTF or HTML text. Any other text comes back as it is.
QString TextoSemFormatacao(const QString& texto);

}  // namespace torvic
