#pragma once

#include <optional>

#include "maintenance/myisam/banco_provisorio.h"

namespace torvic {

struct TReparo {
    QString Tabela;
    qint64 LinhasAntes = 0;
    qint64 LinhasDepois = 0;
    /// Holds the table's files as they were before the repair.
    QString Pasta;

    QString Texto() const;
};

/// Checks a MyISAM table of the real database and, only when it is damaged, sets its files aside, repairs it and logs
/// that. Throws `TErro` when it stays damaged.
std::optional<TReparo> ReparaSeDanificada(TBancoProvisorio& provisorio, const QString& tabela);

}  // namespace torvic
