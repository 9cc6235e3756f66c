#pragma once

// The text of a template, cut into lines and words.

#include <QStringList>

namespace torvic {

/// `negrito`, `"[valor]"` or `tamanho=12`.
struct TPalavraModelo {
    QString Opcao{};
    QString Valor{};
    /// It stands in quotes.
    bool Citada = false;

    bool operator==(const TPalavraModelo&) const = default;
};

struct TLinhaDePalavras {
    int Recuo = 0;
    QList<TPalavraModelo> Palavras;
    /// From its "#".
    QString Comentario;
};

/// Throws `TErro` when the first line is not that of a template.
QStringList LinhasDoModelo(const QByteArray& conteudo, const QString& nome);

TLinhaDePalavras SeparaPalavras(const QString& texto);

}  // namespace torvic
