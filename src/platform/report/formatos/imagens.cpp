/*
 * Renders each requested page to its own picture file, then deletes the consecutive files numbered
 * after the document's last page.
 */
#include <QFileInfo>

#include "platform/imagem.h"
#include "platform/report/formatos/comum.h"
#include "platform/report/pintura.h"
#include "platform/system/arquivos/arquivo.h"

namespace torvic {

QStringList ExportaImagens(const TDocumento& documento, const std::function<QString(int pagina)>& nome, double dpi,
                           const TExportacao& como) {
    constexpr int Qualidade = 90;
    QStringList caminhos;
    ParaCadaPagina(documento, como, [&](int pagina) {
        caminhos.append(nome(pagina));
        const QByteArray formato = QFileInfo(caminhos.last()).suffix().toLatin1();
        GravaArquivo(caminhos.last(), Codificada(ImagemDaPagina(documento, pagina, dpi), formato, Qualidade));
    });
    // Counting starts after the whole document, not after the range, so unrequested pages keep
    // their files. With 3 pages, files 4 and 5 go and a missing 6 stops the loop.
    for (int sobra = documento.TotalPaginas() + 1; QFile::remove(nome(sobra));) ++sobra;
    return caminhos;
}

}  // namespace torvic
