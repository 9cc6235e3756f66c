#pragma once

#include <QList>
#include <QString>
#include <QStringList>

#include <functional>

#include "base/erro.h"

/// Zip archives, by absolute path. A failure throws `TErro` with a message for the user.
namespace torvic {

/// The archive itself could not be read or written, as opposed to a file extracted from it.
class TErroZip : public TErro {
public:
    using TErro::TErro;
};

struct TEntradaZip {
    QString Arquivo;
    /// The name inside the archive; the file's own name when empty.
    QString Nome{};
};

struct TOpcoesZip {
    /// 1 (fastest) to 9 (smallest).
    int Nivel = 9;
    /// Told the fraction done, 0 to 1. It may throw to give the work up.
    std::function<void(double)> Progresso{};
    /// The archive's own comment, which adds no entry to it.
    QString Comentario{};
};

/// Adds the files to a new or existing archive, replacing entries of the same name. On failure the archive is
/// unchanged.
void AdicionaAoZip(const QString& zip, const QList<TEntradaZip>& entradas, const TOpcoesZip& opcoes = {});

/// The names of the entries, as stored.
QStringList ListaZip(const QString& zip);

QString ComentarioDoZip(const QString& zip);

/// Reads every entry against its checksum; throws when the archive is damaged.
void TestaZip(const QString& zip);

/// The room that `ExtraiZip` would take. No entry is ever read past the size that it declares.
qint64 BytesAExtrair(const QString& zip, const std::function<QString(const QString&)>& nomeLocal = {});

/// Extracts into `destino`, overwriting. Folders in entry names are dropped, so nothing is written elsewhere.
/// `nomeLocal`, when given, maps each bare entry name to the name on disk, or to the empty text to skip the entry.
/// Returns the names written.
QStringList ExtraiZip(const QString& zip, const QString& destino,
                      const std::function<QString(const QString&)>& nomeLocal = {});

}  // namespace torvic
