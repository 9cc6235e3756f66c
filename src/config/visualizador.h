#pragma once

#include <QString>

namespace torvic {

/// Shows a picture file and waits. Throws `TErro` for a file that is no picture.
void VisualizaImagem(const QString& arquivo);

}  // namespace torvic
