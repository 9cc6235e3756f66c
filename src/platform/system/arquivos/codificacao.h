#pragma once

#include <QByteArray>
#include <QString>

namespace torvic {

/// The text of a file that people and other programs write too: UTF-8, with or without its mark, or UTF-16 with it.
/// What is neither is Windows-1252.
QString TextoDosBytes(const QByteArray& bytes);

}  // namespace torvic
