// The messenger's polls, with 1,000,000 filed messages and 500 that wait for other people.

#include <benchmark/benchmark.h>

#include "activities/mensageiro/dialogo.h"
#include "activities/mensageiro/painel_usuarios.h"
#include "support/consultas.h"
#include "support/usuario.h"

namespace torvic {
namespace {

// The static flag lets the fill run once in the process. Both kinds of poll call this first, and a
// second fill would leave 1,000 rows in conversa instead of 500.
void PreparaConversas() {
    static bool prontas = false;
    if (std::exchange(prontas, true)) return;
    PreparaBancoEstruturado();
    EntraComoAna();
    for (const auto& [tabela, serie] : {std::pair{"conversahst", "seq_1_to_1000000"}, {"conversa", "seq_1_to_500"}}) {
        // Senders run from PESSOA 0 to 29 and recipients from PESSOA 0 to 28; row 31, say, goes
        // from PESSOA 1 to PESSOA 2. No row is addressed to ANA, so her polls must pass over all
        // of them.
        Sql(
            {"insert into ? (usuarioorigem,usuariodestino,datahoraenviado,assunto) "
             "select concat('PESSOA ',seq%30),concat('PESSOA ',seq%29),now(),repeat('x',60) from ?",
             Identificador(tabela), Identificador(serie)});
    }
}

void PollPanel(benchmark::State& estado) {
    PreparaConversas();
    TRumbellUsuario painel;
    for (auto _ : estado) ExecutaVez([&] { painel.VerificaMensagem(); });
}

/// With `recebe`, each poll shows and files one message.
void PollChat(benchmark::State& estado, bool recebe) {
    PreparaConversas();
    const std::unique_ptr<TRumbelDialogo> dialogo(TRumbelDialogo::Abre("PESSOA 1"));
    for (auto _ : estado) {
        // The insert and the opening of the chat stay outside the time, which covers LeituraTimer
        // alone.
        estado.PauseTiming();
        if (recebe) Sql("insert into conversa (usuarioorigem,usuariodestino,assunto) values ('PESSOA 1','ANA','Oi')");
        TRumbelDialogo::Abre("PESSOA 1");  // its reader is there
        estado.ResumeTiming();
        ExecutaVez([&] { dialogo->LeituraTimer(); });
    }
    // A message that a poll left behind would make this 501 or more.
    if (Valor("select count(*) from conversa") != "500") estado.SkipWithError("a message was not filed");
}

// Real time, since the wait for the database server is not CPU time of this process.
BENCHMARK(PollPanel)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(100);
BENCHMARK_CAPTURE(PollChat, Idle, false)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(100);
BENCHMARK_CAPTURE(PollChat, Receiving, true)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(100);

}  // namespace
}  // namespace torvic
