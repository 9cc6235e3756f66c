#include <benchmark/benchmark.h>

#include "instalacao.h"

namespace torvic {
namespace {

void PassagemEmBancoVazio(benchmark::State& estado) {
    EsvaziaBancos();
    for (auto _ : estado) PassagemCompleta();
}

void PassagemSemMudanca(benchmark::State& estado) {
    EsvaziaBancos();
    PassagemCompleta();
    for (auto _ : estado) PassagemCompleta();
}

void PassagemComUmMilhaoDeTitulos(benchmark::State& estado) {
    PreparaTitulos();
    for (auto _ : estado) PassagemCompleta();
}

void BuscaDeTitulos(benchmark::State& estado, const TSql& condicao) {
    PreparaTitulos();
    for (auto _ : estado) benchmark::DoNotOptimize(TcDb->Rede.Consulta({"select * from recpag where ?", condicao}));
}

BENCHMARK(PassagemEmBancoVazio)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(PassagemSemMudanca)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(PassagemComUmMilhaoDeTitulos)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BuscaDeTitulos, Retorno, "numerodocumento='777777' and clienteconta='CAIXA'")->Iterations(100);
BENCHMARK_CAPTURE(BuscaDeTitulos, Cliente, "cliente='CLIENTE 77' order by datavencimento")->Iterations(100);
BENCHMARK_CAPTURE(BuscaDeTitulos, Vinculados, "documentoauxiliar='A7777'")->Iterations(100);
BENCHMARK_CAPTURE(BuscaDeTitulos, Abertos, "tipo='2' order by datavencimento")->Iterations(3);

}  // namespace
}  // namespace torvic
