#pragma once

// A picture inside a formatted text, written out in its own name.

#include <QImage>
#include <QTextFormat>

namespace torvic {

/// A picture to be inserted in a text, which then holds it. `tamanho` is in screen pixels, by default its own; either
/// way it is kept within a page. Throws `TErro`.
QTextImageFormat FiguraEmbutida(const QImage& imagem, QSizeF tamanho = {});

/// Null for anything but a picture written out in the name.
QImage ImagemEmbutida(const QString& nome);

}  // namespace torvic
