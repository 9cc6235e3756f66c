/*
 * Cuts a template's text into lines and each line into words, options and a comment.
 * LinhasDoModelo lets a text pass only if its first line declares a template; SeparaPalavras then
 * works on one line at a time.
 */
#include "platform/report/leiaute/palavras.h"

#include <QRegularExpression>

#include "platform/texto.h"

namespace torvic {
namespace {

QString SemEscapes(QString texto) {
    // After the removal, i stands on the escaped character and ++i steps over it, so two
    // backslashes leave one.
    for (qsizetype i = 0; (i = texto.indexOf('\\', i)) >= 0; ++i)
        if (texto.remove(i, 1)[i] == 'n') texto[i] = '\n';
    return texto;
}

}  // namespace

QStringList LinhasDoModelo(const QByteArray& conteudo, const QString& nome) {
    const QStringList linhas = QString::fromUtf8(conteudo).remove(QChar::ByteOrderMark).split('\n');
    if (linhas.first().section('#', 0, 0).simplified() != "modelo 1")
        throw Erro("O arquivo " + nome +
                   " não é um modelo de relatório deste sistema: a primeira linha deve ser \"modelo 1\"");
    return linhas;
}

TLinhaDePalavras SeparaPalavras(const QString& texto) {
    static const QRegularExpression Palavra(R"re((?:([a-z_]+)=)?(?:"((?:[^"\\]++|\\.)*+)"|(\S+)))re");
    TLinhaDePalavras linha;
    while (linha.Recuo < texto.size() && texto[linha.Recuo].isSpace()) ++linha.Recuo;
    for (const QRegularExpressionMatch& palavra : Palavra.globalMatch(texto)) {
        // Only a word that begins with "#" opens a comment: `cor=#fff` and `"#1"` stay words.
        if (palavra.captured().startsWith('#')) {
            linha.Comentario = texto.mid(palavra.capturedStart()).trimmed();
            break;
        }
        const bool citada = palavra.hasCaptured(2);
        linha.Palavras.append(
            {palavra.captured(1), citada ? SemEscapes(palavra.captured(2)) : palavra.captured(3), citada});
    }
    return linha;
}

}  // namespace torvic
