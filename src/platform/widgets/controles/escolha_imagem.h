#pragma once

#include <QImage>

class QWidget;

namespace torvic {

/// The picture of a file, turned upright. Throws `TErro` for a file that is no picture.
QImage LeImagem(const QString& caminho);

/// Asks for a picture file and reads it. Null when the user gave up.
QImage PedeImagem(QWidget* pai);

}  // namespace torvic
