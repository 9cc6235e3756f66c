#pragma once

#include <QString>

namespace torvic {

/// The life of a clerk's process, in the program folder `pasta`. It reads one order a line, its words parted by tabs,
/// carries it out with the product's own routines and answers with a line: "=ok" and the results, or "=erro" and the
/// message. Whatever else it prints tells of a window that nobody expected.
int AtendeOrdens(const QString& pasta);

}  // namespace torvic
