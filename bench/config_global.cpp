/*
 * Times the settings window: its opening, the first visit to each page and the saving of changed
 * settings. The benchmarks share one database, which is built once with ANA logged in and 2,000
 * suppliers. The window is grabbed after it is shown, which forces layout and painting without a
 * wait for the event loop.
 */
#include <benchmark/benchmark.h>

#include <QElapsedTimer>

#include "config/global/catalogo/catalogo.h"
#include "config/global/configuracao_global.h"
#include "config/global/dados/gravacao.h"
#include "instalacao.h"
#include "support/usuario.h"

namespace torvic {
namespace {

void Prepara() {
    static bool pronto = false;
    if (std::exchange(pronto, true)) return;
    EsvaziaBancos();
    PassagemCompleta();
    EntraComoAna();
    TcDb->Rede.Executa("insert into fornec (fantasia) select concat('Fornecedor ',seq) from seq_1_to_2000");
}

void OpenSettings(benchmark::State& estado) {
    Prepara();
    for (auto _ : estado) {
        TConfiguracaoGlobal form;
        form.show();
        benchmark::DoNotOptimize(form.grab());
    }
}

/// Each page for the first time, until it is painted.
void EnterPages(benchmark::State& estado) {
    Prepara();
    double somaDasPiores = 0;
    for (auto _ : estado) {
        // A new window in each pass, since a page that was already entered would no longer show
        // the cost of its first visit.
        TConfiguracaoGlobal form;
        form.show();
        qint64 pior = 0;
        for (const TNoAjuste& no : CatalogoAjustes().Nos) {
            QElapsedTimer relogio;
            relogio.start();
            form.Revela(no.Paginas.first());
            benchmark::DoNotOptimize(form.grab());
            pior = std::max(pior, relogio.elapsed());
        }
        somaDasPiores += static_cast<double>(pior);
    }
    // The library divides the sum by the passes: slowest pages of 300, 330 and 360 ms are reported
    // as 330.
    estado.counters["slowest_page_ms"] = {somaDasPiores, benchmark::Counter::kAvgIterations};
}

void SaveFourTables(benchmark::State& estado) {
    Prepara();
    TAjustes ajustes;
    // Static because the library calls this function again while it looks for an iteration count.
    // A counter that restarted could write values that are already stored, and the save would have
    // nothing to change.
    static int vez = 0;
    for (auto _ : estado) {
        TAjustes::Define(ajustes["configferrolimbado"]["diasatrasobloqueio"], ++vez);
        TAjustes::Define(ajustes["configgeral"]["diasvalidade"], vez);
        TAjustes::Define(ajustes["configquilar"]["posvendadias1"], vez);
        TAjustes::Define(ajustes["configgrl"]["viatef"], vez);
        ConfereAjustes(ajustes);
        GravaAjustes(ajustes);
    }
}

BENCHMARK(OpenSettings)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(EnterPages)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);
BENCHMARK(SaveFourTables)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace torvic
