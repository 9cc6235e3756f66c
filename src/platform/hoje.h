#pragma once

#include "base/data.h"

namespace torvic {

/// Today, for dates that are typed without a year. This computer's clock may be wrong, so the program sets it to the
/// database server's date.
inline TData (*DiaDeHoje)() = [] { return TDataHora::DoRelogio().Data; };

}  // namespace torvic
