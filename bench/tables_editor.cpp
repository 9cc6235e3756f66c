#include <benchmark/benchmark.h>

#include "db/conexoes.h"
#include "support/usuario.h"
#include "tables/catalogo/catalogo.h"
#include "tables/janela/tabelas_admin.h"

namespace torvic {
namespace {

/// From the request to the painted window, with 1,000 rows in the table.
void OpenEditor(benchmark::State& estado, const char* metodo, const TSql& linhas) {
    PreparaBancoEstruturado();
    EntraComoAna();
    TcDb->Rede.Executa(
        "insert into cliente (id_cliente,fantasia) select seq,concat('Cliente ',seq) from seq_1_to_20000");
    TcDb->Rede.Executa(linhas + " from seq_1_to_1000");
    for (auto _ : estado) {
        TTabelasAdmin editor(CatalogoTabelas().Entrada(metodo));
        editor.show();
        benchmark::DoNotOptimize(editor.grab());
    }
}

#define ENTRADA(metodo, linhas) \
    BENCHMARK_CAPTURE(OpenEditor, metodo, #metodo, linhas)->Unit(benchmark::kMillisecond)->UseRealTime()

ENTRADA(EditarConta, "insert into conta (ativa,clienteconta) select 'S',concat('Conta ',seq)");
ENTRADA(EditarFormaPag, "insert into formapag (descricao) select concat('Forma ',seq)");
ENTRADA(EditarCcustoP, "insert into ccustop (descricao) select concat('Centro ',seq)");
ENTRADA(EditarSetor, "insert into setor (descricao,id_responsavel,id_substituto) select concat('Setor ',seq),seq,3");
ENTRADA(EditarOcorreuHst, "insert into ocorreuhst (id_cliente,id_vendedor,id_ocorrencia) select seq*7,3,1");

}  // namespace
}  // namespace torvic
