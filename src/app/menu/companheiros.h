#pragma once

#include <QString>

/// The other programs of the product line, which live in the program folder.
namespace torvic {

/// The failures that a caller explains once more, after the download routines did.
enum class TAvisosProprios { Nenhum, AoDescompactar, Todos };

/// Starts "torvicdesktop" + `membro` + ".exe". A missing one is fetched first, but only when `servicos.ini` holds its
/// archive's checksum and that matches. False, after a message, when the program did not start.
bool IniciaCompanheiro(const QString& membro, TAvisosProprios avisos);

}  // namespace torvic
