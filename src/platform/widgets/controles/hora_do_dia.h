#pragma once

namespace torvic {

/// The property of an edit of moments that holds the time, in seconds, of a day that is given without one.
inline constexpr char HoraDoDia[] = "horaDoDia";

}  // namespace torvic
