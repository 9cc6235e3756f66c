#pragma once

#include <QString>

#include <initializer_list>

/// Cleaning and casing of the texts that users type. Names stored through these are lookup keys, so their exact results
/// matter. What nothing here calls is for the other editions.
namespace torvic {

/// Without blanks and control characters at either end.
QString Apara(const QString& texto);

/// The first text that is not blank, untrimmed.
QString PrimeiroPreenchido(std::initializer_list<QString> textos);

/// Without the six characters that stored names never hold: ' % ; " \ and `
QString TiraCaracteres(const QString& texto);

/// Upper case, trimmed, without the six characters.
QString MaiusculaSemAspas(const QString& texto);

/// Lower case, trimmed, without the six characters.
QString MinusculaSemAspas(const QString& texto);

/// "José da Silva": a capital on the first word and on every word with no blank in its first four places.
QString PrimeiraMaiuscula(const QString& texto);

/// Replaces the accented letters of Portuguese, drops apostrophes and leading blanks, and blanks ` and ~.
/// Letters outside its table (è, ñ) stay.
QString TiraAcentos(const QString& texto);

/// Without accents, and with a blank for anything but letters, digits and @ . - _; trimmed.
QString FiltraCaracteres(const QString& texto);

/// Without accents, keeping only blanks, letters and digits; trimmed.
QString SoLetrasNumeros(const QString& texto);

/// The digits, filled on the right with blanks up to `largura`. "ISENTO", or a part of that word, is kept as it is,
/// because it stands in place of a state registration.
QString SoNumeros(const QString& texto, int largura = 0);

/// Without digits and slashes; trimmed.
QString TiraNumeros(const QString& texto);

/// Removes `trecho` until none is left, and trims.
QString RemoveTexto(const QString& texto, const QString& trecho);

/// Replaces every `caractere`, and trims.
QString TrocaCaractere(QChar caractere, const QString& novo, const QString& texto);

/// Replaces the first occurrence, keeping at most 1000 characters after it.
QString SubstituiPrimeiro(const QString& antigo, const QString& novo, const QString& texto);

/// Single quotes become double quotes.
QString TrocaAspas(const QString& texto);

/// The position of the last `caractere`, counted from 1; 0 when there is none.
int UltimaPosicao(const QString& texto, QChar caractere);

}  // namespace torvic
