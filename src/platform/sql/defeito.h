#pragma once

#include "platform/sql/resultado.h"

namespace torvic {

/// What the answer of `check table` has against the table; empty when it is sound.
QString DefeitoEm(const TResultado& conferencia);

}  // namespace torvic
