#pragma once

#include <QString>
#include <string_view>

/// The tables keep their texts in Windows-1252. An emoji or a "✓" would be stored as "?", and nobody would know.
namespace torvic {

/// The first character of the UTF-8 text that the tables cannot hold; empty when they can hold it all.
QString CaractereNaoGravavel(std::string_view utf8);

/// Throws `TErro`, naming the character. Every statement that writes is checked, so hardly anybody else needs this.
void ExigeGravavel(std::string_view utf8);

/// With "?" for such characters: for a text that nobody can be asked to mend, such as a log's or a server's answer.
QString ComoGravavel(const QString& texto);

}  // namespace torvic
