#pragma once

// What can be told of a template before it runs.

#include "platform/report/leiaute/layout.h"

namespace torvic {

/// Refuses a band that the paper has no room for, and a total in the title band. Throws `TErroModelo`.
void ConfereEstrutura(const TLayout& layout);

/// Refuses a name that is neither a variable nor a field of the layout's data, even where it might never print.
/// Throws `TErroModelo`.
void ConfereNomes(const TLayout& layout);

/// Lets a layout run without its data: each detail gets one row, in which a field reads as its own name.
void UsaDadosDeExemplo(TLayout& layout);

/// The template's line of a formula that works with `PaginasTotal` rather than just prints it; nothing when none does.
std::optional<int> CalculaComTotalDePaginas(const TLayout& layout);

}  // namespace torvic
