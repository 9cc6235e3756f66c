#pragma once

#include <QPageLayout>

#include "platform/report/documento.h"

class QPainter;

namespace torvic {

/// Paints a page with its top left corner at the painter's origin, at `dpi` device units to the inch.
void PintaPagina(QPainter& pintor, const TPagina& pagina, double dpi);

/// Page number `pagina`, from 1, on white.
QImage ImagemDaPagina(const TDocumento& documento, int pagina, double dpi);

/// The document's paper and orientation, without margins.
QPageLayout FolhaDe(const TDocumento& documento);

}  // namespace torvic
