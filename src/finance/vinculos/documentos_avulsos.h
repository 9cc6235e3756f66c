#pragma once

#include <vector>

#include "common/titulos/documentos.h"

namespace torvic {

/// Issues that document for open receivables chosen outside the accounts form, whose marks it leaves alone, and waits.
/// Refuses a user without its rights, and a title that is no longer open.
void EmiteDocumento(TDocumentoDeTitulos documento, const std::vector<qint64>& recnos);

}  // namespace torvic
