#pragma once

#include <QString>

namespace torvic {

/// Makes `pasta` the program folder, creating it, for this user alone, when missing. Throws `TErro` when it cannot be
/// created.
void DefinePastaPrograma(const QString& pasta);

/// Where the program keeps its files: absolute, with no "/" at the end. Until one is defined, "torvic" in the user's
/// data directory.
QString PastaPrograma();

/// The absolute path of something under the program folder. `relativo` may use "\" or "/" and any case; the result has
/// "/" and is in lower case below the program folder. Throws `TErro` when the path would leave the folder.
QString CaminhoPrograma(const QString& relativo);

/// As `CaminhoPrograma`, for a path to be written: the folder that holds it is created when missing.
QString PreparaCaminho(const QString& relativo);

/// As `PreparaCaminho`, for a file that has a name of its own elsewhere, such as on a server: that keeps its capitals.
QString PreparaCaminho(const QString& pasta, const QString& nome);

/// True for a bare file name: not empty, not "." or "..", with no separator or control character.
/// Test any name that comes from outside before it joins a path.
bool NomeSimples(const QString& nome);

}  // namespace torvic
