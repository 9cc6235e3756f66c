/*
 * Times the writing of 1,000 slips to a PDF, three times over the same list, and reports the peak
 * memory. The slips are issued before the loop, so only GravaPDF counts.
 */
#include <benchmark/benchmark.h>

#include "boleto/print/impressao_relatorio.h"
#include "memoria.h"
#include "support/financeiro/contas_bancarias.h"

namespace torvic::boleto {
namespace {

void ThousandSlipsToOnePdf(benchmark::State& estado) {
    TMotorDeTeste motor(cobBradesco);
    for (int i = 1; i <= 1000; ++i)
        motor.Emite(std::to_string(i), 100 + i).Textos->Mensagem = {"Não receber após 30 dias"};
    TImpressaoBoletoRelatorio impressao;
    impressao.SetMotorBoleto(&motor);
    for (auto _ : estado) impressao.GravaPDF();
    estado.counters["peak_MB"] = PicoDeMemoriaEmMb();
}
BENCHMARK(ThousandSlipsToOnePdf)->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
}  // namespace torvic::boleto
