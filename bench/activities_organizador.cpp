// The organizer, the statistics and the visit agenda over 5,000 active and 200,000 concluded activities, up to the
// repainted window.

#include <benchmark/benchmark.h>

#include <QTreeWidget>

#include "activities/agenda/agenda_visita.h"
#include "activities/estatistica/velocidade.h"
#include "activities/organizador/organizador.h"
#include "platform/widgets/grade.h"
#include "support/consultas.h"
#include "support/gestos.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using TOrganizador = TOstrelaOrganizerGestaoAtividade;

// Fills the tables once for all the benchmarks below, which share the same activities.
void PreparaAtividades() {
    static bool prontas = false;
    if (std::exchange(prontas, true)) return;
    PreparaBancoEstruturado();
    EntraComoAna();
    // The two ranges do not overlap, so no number occurs in both the concluded and the active
    // activities.
    for (const auto& [visao, serie] :
         {std::pair{AtividadesConcluidas, "seq_1_to_200000"}, std::pair{AtividadesAtivas, "seq_200001_to_205000"}}) {
        // Activities start ten minutes apart, 144 a day: number 144 starts on 2020-01-02 and is
        // due on 2020-01-10. Only the concluded ones get a retornocliente, two days after their
        // start; in the active ones it stays null.
        Sql(
            {"insert into ? "
             "(numero,cliente,setor,atendente,responsavel,inicio,prazoconclusao,problema,empresa,resumoproblema,"
             "retornocliente) "
             "select concat('AT-',lpad(seq,8,'0'),'/a0'),concat('CLIENTE ',seq%9000),concat('SETOR ',seq%5),'ANA',"
             "concat('PESSOA ',seq%30),'2020-01-01'+interval seq*10 minute,'2020-01-09'+interval seq*10 minute,"
             "repeat('x',300),concat('SETOR ',seq%5),concat('TIPO ',seq%41),"
             "if(?,'2020-01-03'+interval seq*10 minute,null) from ?",
             visao.Atividades(), int(visao.Concluidas), Identificador(serie)});
        // The join with seq_1_to_2 gives each activity two follow-ups, the first by ANA and the
        // second by the person responsible.
        Sql(
            {"insert into ? (numero,atendente,inicio,andamento) select numero,if(seq=1,'ANA',responsavel),inicio,"
             "repeat('x',100) from ?,seq_1_to_2",
             visao.Andamentos(), visao.Atividades()});
        // Refreshes the index statistics after the bulk insert, so that the query plans rest on
        // the real row counts.
        TcDb->Rede.Consulta({"analyze table ?,?", visao.Atividades(), visao.Andamentos()});
    }
}

void OpenOrganizer(benchmark::State& estado, bool concluidas) {
    PreparaAtividades();
    for (auto _ : estado) {
        TOrganizador::MostraTela({.Acompanhamento = "ANA", .Concluidas = concluidas});
        // Taking ownership closes the window at the end of each pass, so the next MostraTela
        // starts without it.
        const std::unique_ptr<TForm> janela(FormAberto<TOrganizador>());
        // repaint draws at once instead of queueing a paint event, which puts the drawing inside
        // the measured time.
        janela->repaint();
        // All that waits for ANA, and of what is concluded the latest.
        if (!janela->windowTitle().startsWith(concluidas ? " 50 " : " 5000 ")) {
            estado.SkipWithError("the list is not full");
        }
    }
}

/// Each choice also stamps the user's follow-up as seen.
void ChooseActivity(benchmark::State& estado) {
    PreparaAtividades();
    TOrganizador::MostraTela({});
    const std::unique_ptr<TForm> janela(FormAberto<TOrganizador>());
    auto* arvore = ControleDe<QTreeWidget>(*janela);
    // The recursive match also finds activities that sit below other nodes of the tree.
    const QList<QTreeWidgetItem*> nos = arvore->findItems("AT-", Qt::MatchStartsWith | Qt::MatchRecursive);
    qsizetype vez = 0;
    for (auto _ : estado) {
        // Moves to another node in each pass, since setting the node that is already current would
        // signal no change. After the last node it starts again at the first.
        arvore->setCurrentItem(nos[vez++ % nos.size()]);
        janela->repaint();
    }
}

/// The year holds a quarter of the concluded activities.
void StatisticsOfAYear(benchmark::State& estado) {
    PreparaAtividades();
    TTcVelocidade janela;
    // Day, month, year and then the time, typed as bare digits: the period runs from the first to
    // the last second of 2022.
    Preenche(ControleDe(janela, "Data Hora Começo"), "01012022000000");
    Preenche(ControleDe(janela, "Data Hora Fim"), "31122022235959");
    for (auto _ : estado) {
        Clica(janela, "Siga");
        janela.repaint();
    }
    if (ControleDe<TGrade>(janela, "DbgAtendimento")->Dataset()->Vazio()) estado.SkipWithError("nothing was measured");
}

/// Everybody's week: 30 people and 1,000 visits, out of 200,000.
void WeekOfTheAgenda(benchmark::State& estado) {
    PreparaAtividades();
    Sql("insert into agenda (vendedor,fantasia,datainicio,observacao) select concat('PESSOA ',seq%30),"
        "concat('CLIENTE ',seq%9000),'2021-01-01'+interval seq*10 minute,repeat('x',300) from seq_1_to_200000");
    TAgendaVisita::AgendaExecutar({});
    const std::unique_ptr<TForm> janela(FormAberto<TAgendaVisita>());
    for (auto _ : estado) {
        Clica(*janela, "Montar");
        janela->repaint();
    }
    // One visit every ten minutes makes 144 a day and 1,008 in seven days.
    if (!janela->Status()->Texto().startsWith(" 1008 ")) estado.SkipWithError("the week is not full");
}

BENCHMARK_CAPTURE(OpenOrganizer, Active, false)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);
BENCHMARK_CAPTURE(OpenOrganizer, Concluded, true)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);
BENCHMARK(ChooseActivity)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(40);
BENCHMARK(StatisticsOfAYear)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(2);
// The count must stay fixed. Without it the library calls the function several times to find one,
// and each call would add another 200,000 visits, so the week would no longer hold 1,008.
BENCHMARK(WeekOfTheAgenda)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(10);

}  // namespace
}  // namespace torvic
