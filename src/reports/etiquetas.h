#pragma once

#include <QStringList>

namespace torvic {

inline constexpr int MaximoDeEtiquetasPorFileira = 6;

/// Previews mailing labels, one text each, row by row on the sheet that this workstation's settings describe.
void ImprimeEtiquetas(const QStringList& etiquetas);

}  // namespace torvic
