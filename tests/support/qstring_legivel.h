#pragma once

#include <gtest/gtest.h>

#include <QByteArray>
#include <QString>
#include <concepts>

/// Lets GoogleTest show Qt's texts as text when an expectation fails, and the literal that one was compared with, of
/// which it would give the address.
inline void PrintTo(const QString& texto, std::ostream* saida) {
    *saida << '"' << texto.toStdString() << '"';
}
inline void PrintTo(const QByteArray& bytes, std::ostream* saida) {
    *saida << testing::PrintToString(bytes.toStdString());
}

template <typename T>
requires std::same_as<T, QString> || std::same_as<T, QByteArray>
class testing::internal::FormatForComparison<const char*, T> {
public:
    static std::string Format(const char* literal) { return '"' + std::string(literal) + '"'; }
};
