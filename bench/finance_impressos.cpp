#include <benchmark/benchmark.h>

#include <QElapsedTimer>

#include "finance/contas/cpr_contas.h"
#include "finance/dre/form_dre.h"
#include "finance/impressos/listagens.h"
#include "instalacao.h"
#include "memoria.h"
#include "platform/report/leiaute/paginacao.h"
#include "support/gestos.h"
#include "support/usuario.h"

namespace torvic {
namespace {

void PreparaMedida() {
    static bool pronto = false;
    if (std::exchange(pronto, true)) return;
    PreparaTitulos();
    TcDb->Rede.Executa("update recpag set custoprincipal=concat('CENTRO ',recno % 41) where year(datavencimento)=2020");
    TcDb->Rede.Executa("update recpag set tipo='2',datapagamento=null,valorreal=null order by recno limit 100000");
    EntraComoAna();
}

/// From the list that the form holds to the pages.
void ListHundredThousand(benchmark::State& estado, TListagem listagem) {
    PreparaMedida();
    TCprContas form({.TipoSelecionado = TTipoTitulo::Receber});
    TDataset& titulos = form.RecPag();
    titulos.Abre(TcDb->Rede, TSelecao{.Tabela = "recpag", .Condicao = "tipo='2'", .Limite = 100000});
    const TTitulosAListar lista{titulos, TTipoTitulo::Receber};
    if (lista.Posicoes().size() != 100000) throw TErro("the listing does not have 100,000 titles");
    const double antes = PicoDeMemoriaEmMb();
    for (auto _ : estado) {
        estado.counters["pages"] = Prepara(MontaImpressao(listagem, lista)).TotalPaginas();
    }
    estado.counters["grown_mb"] = PicoDeMemoriaEmMb() - antes;
}

/// From the command to the painted grid, beside its statement with nothing around it.
void TwelveMonthStatement(benchmark::State& estado) {
    PreparaMedida();
    TFormDre form;
    Ativa(form);
    Preenche(ControleDe(form, "Início"), "01012020");
    Preenche(ControleDe(form, "Fim"), "31122020");
    const TSql consulta = ConsultaDoDre({{2020, 1, 1}, {2020, 12, 31}, {"MATRIZ"}, {"MATRIZ"}}, HojeDoTeste);
    TcDb->Rede.Consulta(consulta);
    QElapsedTimer relogio;
    relogio.start();
    TcDb->Rede.Consulta(consulta);
    estado.counters["bare_sql_ms"] = static_cast<double>(relogio.elapsed());
    for (auto _ : estado) {
        Tecla(form, Qt::ALT | Qt::Key_E);
        form.repaint();
    }
    if (form.SortGrid->Colunas().size() != 14) throw TErro("the statement does not have twelve months");
}

BENCHMARK_CAPTURE(ListHundredThousand, Synthetic, TListagem::Sintetica)
    ->Name("SyntheticListing")
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();
BENCHMARK_CAPTURE(ListHundredThousand, Roster, TListagem::Romaneio)
    ->Name("Roster")
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();
BENCHMARK(TwelveMonthStatement)->Iterations(3)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace torvic
