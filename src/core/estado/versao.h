#pragma once

#include <QString>

#include <array>

namespace torvic {

/// The four numbers of a version a.b.c-d, which compare in order. A missing or unreadable one counts as 0, so an
/// unreadable text is never the newer version.
std::array<qint64, 4> VersaoParaNumero(const QString& versao);

}  // namespace torvic
