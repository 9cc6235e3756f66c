#pragma once

#include "finance/titulos/titulo.h"

namespace torvic {

/// Applies the rules of the table `rateio` to a stored title: one settled row per rule, with the title as their parent,
/// and one more for what the rules leave over. Rules that share out more than the whole do not apply.
/// The rows of its earlier apportionment are replaced, and it leaves the group when no rule applies any more.
/// Beside the rows of a difference, they stand for the expected value.
/// `hoje` is their date of issue. All or nothing. True when rows were written or removed.
bool RatAutomatico(qint64 recno, TData hoje);

/// Tells that the rules for the title share out more than the whole; else empty.
QString AvisoDasRegras(const TTitulo& titulo);

}  // namespace torvic
