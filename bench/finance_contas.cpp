#include <benchmark/benchmark.h>

#include "finance/contas/cpr_contas.h"
#include "instalacao.h"
#include "support/gestos.h"
#include "support/usuario.h"

namespace torvic {
namespace {

std::unique_ptr<TCprContas> AbreReceber() {
    static const bool pronto = [] {
        PreparaTitulos();
        // The ones that are saved. A due date of a year long gone would be asked about.
        TcDb->Rede.Executa("update recpag set datavencimento=curdate() where tipo='2' order by recno desc limit 60");
        EntraComoAna();
        DefineInterruptor("financeirorecarrega50", false);
        return true;
    }();
    benchmark::DoNotOptimize(&pronto);
    auto form = std::make_unique<TCprContas>(TAberturaContas{.TipoSelecionado = TTipoTitulo::Receber});
    Ativa(*form);
    if (form->RecPag().Total() != 50000) throw TErro("the list does not hold the open titles");
    form->RecPag().Ultimo();
    return form;
}

/// From the command to the painted list, beside the same count, sum and select with nothing around them.
void ListOpenTitles(benchmark::State& estado) {
    const auto form = AbreReceber();
    const TSelecao lista = form->Lista();
    QElapsedTimer relogio;
    relogio.start();
    TcDb->Rede.Consulta({"select count(*),sum(valorprevisto) from recpag where ?", lista.Condicao});
    TcDb->Rede.Consulta(lista.Sql());
    estado.counters["bare_sql_ms"] = static_cast<double>(relogio.elapsed());
    for (auto _ : estado) {
        Tecla(*form, Qt::ALT | Qt::Key_F);
        Tecla(*form, Qt::ALT | Qt::Key_F);
        form->repaint();
    }
}

void SaveTitle(benchmark::State& estado) {
    const auto form = AbreReceber();
    for (auto _ : estado) {
        form->RecPag().Anterior();
        form->RecPag()["historico"].Digita("ligar amanhã");
        form->Grava();
        form->repaint();
    }
}

/// The list also holds the title that was saved, whatever the filter says.
void ReloadAfterSave(benchmark::State& estado) {
    const auto form = AbreReceber();
    Clica(*form, "Salvar");
    for (auto _ : estado) {
        form->Recarrega();
        form->repaint();
    }
}

void CloseAfterSave(benchmark::State& estado) {
    const auto form = AbreReceber();
    Clica(*form, "Salvar");
    for (auto _ : estado) form->close();
}

BENCHMARK(ListOpenTitles)->Iterations(3)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(SaveTitle)->Iterations(50)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(ReloadAfterSave)->Iterations(3)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(CloseAfterSave)->Iterations(1)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace torvic
