#pragma once

#include <functional>

namespace torvic {

/// Work that no failure of the database may stop anybody for, such as a note that the next start makes again. The
/// failure, which `LeSql` and `GravaSql` log, ends only `trabalho`; inside a transaction it passes.
///
///     SePuder([&] { GravaSql({"update contador set anoatual=?", ano}); });
void SePuder(const std::function<void()>& trabalho);

}  // namespace torvic
