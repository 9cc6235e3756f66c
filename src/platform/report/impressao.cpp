/*
 * Prints by rendering the document to PDF and handing it to the spooler with options for `lp`. The
 * cause of a failure is looked for only after the spooler has refused the job, and decides the
 * message thrown.
 */
#include "platform/report/impressao.h"

#include <QPrinterInfo>

#include "platform/report/exportacao.h"
#include "platform/report/pintura.h"
#include "platform/system/impressao/impressoras.h"
#include "platform/texto.h"

namespace torvic {

// Not through QPrinter, which reports success for a job that the spooler turned down.
void ImprimeDocumento(const TDocumento& documento, const TTrabalhoImpressao& trabalho) {
    const QPageLayout folha = FolhaDe(documento);
    // A number of copies below 1 counts as 1.
    QStringList opcoes{"-n", QString::number(std::max(1, trabalho.Copias)),
                       "-o", "collate=true",
                       "-o", "media=" + folha.pageSize().key()};
    if (folha.orientation() == QPageLayout::Landscape)
        opcoes << "-o"
               << "landscape";
    const QByteArray pdf = PdfDe(documento, {.Paginas = trabalho.Paginas, .Progresso = trabalho.Progresso});
    if (EnviaAoSpooler(trabalho.Impressora, trabalho.Nome.isEmpty() ? documento.Titulo : trabalho.Nome, opcoes, pdf))
        return;

    const QString impressora = "A impressora [" + trabalho.Impressora + "] ";
    // Asked before `HaSpooler`, so an unknown printer is reported as such even where `lp` is
    // missing too.
    if (QPrinterInfo::printerInfo(trabalho.Impressora).isNull()) throw Erro(impressora + "não foi encontrada");
    throw Erro(impressora + (HaSpooler() ? "não aceitou a impressão" : "precisa do comando lp (pacote cups-client)"));
}

}  // namespace torvic
