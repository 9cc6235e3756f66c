#pragma once

#include <QString>

class QTextDocument;

namespace torvic {

inline bool EhRtf(const QString& texto) {
    return texto.startsWith("{\\rtf");
}

/// Fills an empty document with the text's words, fonts, sizes, styles, colours, alignments, indents and its PNG, JPEG
/// and bitmap pictures. The rest is passed over; a damaged text gives what can be read of it.
void LeRtf(const QString& rtf, QTextDocument& documento);

}  // namespace torvic
