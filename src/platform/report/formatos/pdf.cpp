/*
 * Paints the requested pages through one painter into an in-memory PDF, and writes the file once
 * the bytes are complete. The sheet and the resolution are set before painting begins, because the
 * first page takes them at that moment.
 */
#include <QBuffer>
#include <QPainter>
#include <QPdfWriter>

#include "base/erro.h"
#include "platform/report/formatos/comum.h"
#include "platform/report/pintura.h"
#include "platform/system/arquivos/arquivo.h"

namespace torvic {

QByteArray PdfDe(const TDocumento& documento, const TExportacao& como) {
    QBuffer saida;
    saida.open(QIODevice::WriteOnly);
    QPdfWriter pdf(&saida);
    pdf.setTitle(documento.Titulo);
    pdf.setCreator(QCoreApplication::applicationName());
    pdf.setResolution(720);
    pdf.setPageLayout(FolhaDe(documento));
    const auto exige = [](bool feito) {
        if (!feito) throw TErro("Não foi possível gerar o PDF");
    };
    QPainter pintor;
    ParaCadaPagina(documento, como, [&](int pagina) {
        // Beginning the painter already opens the first page; asking for a new one there would
        // leave a blank sheet.
        exige(pintor.isActive() ? pdf.newPage() : pintor.begin(&pdf));
        PintaPagina(pintor, documento.Paginas[pagina - 1], pdf.resolution());
    });
    // Ending the painter writes the closing part of the PDF, so it must come before the buffer is
    // read.
    exige(pintor.end());
    return saida.data();
}

void ExportaPdf(const TDocumento& documento, const QString& caminho, const TExportacao& como) {
    GravaArquivo(caminho, PdfDe(documento, como));
}

}  // namespace torvic
