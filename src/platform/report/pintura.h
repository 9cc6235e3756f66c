#pragma once

#include "platform/report/documento.h"

class QPagedPaintDevice;
class QPainter;

namespace torvic {

/// Paints a page with its top left corner at the painter's origin, at `dpi` device units to the inch.
void PintaPagina(QPainter& pintor, const TPagina& pagina, double dpi);

/// Page number `pagina`, from 1, on white.
QImage ImagemDaPagina(const TDocumento& documento, int pagina, double dpi);

/// Sets the paper of a printer or a PDF to the document's and paints the pages on it, `vezes` times over.
/// Answers false when the device refuses.
[[nodiscard]] bool PintaDocumento(QPagedPaintDevice& destino, const TDocumento& documento, TIntervalo intervalo,
                                  const TAoProgredir& progresso, int vezes = 1);

}  // namespace torvic
