#pragma once

#include <QtGlobal>

namespace torvic {

/// Applies the rules of the table `rateio` to a stored title: one settled row per rule, with the title as their parent.
/// The rows of its earlier apportionment are replaced, and it leaves the group when no rule applies any more.
/// All or nothing. True when rows were written or removed.
bool RatAutomatico(qint64 recno);

}  // namespace torvic
