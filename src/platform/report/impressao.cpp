#include "platform/report/impressao.h"

#include <QPrinter>
#include <QPrinterInfo>

#include "base/erro.h"
#include "platform/report/pintura.h"

namespace torvic {

void ImprimeDocumento(const TDocumento& documento, const TTrabalhoImpressao& trabalho) {
    const std::string nome = trabalho.Impressora.toStdString();
    const QPrinterInfo dados = QPrinterInfo::printerInfo(trabalho.Impressora);
    if (dados.isNull()) throw TErro("A impressora [" + nome + "] não foi encontrada");
    QPrinter impressora(dados, QPrinter::HighResolution);
    impressora.setDocName(trabalho.Nome.isEmpty() ? documento.Titulo : trabalho.Nome);
    impressora.setFullPage(true);
    const int copias = std::max(1, trabalho.Copias);
    const bool copiaSozinha = impressora.supportsMultipleCopies();
    if (copiaSozinha) impressora.setCopyCount(copias);
    if (!PintaDocumento(impressora, documento, trabalho.Paginas, trabalho.Progresso, copiaSozinha ? 1 : copias) ||
        impressora.printerState() == QPrinter::Error)
        throw TErro("A impressora [" + nome + "] não aceitou a impressão");
}

}  // namespace torvic
