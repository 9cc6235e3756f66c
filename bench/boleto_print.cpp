#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include "boleto/print/impressao_relatorio.h"
#include "support/contas_bancarias.h"

namespace torvic::boleto {
namespace {

/// Goal: 3.5 s and 150 MB.
void MilBoletosEmUmPdf(benchmark::State& estado) {
    TMotorDeTeste motor(cobBradesco);
    for (int i = 1; i <= 1000; ++i) motor.Emite(std::to_string(i), 100 + i).Mensagem = {"Não receber após 30 dias"};
    TImpressaoBoletoRelatorio impressao;
    impressao.SetMotorBoleto(&motor);
    for (auto _ : estado) impressao.GravaPDF();
    rusage uso{};
    getrusage(RUSAGE_SELF, &uso);
    estado.counters["peak_MB"] = static_cast<double>(uso.ru_maxrss) / 1024;
}
BENCHMARK(MilBoletosEmUmPdf)->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
}  // namespace torvic::boleto
