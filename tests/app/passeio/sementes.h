#pragma once

#include <gtest/gtest.h>

#include <QStringList>

namespace torvic {

/// TORVIC_SEMENTES gives one seed, "7", or a range, "1-100".
inline auto Sementes() {
    const QStringList limites = qEnvironmentVariable("TORVIC_SEMENTES", "1").split('-');
    return testing::Range(limites.first().toUInt(), limites.last().toUInt() + 1);
}

}  // namespace torvic
