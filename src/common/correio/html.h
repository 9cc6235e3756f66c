#pragma once

#include <QStringList>

/// The pieces of the HTML messages that the program sends.
namespace torvic {

/// Plain text as HTML shows it, line breaks included.
QString ParaHtml(const QString& texto);

/// The lines of a whole page around `conteudo`, with the maker's credit at its foot.
QStringList PaginaHtml(const QString& titulo, const QStringList& conteudo);

/// One page-sized picture after another, for the inline parts IMAGE1, IMAGE2 and so on.
QStringList ImagensEmbutidas(const QStringList& arquivos);

}  // namespace torvic
