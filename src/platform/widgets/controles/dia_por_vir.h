#pragma once

namespace torvic {

/// The property of an edit for days that are planned ahead, such as those of a vacation. One typed without its year is
/// to come, or at most a month past: in December, 02/08 is next year's, though last August is nearer.
inline constexpr char DiaPorVir[] = "diaPorVir";

}  // namespace torvic
