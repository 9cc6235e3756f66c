// The organizer over 5,000 active and 200,000 concluded activities, up to the repainted window.

#include <benchmark/benchmark.h>

#include <QTreeWidget>

#include "activities/organizador/organizador.h"
#include "support/consultas.h"
#include "support/gestos.h"
#include "support/usuario.h"

namespace torvic {
namespace {

using TOrganizador = TOstrelaOrganizerGestaoAtividade;

void PreparaAtividades() {
    static bool prontas = false;
    if (std::exchange(prontas, true)) return;
    PreparaBancoEstruturado();
    EntraComoAna();
    for (const auto& [visao, serie] :
         {std::pair{AtividadesConcluidas, "seq_1_to_200000"}, std::pair{AtividadesAtivas, "seq_200001_to_205000"}}) {
        Sql(
            {"insert into ? (numero,cliente,setor,atendente,responsavel,inicio,prazoconclusao,problema) "
             "select concat('AT-',lpad(seq,8,'0'),'/a0'),concat('CLIENTE ',seq%9000),concat('SETOR ',seq%5),'ANA',"
             "concat('PESSOA ',seq%30),'2020-01-01'+interval seq*10 minute,'2020-01-09'+interval seq*10 minute,"
             "repeat('x',300) from ?",
             visao.Atividades(), Identificador(serie)});
        Sql(
            {"insert into ? (numero,atendente,inicio,andamento) select numero,if(seq=1,'ANA',responsavel),inicio,"
             "repeat('x',100) from ?,seq_1_to_2",
             visao.Andamentos(), visao.Atividades()});
        TcDb->Rede.Consulta({"analyze table ?,?", visao.Atividades(), visao.Andamentos()});
    }
}

void OpenOrganizer(benchmark::State& estado, bool concluidas) {
    PreparaAtividades();
    for (auto _ : estado) {
        TOrganizador::MostraTela({.Acompanhamento = "ANA", .Concluidas = concluidas});
        const std::unique_ptr<TForm> janela(FormAberto<TOrganizador>());
        janela->repaint();
        if (!janela->windowTitle().startsWith(" 50 ")) estado.SkipWithError("the list is not full");
    }
}

/// Each choice also stamps the user's follow-up as seen.
void ChooseActivity(benchmark::State& estado) {
    PreparaAtividades();
    TOrganizador::MostraTela({});
    const std::unique_ptr<TForm> janela(FormAberto<TOrganizador>());
    auto* arvore = ControleDe<QTreeWidget>(*janela);
    const QList<QTreeWidgetItem*> nos = arvore->findItems("AT-", Qt::MatchStartsWith | Qt::MatchRecursive);
    qsizetype vez = 0;
    for (auto _ : estado) {
        arvore->setCurrentItem(nos[vez++ % nos.size()]);
        janela->repaint();
    }
}

BENCHMARK_CAPTURE(OpenOrganizer, Active, false)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);
BENCHMARK_CAPTURE(OpenOrganizer, Concluded, true)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);
BENCHMARK(ChooseActivity)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(40);

}  // namespace
}  // namespace torvic
