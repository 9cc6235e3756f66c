#pragma once

#include "platform/report/documento.h"

namespace torvic {

struct TTrabalhoImpressao {
    /// An installed printer. For the PDF entry of the printer list, use `ExportaPdf` instead.
    QString Impressora{};
    /// The job's name in the queue; by default the document's title.
    QString Nome{};
    TIntervalo Paginas{};
    int Copias = 1;
    TAoProgredir Progresso{};
};

/// Hands the pages to the system's print queue. Throws `TErro` when the printer is missing or refuses them.
void ImprimeDocumento(const TDocumento& documento, const TTrabalhoImpressao& trabalho);

}  // namespace torvic
