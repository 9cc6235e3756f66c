#pragma once

#include "platform/report/leiaute/layout.h"

/// A4 sheets of formatted text. One that is too long goes on over further sheets.
namespace torvic {

TLayout FolhaDeTexto(const QString& texto);

/// Between the top and the bottom pictures of the firm's letterhead.
TLayout PapelTimbrado(const QString& texto);

}  // namespace torvic
