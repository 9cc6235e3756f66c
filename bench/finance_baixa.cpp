#include <benchmark/benchmark.h>

#include "finance/baixa/baixa_em_lote.h"
#include "instalacao.h"
#include "support/usuario.h"

namespace torvic {
namespace {

/// Each run takes the next 667 days, in which some 10,000 of the million titles are open.
void WriteOffTenThousand(benchmark::State& estado) {
    PreparaTitulos();
    EntraComoAna();
    constexpr int Dias = 667;
    TData inicio{2015, 1, 1};
    for (auto _ : estado) {
        const qint64 baixados = BaixaTitulos({.Inicio = inicio, .Fim = inicio + (Dias - 1)}, {.Conciliado = true});
        if (baixados < 10000) estado.SkipWithError("too few titles were settled");
        inicio = inicio + Dias;
    }
}

BENCHMARK(WriteOffTenThousand)->Iterations(3)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace torvic
