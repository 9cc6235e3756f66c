#pragma once

#include <QString>

namespace torvic {

/// Whether a typed statement may carry a password: it names a column of passwords or an account's, or fills a table
/// without naming its columns.
bool PodeTerSegredo(const QString& comando);

/// Such a statement without its quoted texts, and without the bare values given to password columns.
QString SemValores(QString comando);

/// The server's complaint about it, without the piece that it quotes.
QString SemCitacao(QString erro);

}  // namespace torvic
