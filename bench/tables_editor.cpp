/*
 * Times opening a table's editor, preparing a table's listing and adjusting prices, all against
 * the database. Each function prepares the database, logs a user in and inserts its rows before
 * the timed loop. The rows come from the sequence tables of MariaDB, such as seq_1_to_1000, which
 * yield one row per number. The macros register one benchmark per table, and wall-clock time is
 * used so that waiting for the server counts.
 */
#include <benchmark/benchmark.h>

#include "db/conexoes.h"
#include "platform/report/leiaute/paginacao.h"
#include "support/usuario.h"
#include "tables/catalogo/catalogo.h"
#include "tables/dados/precos.h"
#include "tables/impressao/listagem.h"
#include "tables/janela/tabelas_admin.h"

namespace torvic {
namespace {

/// From the request to the painted window, with 1,000 rows in the table.
void OpenEditor(benchmark::State& estado, const char* metodo, const TSql& linhas) {
    PreparaBancoEstruturado();
    EntraComoAna();
    // The clients are there for rows that refer to them: the ones for ocorreuhst use seq*7, which
    // goes up to 7,000.
    TcDb->Rede.Executa(
        "insert into cliente (id_cliente,fantasia) select seq,concat('Cliente ',seq) from seq_1_to_20000");
    TcDb->Rede.Executa(linhas + " from seq_1_to_1000");
    for (auto _ : estado) {
        // The window is built, painted and destroyed within each iteration, so all three are part
        // of the time. Grabbing it forces the painting.
        TTabelasAdmin editor(CatalogoTabelas().Entrada(metodo));
        editor.show();
        benchmark::DoNotOptimize(editor.grab());
    }
}

// The method's name serves both as the catalogue key and as the benchmark's suffix. The select in
// `linhas` must stop before its from clause, which the function appends.
#define ENTRADA(metodo, linhas) \
    BENCHMARK_CAPTURE(OpenEditor, metodo, #metodo, linhas)->Unit(benchmark::kMillisecond)->UseRealTime()

ENTRADA(EditarConta, "insert into conta (ativa,clienteconta) select 'S',concat('Conta ',seq)");
ENTRADA(EditarFormaPag, "insert into formapag (descricao) select concat('Forma ',seq)");
ENTRADA(EditarCcustoP, "insert into ccustop (descricao) select concat('Centro ',seq)");
ENTRADA(EditarSetor, "insert into setor (descricao,id_responsavel,id_substituto) select concat('Setor ',seq),seq,3");
ENTRADA(EditarOcorreuHst, "insert into ocorreuhst (id_cliente,id_vendedor,id_ocorrencia) select seq*7,3,1");

/// From the rows on show to prepared pages.
void PrepareListing(benchmark::State& estado, const char* nome, const TSql& linhas) {
    PreparaBancoEstruturado();
    EntraComoAna();
    TcDb->Rede.Executa(linhas + " from seq_1_to_10000");
    TTabela tabela(CatalogoTabelas().Ficha(nome));
    // Opened once, outside the measured time. Each iteration then builds the layout anew from the
    // open table and prepares it.
    tabela.Abre({});
    for (auto _ : estado) {
        benchmark::DoNotOptimize(Prepara(LayoutDaListagem(*tabela.Ficha.Listagem({}), {tabela.Contexto()})));
    }
}

#define LISTAGEM(tabela, linhas) \
    BENCHMARK_CAPTURE(PrepareListing, tabela, #tabela, linhas)->Unit(benchmark::kMillisecond)->UseRealTime()

LISTAGEM(formapag, "insert into formapag (descricao,administracao,dias) select concat('Forma ',seq),2.5,30");
LISTAGEM(conta,
         "insert into conta (clienteconta,nomebanco,numeroconta,agencia,limite) "
         "select concat('Conta ',seq),'Banco do Brasil',seq*13,'1234-5',seq");

/// The change from costs, and reading the table's 10,000 prices again.
void AdjustPrices(benchmark::State& estado) {
    PreparaBancoEstruturado();
    EntraComoAna();
    TTabela tabela(CatalogoTabelas().Ficha("estoquepreco"));
    TcDb->Rede.Executa("insert into estoque (empresa,codigo,precocusto) select 'MATRIZ',seq,seq from seq_1_to_10000");
    ImportaEstoqueParaTabelaDePreco("MATRIZ", 1);
    tabela.Abre({});
    TMoeda percentual;
    for (auto _ : estado) {
        // The percentage grows by one with each iteration, so no pass asks for the same adjustment
        // as the one before.
        AjustaPrecosPeloCusto(1, percentual += 1);
        tabela.Detalhe->Dados.Recarrega();
    }
}
BENCHMARK(AdjustPrices)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace torvic
