/*
 * Renders the requested pages as a PDF in memory, then hands the finished bytes to the file
 * writer, so a rendering failure throws before the target path is touched.
 */
#include <QBuffer>
#include <QPdfWriter>

#include "base/erro.h"
#include "platform/report/exportacao.h"
#include "platform/report/pintura.h"
#include "platform/system/arquivo.h"

namespace torvic {

QByteArray PdfDe(const TDocumento& documento, const TExportacao& como) {
    QBuffer saida;
    saida.open(QIODevice::WriteOnly);
    QPdfWriter pdf(&saida);
    pdf.setTitle(documento.Titulo);
    pdf.setCreator(QCoreApplication::applicationName());
    pdf.setResolution(720);
    // A false result becomes an exception, so the bytes are returned just for a completed
    // painting.
    if (!PintaDocumento(pdf, documento, como.Paginas, como.Progresso)) throw TErro("Não foi possível gerar o PDF");
    return saida.data();
}

void ExportaPdf(const TDocumento& documento, const QString& caminho, const TExportacao& como) {
    GravaArquivo(caminho, PdfDe(documento, como));
}

}  // namespace torvic
