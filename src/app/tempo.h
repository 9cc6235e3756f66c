#pragma once

#include <QTimer>

#include "base/data.h"

namespace torvic {

/// The program's periodic work: once a minute it reads the server's clock and runs the scheduled backup when due.
class TTcTempo {
public:
    TTcTempo();
    ~TTcTempo();

    void LigaRelogio() { tmRelogio_.start(); }
    void ParaTimers() { tmRelogio_.stop(); }

    /// One tick of the clock. Does nothing while a transaction is open.
    static void TmRelogioTimer();

private:
    QTimer tmRelogio_;
    /// A backup that fails is not stamped, and would otherwise be tried again every minute.
    static inline TData ultimaTentativa_;
};

/// Whether the daily backup set for `horario` ("18:00"; empty for none) is due, given when the last one was taken.
bool BackupDevido(const QString& horario, const QString& ultimoBackup, TDataHora agora);

}  // namespace torvic
