#pragma once

// Formatted text as a column keeps it: HTML, with its pictures inside. RTF and plain text are read as well.

#include <QImage>
#include <QTextDocument>
#include <QTextFormat>

namespace torvic {

/// A document that loads nothing from a path or an address: only pictures that the text itself holds are shown.
class TTextoFormatado : public QTextDocument {
public:
    explicit TTextoFormatado(QObject* pai = nullptr);

    /// Takes HTML, RTF or plain text, whichever `texto` is.
    void Le(const QString& texto);
    void LeHtml(const QString& html);
    /// Within Windows-1252, so that any column can hold it. Empty when there is no word and no picture.
    QString Html() const;
    bool Vazio() const;

    QImage Imagem(const QTextImageFormat& figura) const;

protected:
    QVariant loadResource(int tipo, const QUrl& nome) override;

private:
    void Depura();
};

/// The words and line breaks of an RTF or HTML text. Any other text comes back as it is.
QString TextoSemFormatacao(const QString& texto);

}  // namespace torvic
