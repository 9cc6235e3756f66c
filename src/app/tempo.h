#pragma once

#include "base/data.h"
#include "db/periodicas.h"

namespace torvic {

/// The program's clock: once a minute it reads the server's clock and runs the scheduled backup when due.
class TTcTempo {
public:
    TTcTempo();

    void LigaRelogio() { tmRelogio_.Liga(); }

    /// One tick out of turn, under the rules of every periodic task.
    static void TmRelogioTimer();

private:
    static void Tique();

    TTarefaPeriodica tmRelogio_{std::chrono::minutes(1), Tique};
    /// A backup that fails is not stamped, and would otherwise be tried again every minute.
    static inline TData ultimaTentativa_;
};

/// Whether the daily backup set for `horario` ("18:00"; empty for none) is due, given when the last one was taken.
bool BackupDevido(const QString& horario, const QString& ultimoBackup, TDataHora agora);

}  // namespace torvic
