#pragma once

#include <gtest/gtest.h>

#include <QStringList>

namespace torvic {

/// TORVIC_SEMENTES gives one seed, "7", or a range, "1-100".
inline auto Sementes() {
    const QStringList limites = qEnvironmentVariable("TORVIC_SEMENTES", "1").split('-');
    return testing::Range(limites.first().toUInt(), limites.last().toUInt() + 1);
}

/// TORVIC_PASSOS names the only steps to take, "3,17,20", to find those that a failure needs. Empty means all.
inline bool EhPassoEscolhido(int passo) {
    const QStringList escolhidos = qEnvironmentVariable("TORVIC_PASSOS").split(',', Qt::SkipEmptyParts);
    return escolhidos.isEmpty() || escolhidos.contains(QString::number(passo));
}

}  // namespace torvic
