/*
 * Reduces RTF and HTML to plain text: RTF goes through a small symbol scanner, and what Qt takes
 * for HTML through Qt's own converter.
 */
#include "platform/report/texto_rico.h"

#include <QRegularExpression>
#include <QTextDocument>
#include <QTextDocumentFragment>

#include "base/cp1252.h"

namespace torvic {
namespace {

QString TextoDeRtf(const QString& rtf) {
    // A control word with its number, a byte in hexadecimal, an escaped symbol, a brace, or plain text.
    static const QRegularExpression Simbolo(
        R"(\\([a-zA-Z]+)(-?\d+)? ?|\\'([0-9a-fA-F]{2})|\\(.)|([{}])|([^\\{}\r\n]+))");
    static const QStringList SemTexto = {"fonttbl", "colortbl", "stylesheet", "info", "pict"};
    QString texto;
    int nivel = 0;
    int nivelOculto = 0;
    bool pularSubstituto = false;
    for (const QRegularExpressionMatch& simbolo : Simbolo.globalMatch(rtf)) {
        const QString palavra = simbolo.captured(1);
        if (simbolo.hasCaptured(5)) {
            nivel += simbolo.captured(5) == "{" ? 1 : -1;
            if (nivel < nivelOculto) nivelOculto = 0;
        }
        // Hides everything up to the brace that closes this group. In {\rtf1{\fonttbl{\f0
        // Arial;}}Oi} the level is 2 at \fonttbl, the inner braces never take it below 2, and the
        // drop to 1 shows text again, which leaves "Oi".
        if (nivelOculto == 0 && (SemTexto.contains(palavra) || simbolo.captured(4) == "*")) nivelOculto = nivel;
        if (nivelOculto != 0) continue;
        QString trecho = simbolo.captured(6) + simbolo.captured(4).replace('~', ' ');
        if (simbolo.hasCaptured(3))
            trecho = QChar(CaractereCp1252(static_cast<char>(simbolo.captured(3).toInt(nullptr, 16))));
        // "\u" is followed by a stand-in for readers that do not know it.
        if (!trecho.isEmpty() && std::exchange(pularSubstituto, false)) trecho.remove(0, 1);
        if (palavra == "u") {
            // RTF writes codes above 32767 as negative numbers, which the cast brings back: -4051
            // becomes 61485.
            trecho = QChar(static_cast<char16_t>(simbolo.captured(2).toInt()));
            pularSubstituto = true;
        }
        // Raw line ends in the RTF are skipped by the pattern; breaks come from \par and \line.
        texto += palavra == "par" || palavra == "line" ? "\n" : palavra == "tab" ? "\t" : trecho;
    }
    return texto;
}

}  // namespace

QString TextoSemFormatacao(const QString& texto) {
    if (texto.startsWith("{\\rtf")) return TextoDeRtf(texto);
    return Qt::mightBeRichText(texto) ? QTextDocumentFragment::fromHtml(texto).toPlainText() : texto;
}

}  // namespace torvic
