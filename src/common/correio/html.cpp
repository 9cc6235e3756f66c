/*
 * Builds the HTML of outgoing messages as lists of lines, which the caller joins.
 */
#include "common/correio/html.h"

#include <QFileInfo>

namespace torvic {

QString ParaHtml(const QString& texto) {
    // Escaping comes first, or the break tags would be escaped too. Without the carriage returns,
    // a CR LF pair gives one break.
    return texto.toHtmlEscaped().remove('\r').replace('\n', "<br>");
}

QStringList PaginaHtml(const QString& titulo, const QStringList& conteudo) {
    QStringList linhas = {"<html>",
                          "<head>",
                          "<title>" + titulo.toHtmlEscaped() + "</title>",
                          R"(<meta http-equiv="Content-Type" content="text/html; charset=iso-8859-1">)",
                          "</head>",
                          R"(<body bgcolor="#FFFFFF" text="#000000">)"};
    // Unlike the title, `conteudo` goes in unescaped, so plain text has to be escaped before it
    // gets here.
    return linhas << conteudo << R"(<p><font face="Arial" size="1">Software desenvolvido por Torvic</font></p>)"
                  << "</body>"
                  << "</html>";
}

QStringList ImagensEmbutidas(const QStringList& arquivos) {
    QStringList linhas;
    for (qsizetype i = 0; i < arquivos.size(); ++i) {
        // The numbers follow the list from 1, so the inline parts must keep its order. The file
        // name is filled in last, so a "%1" in it stays as it is.
        linhas << R"(<p class=MsoNormal><img width=816 height=1056 id="Imagem_x0020_3")"
               << QString(R"(src="cid:IMAGE%1" alt="%2"><o:p></o:p></p>)")
                      .arg(i + 1)
                      .arg(QFileInfo(arquivos[i]).fileName().toHtmlEscaped());
    }
    return linhas;
}

}  // namespace torvic
