/*
 * Times PassagemCompleta on an empty database, on one that is already up to date and on one with a
 * million titles, and then typical searches of recpag.
 */
#include <benchmark/benchmark.h>

#include "instalacao.h"

namespace torvic {
namespace {

void PassOnEmptyDatabase(benchmark::State& estado) {
    EsvaziaBancos();
    for (auto _ : estado) PassagemCompleta();
}

void PassWithNoChange(benchmark::State& estado) {
    EsvaziaBancos();
    // The untimed first pass makes all the changes, so the timed one finds none to make.
    PassagemCompleta();
    for (auto _ : estado) PassagemCompleta();
}

void PassOnMillionTitles(benchmark::State& estado) {
    PreparaTitulos();
    for (auto _ : estado) PassagemCompleta();
}

void TitleSearch(benchmark::State& estado, const TSql& condicao) {
    PreparaTitulos();
    for (auto _ : estado) benchmark::DoNotOptimize(TcDb->Rede.Consulta({"select * from recpag where ?", condicao}));
}

// One iteration only: after the first pass the database is no longer empty.
BENCHMARK(PassOnEmptyDatabase)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(PassWithNoChange)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(PassOnMillionTitles)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(TitleSearch, Return, "numerodocumento='777777' and clienteconta='CAIXA'")->Iterations(100);
BENCHMARK_CAPTURE(TitleSearch, Client, "cliente='CLIENTE 77' order by datavencimento")->Iterations(100);
BENCHMARK_CAPTURE(TitleSearch, Linked, "documentoauxiliar='A7777'")->Iterations(100);
BENCHMARK_CAPTURE(TitleSearch, Open, "tipo='2' order by datavencimento")->Iterations(3);

}  // namespace
}  // namespace torvic
