/*
 * Reads RTF, HTML or plain text into one QTextDocument and gives it back as HTML whose characters
 * fit Windows-1252 or are written as numeric references. Le chooses the reader by the look of the
 * text, and HTML then passes through Depura, which normalizes it. Pictures travel inside their own
 * name as data, which loadResource decodes when the layout or Imagem asks for it.
 */
#include "platform/formatado/documento.h"

#include <QTextBlock>
#include <QTextCursor>
#include <QUrl>
#include <ranges>

#include "base/cp1252.h"
#include "platform/formatado/figura.h"
#include "platform/formatado/rtf.h"

namespace torvic {

TTextoFormatado::TTextoFormatado(QObject* pai) : QTextDocument(pai) {
    setDefaultFont(QFont("Liberation Sans", 10));
}

void TTextoFormatado::Le(const QString& texto) {
    const bool comDesfazer = isUndoRedoEnabled();
    // Switching undo off also empties its history, so a user cannot undo back to the text before
    // the load.
    setUndoRedoEnabled(false);
    clear();
    if (EhRtf(texto))
        LeRtf(texto, *this);
    else if (Qt::mightBeRichText(texto))
        LeHtml(texto);
    else
        setPlainText(texto);
    setUndoRedoEnabled(comDesfazer);
}

void TTextoFormatado::LeHtml(const QString& html) {
    setHtml(html);
    Depura();
}

/// Drops the pictures that lie elsewhere, and turns font sizes in pixels into points, which mean the same on paper.
void TTextoFormatado::Depura() {
    struct TTrecho {
        int Inicio, Tamanho;
        QTextCharFormat Formato;
    };
    std::vector<TTrecho> trechos;
    for (QTextBlock bloco = begin(); bloco.isValid(); bloco = bloco.next()) {
        for (auto it = bloco.begin(); !it.atEnd(); ++it) {
            const QTextCharFormat formato = it.fragment().charFormat();
            if (formato.isImageFormat() || formato.hasProperty(QTextFormat::FontPixelSize))
                trechos.push_back({it.fragment().position(), it.fragment().length(), formato});
        }
    }
    QTextCursor cursor(this);
    // From the end backwards, so that removing a picture does not shift the positions still to be
    // handled.
    for (auto& [inicio, tamanho, formato] : trechos | std::views::reverse) {
        cursor.setPosition(inicio);
        cursor.setPosition(inicio + tamanho, QTextCursor::KeepAnchor);
        if (!formato.isImageFormat()) {
            // At 96 pixels to the inch, 16 pixels become 12 points; a size below 1 counts as 1.
            formato.setFontPointSize(std::max(1, formato.intProperty(QTextFormat::FontPixelSize)) * 0.75);
            formato.clearProperty(QTextFormat::FontPixelSize);
            cursor.setCharFormat(formato);
        } else if (!formato.toImageFormat().name().startsWith("data:image/")) {
            cursor.removeSelectedText();
        }
    }
}

bool TTextoFormatado::Vazio() const {
    // A picture counts as content: it leaves a replacement character in the plain text, which
    // trimmed() keeps.
    return toPlainText().trimmed().isEmpty();
}

QString TTextoFormatado::Html() const {
    if (Vazio()) return {};
    QString html;
    // Whole code points, so that a surrogate pair gives one reference: U+1F600 is written with the
    // number 128512, while an accented Latin letter such as é stays as it is.
    for (const char32_t letra : toHtml().toUcs4()) {
        if (letra < 0x80 || ByteCp1252(letra))
            html += QChar(static_cast<char16_t>(letra));
        else
            html += QString("&#%1;").arg(static_cast<uint>(letra));
    }
    return html;
}

QImage TTextoFormatado::Imagem(const QTextImageFormat& figura) const {
    return resource(ImageResource, QUrl(figura.name())).value<QImage>();
}

QVariant TTextoFormatado::loadResource(int tipo, const QUrl& nome) {
    if (tipo != ImageResource) return QString("");
    QImage imagem = ImagemEmbutida(nome.toString(QUrl::FullyEncoded));
    // Given no picture, Qt would try the name as a file.
    if (imagem.isNull()) {
        imagem = QImage(1, 1, QImage::Format_ARGB32);
        imagem.fill(Qt::transparent);
    }
    addResource(tipo, nome, imagem);
    return imagem;
}

QString TextoSemFormatacao(const QString& texto) {
    if (!EhRtf(texto) && !Qt::mightBeRichText(texto)) return texto;
    TTextoFormatado documento;
    documento.Le(texto);
    return documento.toPlainText().remove(QChar::ObjectReplacementCharacter);
}

}  // namespace torvic
