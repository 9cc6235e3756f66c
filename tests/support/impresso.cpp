/*
 * Reads PDFs and pictures back through external command-line tools and lists the texts of a
 * document in memory. Saida runs each tool and returns what it printed; the functions on top pick
 * the answer out with a regular expression or split it into lines. CodigosDoPdf chains two tools,
 * rendering a page to a picture and then handing it to CodigosDaImagem.
 */
#include "support/impresso.h"

#include <gtest/gtest.h>

#include <QProcess>
#include <QRegularExpression>
#include <QTemporaryDir>

#include "platform/report/export/comum.h"

namespace torvic {
namespace {

QString Saida(const QString& programa, const QStringList& argumentos, int codigoTolerado = 0) {
    QProcess processo;
    processo.start(programa, argumentos);
    const bool terminou = processo.waitForFinished(120'000);
    // A tool that fails or runs past two minutes fails the test but does not throw, so callers
    // parse whatever came out.
    if (!terminou || (processo.exitCode() != 0 && processo.exitCode() != codigoTolerado))
        ADD_FAILURE() << programa.toStdString() << " failed: " << processo.readAllStandardError().toStdString();
    return QString::fromUtf8(processo.readAllStandardOutput());
}

QStringList SoAPagina(int pagina) {
    if (pagina == 0) return {};
    return {"-f", QString::number(pagina), "-l", QString::number(pagina)};
}

}  // namespace

QString TextoDoPdf(const QString& caminho, int pagina) {
    return Saida("pdftotext", SoAPagina(pagina) << "-layout" << caminho << "-").replace(QRegularExpression(" +"), " ");
}

int PaginasDoPdf(const QString& caminho) {
    return QRegularExpression(R"(\nPages: +(\d+))").match(Saida("pdfinfo", {caminho})).captured(1).toInt();
}

QSize PapelDoPdf(const QString& caminho) {
    const auto pontos = QRegularExpression(R"(Page size: +([\d.]+) x ([\d.]+))").match(Saida("pdfinfo", {caminho}));
    return (QSizeF(pontos.captured(1).toDouble(), pontos.captured(2).toDouble()) * MmPorPolegada / 72).toSize();
}

QStringList CodigosDaImagem(const QString& caminho) {
    constexpr int NadaEncontrado = 4;
    // Every symbology is switched off before the two wanted ones are switched on, so the order of
    // these options counts.
    const QStringList argumentos = {"-q", "--raw", "--nodbus", "-Sdisable", "-Si25.enable", "-Sqrcode.enable", caminho};
    QStringList codigos = Saida("zbarimg", argumentos, NadaEncontrado).split('\n', Qt::SkipEmptyParts);
    codigos.sort();
    return codigos;
}

QStringList CodigosDoPdf(const QString& caminho, int pagina) {
    // The picture lives in this folder, which is removed on return, after the codes have been
    // read.
    const QTemporaryDir pasta;
    Saida("pdftoppm", SoAPagina(pagina) << "-r"
                                        << "300"
                                        << "-gray"
                                        << "-singlefile" << caminho << pasta.filePath("pagina"));
    return CodigosDaImagem(pasta.filePath("pagina.pgm"));
}

QString TextoDoDocumento(const TDocumento& documento, int pagina) {
    QString texto;
    const TExportacao quais = pagina == 0 ? TExportacao{} : TExportacao{.Paginas = {pagina, pagina}};
    ParaCadaPagina(documento, quais, [&](int numero) {
        for (const auto& fileira : EmFileiras(TextosDe(documento.Paginas[numero - 1].Operacoes))) {
            QStringList textos;
            for (const TOpTexto& op : fileira) {
                QStringList linhas;
                for (const QStringView linha : op.Linhas()) linhas.append(linha.toString());
                // The lines of a wrapped text are joined by blanks, so one text stays on one row
                // of output.
                textos.append(linhas.join(' '));
            }
            texto += textos.join(" | ") + '\n';
        }
    });
    return texto;
}

}  // namespace torvic
