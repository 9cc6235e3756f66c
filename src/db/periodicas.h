#pragma once

#include <QTimer>
#include <chrono>

#include "platform/widgets/guarda.h"

/// The work that the program does by itself, at intervals, while the clerk is busy with something else.
namespace torvic {

/// One entry of the list of periodic tasks, for as long as this object lives. It starts stopped.
///
///     TTarefaPeriodica recados_{std::chrono::seconds(10), [this] { BuscaRecados(); }};
class TTarefaPeriodica {
public:
    /// Each turn of `acao` runs under `ExecutaVez`. It should be brief, and use `LeSql` and `GravaSql`.
    TTarefaPeriodica(std::chrono::milliseconds intervalo, TAcao acao);
    ~TTarefaPeriodica();

    /// The first turn comes a whole interval from now.
    void Liga() { relogio_.start(); }
    void Para() { relogio_.stop(); }
    bool Ligada() const { return relogio_.isActive(); }

private:
    void Bate();
    void Executa();

    QTimer relogio_;
    TAcao acao_;
    bool ocupada_ = false;
};

/// Stops every task. Whoever owns one starts it again, at the next login.
void ParaTimers();

/// Runs `acao` now, as a turn of a periodic task. The turn is skipped inside a transaction, long work or another turn,
/// and when the server is away. A lost connection ends it in silence, and any other failure is only logged.
void ExecutaVez(const TAcao& acao);

/// For what a turn may not do itself, such as opening a window that waits: `acao` runs as an ordinary event once the
/// turn has ended well. Other tasks go on meanwhile; this one has no turn until `acao` returns.
void DepoisDaVez(TAcao acao);

/// Whether a turn is running: then nothing waits for the server or asks about it.
bool EmVezPeriodica();

}  // namespace torvic
