#pragma once

#include <QString>

/// Small files beside the program. Paths are absolute: build them with `CaminhoPrograma`.
namespace torvic {

/// A missing file is no error.
void ApagaArquivo(const QString& arquivo);

/// Deletes the ordinary files that match, as "/pasta/*.tmp", in any case. Those that cannot be deleted stay.
void ApagaArquivosMascara(const QString& mascara);

/// In bytes. A missing file counts as 50, too small to be whole, and so as one to fetch. For the other editions.
qint64 TamanhoArquivo(const QString& arquivo);

/// Rewrites the file with `texto` as its only line. Throws `TErro`.
void GravaTexto(const QString& arquivo, const QString& texto);

/// The first line; empty when the file is missing.
QString LeTexto(const QString& arquivo);

/// The state marker of a data exchange: `nome` in the program folder, and its copy `nome`.db in `pasta`.
void CriaMarcador(const QString& nome, const QString& pasta);

/// Adds the file to a new or existing archive. Throws `TErro`.
void Compacta(const QString& arquivo, const QString& zip);

}  // namespace torvic
