#pragma once

#include <QString>

#include <optional>

/// Numbers as users write them: "." for thousands, "," for decimals. Never feed these the server's "1234.5".
namespace torvic {

/// Strict readers: a sign and digits, no thousands separator. Nothing for any other text.
std::optional<qint64> InteiroDoTexto(const QString& texto);
std::optional<double> RealDoTexto(const QString& texto);

/// Drops one "." (else one "/", else one "*") and reads the rest; 0 for a text that is no number.
qint64 TextoParaInteiro(const QString& texto);

/// Drops every "." and reads the rest, so "3.5" is 35; 0 for a text that is no number.
double TextoParaReal(const QString& texto);

/// The shortest text with up to 15 significant digits: "1234,5".
QString RealParaTexto(double valor);

/// Filled with zeros to `largura`, in which the sign counts. A longer number is never cut.
QString ZerosEsquerda(qint64 numero, int largura);

/// The larger of two numbers given as text.
double MaiorValor(const QString& primeiro, const QString& segundo);

}  // namespace torvic
