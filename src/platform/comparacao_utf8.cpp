// Qt 6.4 can find a QString different from the very same text in UTF-8 when it holds "Ã" and is longer than 16
// characters, as "CARTÃO DE CRÉDITO": its fast loop takes the first byte of that letter, C3, for the whole character
// U+00C3. Every ==, != and < between a QString and a literal or a QByteArray, and so QStringList::contains and indexOf,
// ends in the one function below. A program's own definition takes the place of a shared library's, and mends them all.

#include <QString>

#include <algorithm>

#if QT_VERSION < QT_VERSION_CHECK(6, 5, 0)

int QString::compare_helper(const QChar* texto, qsizetype tamanho, const char* utf8, qsizetype bytes,
                            Qt::CaseSensitivity caixa) noexcept {
    const QByteArrayView outro = bytes < 0 ? QByteArrayView(utf8) : QByteArrayView(utf8, bytes);
    const bool ascii = std::ranges::all_of(outro, [](uchar byte) { return byte < 0x80; });
    const QStringView este(texto, tamanho);
    return ascii ? este.compare(QLatin1StringView(outro), caixa) : este.compare(fromUtf8(outro), caixa);
}

#endif
