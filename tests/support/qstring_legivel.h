#pragma once

#include <QString>
#include <ostream>

/// Lets GoogleTest show a QString as text when an expectation fails.
inline void PrintTo(const QString& texto, std::ostream* saida) {
    *saida << '"' << texto.toStdString() << '"';
}
