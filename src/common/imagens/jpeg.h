#pragma once

#include <QString>

namespace torvic {

/// Saves the picture as a JPEG beside it, with the extension ".jpg", and returns that path. A quality of 0 means 100.
/// Throws `TErro`.
QString BmpParaJpg(const QString& arquivo, int qualidade = 0);

}  // namespace torvic
