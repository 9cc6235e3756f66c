/*
 * Times the preparation of a listing of 100,000 rows, the preparation of a long formatted text,
 * and the drawing of single pages from a prepared document. Layouts and their data are built in
 * memory before the timed loops, so their cost stays out of the results. The listing serves both
 * the first and the last benchmark. The iteration counts are fixed by hand rather than left to the
 * library.
 */
#include <benchmark/benchmark.h>

#include "platform/report/leiaute/modelo.h"
#include "platform/report/leiaute/paginacao.h"
#include "platform/report/pintura.h"
#include "reports/listagens.h"
#include "support/esquema.h"

namespace torvic {
namespace {

TLayout ListagemGrande() {
    // A switch chooses a listing's paper.
    PreparaBancoEstruturado();
    const auto dados = DadosEmMemoria({"empresa", "cliente", "documento", "emissao", "vencimento", "valor"});
    for (int i = 0; i < 100'000; ++i) {
        // The dates repeat after 365 rows: row 364 falls on 30 December 2024 and row 365 is back
        // on 1 January, so the rows are not in date order.
        const TData dia = TData(2024, 1, 1) + i % 365;
        dados->Adiciona({"MATRIZ", QString("COMÉRCIO DE ALIMENTOS %1 LTDA").arg(i), QString("NF %1").arg(i), dia,
                         dia + 30, TMoeda(i % 5000)});
    }
    return TGenerico01{.Titulos = {"Contas a Receber"},
                       .Dados = dados,
                       .Colunas = {{"Emp", "empresa"},
                                   {.Titulo = "Cliente", .Campo = "cliente", .Largura = 300, .Cresce = true},
                                   {"Documento", "documento"},
                                   {"Emissão", "emissao", 80, "DD/MM/AA"},
                                   {"Vencim.", "vencimento"},
                                   {"Valor", "valor", 80, "#,##0.00"}},
                       .Somas = {{"Total:", "valor"}}}
        .Layout();
}

void PrepareHundredThousandRows(benchmark::State& estado) {
    const TLayout layout = ListagemGrande();
    for (auto _ : estado) estado.counters["pages"] = PreparaComProgresso(layout).TotalPaginas();
}
BENCHMARK(PrepareHundredThousandRows)->Unit(benchmark::kMillisecond)->Iterations(3);

void PrepareFiftyPagesOfFormattedText(benchmark::State& estado) {
    const QString frase =
        "O <b>contratante</b> pagará as parcelas nos seus vencimentos, sob pena de <i>multa e juros</i> de mora. ";
    const QString clausula = "<p align=center><b>CLÁUSULA</b></p><p align=justify>" + frase.repeated(12) + "</p>";
    TLayout layout = LeModelo("modelo 1\ntitulo 5 divisivel\n  rico 0 0 190 5 \"[texto]\"", "contrato.fr3");
    // Twelve sentences a clause and 320 clauses make 3,840 sentences, all in one field of one row.
    layout.Dados["Frx01"] = LinhaUnica({{"texto", clausula.repeated(320)}});
    int paginas = 0;
    for (auto _ : estado) estado.counters["pages"] = paginas = Prepara(layout).TotalPaginas();
    // A shorter text would still give a time, but one for other work than the name promises, so it
    // is reported as an error.
    if (paginas < 50) estado.SkipWithError("the text has fewer than 50 pages");
}
BENCHMARK(PrepareFiftyPagesOfFormattedText)->Unit(benchmark::kMillisecond)->Iterations(3);

void ShowAnyPage(benchmark::State& estado) {
    const TDocumento documento = Prepara(ListagemGrande());
    int pagina = 0;
    for (auto _ : estado) {
        // Steps of 701 keep successive iterations away from neighbouring pages. With 2,000 pages
        // the index goes 701, 1402, 103, and one is added because it starts at zero.
        pagina = (pagina + 701) % documento.TotalPaginas();
        benchmark::DoNotOptimize(ImagemDaPagina(documento, pagina + 1, 101));
    }
}
BENCHMARK(ShowAnyPage)->Unit(benchmark::kMillisecond)->Iterations(20);

}  // namespace
}  // namespace torvic
