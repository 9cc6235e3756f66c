#pragma once

namespace torvic {

/// The property of an edit whose days lie mostly ahead or behind. One typed without its year is then the nearest to
/// that many days from today, and not to today.
inline constexpr char DiasAdiante[] = "diasAdiante";

/// For days that are planned, such as those of a vacation: to come, or at most a month past. In December, 02/08 is next
/// year's, though last August is nearer.
inline constexpr int DiaPorVir = 152;

/// For days that are over: on 31/12, 01/01 is this year's, though tomorrow is nearer.
inline constexpr int DiaPassado = -182;

}  // namespace torvic
