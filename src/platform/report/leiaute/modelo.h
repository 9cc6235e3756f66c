#pragma once

// Report templates: layouts kept as UTF-8 text, so that they can be changed without building the program.
// The format is described in docs/reports.md.

#include "platform/report/leiaute/layout.h"

namespace torvic {

/// The layout of a template, still without data and variables. Throws `TErroModelo` with `nome` and the line at
/// fault, or a plain `TErro` for a file that is no template.
TLayout LeModelo(const QByteArray& conteudo, const QString& nome);

}  // namespace torvic
