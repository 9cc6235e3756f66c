#pragma once

#include "platform/report/quadro.h"

namespace torvic {

/// Draws an HTML, RTF or plain text from the top of `caixa` and as wide as it, and answers the height that it takes.
/// `estilo` gives the font and alignment of whatever the text leaves open.
double EscreveFormatado(TQuadro& quadro, const QRectF& caixa, const QString& texto, const TEstilo& estilo = {});

}  // namespace torvic
