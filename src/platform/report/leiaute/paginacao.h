#pragma once

#include "platform/report/leiaute/layout.h"

namespace torvic {

/// Lays the report out. `progresso` follows the rows of the outermost details. The answer has no page when no band
/// printed and there is no page header. Throws `TErro` on an unknown name; for a template, `TErroModelo`.
TDocumento Prepara(const TLayout& layout, const TAoProgredir& progresso = {});

}  // namespace torvic
