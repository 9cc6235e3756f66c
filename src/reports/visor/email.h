#pragma once

#include "platform/report/documento.h"
#include "reports/saida.h"

namespace torvic {

/// Writes the report as a PDF, page pictures and the two documents of a message in the program folder, and opens the
/// composer on them; once that closes, they are deleted. A failure throws, and opens nothing. For `numeroNoFim` see
/// `GravaPdfEImagens`.
void EnviaRelatorioPorEmail(const TDocumento& documento, const TSaidaRelatorio& saida, bool numeroNoFim);

/// Deletes what a program that was stopped, or an earlier version, left of the last report sent.
void ApagaRelatorioEnviado();

}  // namespace torvic
