// Slips, remittances and returns, in titles a second.

#include <benchmark/benchmark.h>

#include "support/financeiro/retorno_bancario.h"

namespace torvic::boleto {
namespace {

// Keeps the numbers within 1 to 99999: index 0 gives 1, 99,998 gives 99999, and 99,999 starts
// again at 1.
std::string NumeroDe(std::int64_t indice) {
    return std::to_string(indice % 99'999 + 1);
}

void BarcodeAndLine(benchmark::State& estado) {
    TMotorDeTeste motor(cobBradesco);
    std::int64_t indice = 0;
    for (auto _ : estado) {
        const std::string barras = motor.Banco->MontaCodigoBarras(motor.Emite(NumeroDe(indice++)));
        benchmark::DoNotOptimize(TLeiauteBanco::MontaLinhaDigitavel(barras));
        // Emite adds to this list, which would otherwise grow with each pass.
        motor.ListadeBoletos.clear();
    }
    estado.SetItemsProcessed(estado.iterations());
}
BENCHMARK(BarcodeAndLine);

void Remittance(benchmark::State& estado, TTipoCobranca banco, TLayoutRemessa layout) {
    TMotorDeTeste motor(banco, layout);
    for (int i = 0; i < estado.range(); ++i) {
        TTitulo& titulo = motor.Emite(NumeroDe(i));
        titulo.PercentualMulta = 2;
        titulo.ValorMoraJuros = 0.05_rs;
    }
    // The titles are issued before the loop, so only the writing of the text is timed, over the
    // same titles in each pass.
    for (auto _ : estado) benchmark::DoNotOptimize(motor.TextoRemessa(1));
    // Passes times titles, so the rate is in titles a second and the sizes can be compared.
    estado.SetItemsProcessed(estado.iterations() * estado.range());
}
BENCHMARK_CAPTURE(Remittance, Bradesco400, cobBradesco, c400)->Arg(1'000)->Arg(100'000)->Unit(benchmark::kMillisecond);

void Return(benchmark::State& estado) {
    std::vector<TPagamentoDeTeste> pagamentos;
    for (int i = 0; i < estado.range(); ++i) pagamentos.push_back({NumeroDe(i)});
    const std::string bytes = MontaRetorno(ContaDeTeste(cobBradesco), c400, pagamentos);
    // Each pass reads into a new motor, so none meets what an earlier one has settled. Building
    // the motor is part of the time.
    for (auto _ : estado) TMotorDeTeste(cobBradesco).LerRetorno(bytes);
    estado.SetItemsProcessed(estado.iterations() * estado.range());
}
BENCHMARK(Return)->Arg(1'000)->Arg(100'000)->Unit(benchmark::kMillisecond);

/// Every bank in every layout that it writes. A CNAB 240 batch has room for 99,999 segments.
[[maybe_unused]] const bool TodosOsBancos = [] {
    for (const TContaDeTeste& conta : ContasDeTeste) {
        const TMotorDeTeste motor(conta);
        for (const TLayoutRemessa layout : {c400, c240}) {
            if (!motor.Banco->EscreveLayout(layout)) continue;
            // The number is padded to three digits, so bank 1 in the 400 layout is listed as
            // Remittance/001/400.
            const std::string nome =
                "Remittance/" + ZerosAEsquerda(motor.Banco->Numero, 3) + (layout == c400 ? "/400" : "/240");
            benchmark::RegisterBenchmark(nome.c_str(), Remittance, conta.Banco, layout)
                ->Arg(10'000)
                ->Unit(benchmark::kMillisecond);
        }
    }
    return true;
}();

}  // namespace
}  // namespace torvic::boleto
