#pragma once

#include <QDeadlineTimer>

#include "base/data.h"
#include "db/periodicas.h"

namespace torvic {

/// The program's clock: once a minute it reads the server's clock and runs the scheduled backup when due.
class TTcTempo : private QObject {
public:
    TTcTempo();

    void LigaRelogio() { tmRelogio_.Liga(); }

    /// One tick out of turn, under the rules of every periodic task.
    static void TmRelogioTimer();

    /// The tick of each minute. The backup waits for one at which nobody is typing or in the middle of something: its
    /// window swallows the keys, and an amount would lose the digits typed meanwhile.
    void Tique() const;

    /// Work that nobody has touched for so long was left open, perhaps overnight, and holds no backup up.
    static inline std::chrono::milliseconds EsperaPeloTrabalho = std::chrono::minutes(15);

    /// Whether the day's backup has yet to be made. One that was just cancelled, or failed, does not count.
    static bool BackupPendente();

private:
    static void AcertaRelogio();
    static void FazBackupDevido();
    bool eventFilter(QObject* alvo, QEvent* evento) override;

    TTarefaPeriodica tmRelogio_{std::chrono::minutes(1), [this] { Tique(); }};
    QDeadlineTimer digitacao_;
    QDeadlineTimer trabalho_{EsperaPeloTrabalho};
    /// A backup that was cancelled or failed is not stamped, and would otherwise be tried again every minute.
    static inline TDataHora ultimaTentativa_;
};

/// Whether the daily backup set for `horario` ("18:00"; empty for none) is due, given when the last one was taken.
bool BackupDevido(const QString& horario, const QString& ultimoBackup, TDataHora agora);

}  // namespace torvic
