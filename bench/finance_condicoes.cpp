/*
 * Times the posting of a payment in 60 monthly card instalments for an activity, with a million
 * titles already in the table. The activity and its instalment plan are prepared with the clock
 * paused, so only LancaCondicoes is measured.
 */
#include <benchmark/benchmark.h>

#include "core/estado/configuracoes.h"
#include "core/estado/variaveis.h"
#include "db/acesso/comandos.h"
#include "db/relogio.h"
#include "finance/condicoes/lancamento.h"
#include "finance/condicoes/planos.h"
#include "instalacao.h"
#include "support/usuario.h"

namespace torvic {
namespace {

/// Among a million titles, and on a card, so that each instalment also gets the title of its fee.
void PostSixtyInstalments(benchmark::State& estado) {
    PreparaTitulos();
    EntraComoAna();
    // The account for the card fee; the benchmark relies on it for the second title of each
    // instalment.
    Configuracoes.CartaoPrincipal = "DESPESAS";
    const QString cliente = "CLIENTE 20";
    int atividades = 0;
    for (auto _ : estado) {
        estado.PauseTiming();
        // A new number in each pass, AT-1/a0 and then AT-2/a0, so no activity is posted twice.
        const QString numero = QString("AT-%1/a0").arg(++atividades);
        GravaSql({"insert into atendcli set numero=?,empresa='MATRIZ',total=6000", numero});
        // The row must already exist, because the document takes its total of 6000 from there.
        const TDocumentoAPagar atividade({.Tabela = "atendcli", .Numero = numero, .ClienteFornecedor = cliente},
                                         DataServidor());
        const TParcelasAPagar parcelas = PagamentoPreDatado(
            {.Numero = numero, .Total = atividade.Total, .Modelo = {.Cliente = cliente, .CustoPrincipal = "VENDAS"}},
            {.Forma = "VISA", .DataContagem = Variaveis.DataHoje, .Parcelas = 60, .IncrementarMes = true});
        estado.ResumeTiming();
        LancaCondicoes(atividade, {.Emissao = Variaveis.DataHoje, .Parcelas = parcelas}, Variaveis.DataHoje);
    }
}

BENCHMARK(PostSixtyInstalments)->Iterations(5)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace torvic
