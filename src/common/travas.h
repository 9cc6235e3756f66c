#pragma once

namespace torvic {

/// The named lock of whoever is writing titles, anywhere in the firm. It is taken before any other lock.
inline constexpr char TravaDosTitulos[] = "titulos";

}  // namespace torvic
