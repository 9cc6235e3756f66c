#pragma once

#include "finance/impressos/linhas.h"

namespace torvic {

/// Writes a line for each title, every value followed by ";", into the view's file in the program's "txt" folder.
/// Returns the file's name; throws when it cannot be written.
QString GeraArquivoTexto(const TTitulosAListar& titulos);

}  // namespace torvic
