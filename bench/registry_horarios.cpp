// A year of the time sheet, up to the repainted window, and a year of appointment slots.

#include <benchmark/benchmark.h>

#include "platform/widgets/grade.h"
#include "registry/base/semana.h"
#include "registry/ponto/batida.h"
#include "registry/ponto/folha_ponto.h"
#include "registry/profissionais/horarios.h"
#include "support/consultas.h"
#include "support/gestos.h"
#include "support/usuario.h"

namespace torvic {
namespace {

void Prepara() {
    PreparaBancoEstruturado();
    EntraComoAna();
    for (const TDiaDaSemana& dia : Semana) {
        const auto coluna = [&](const QString& nome) { return Identificador(dia.Prefixo + nome); };
        Sql({"update vendedor set registrapontoeletronico='S',?='08:00',?='12:00'", coluna(Batidas[0]),
             coluna(Batidas[1])});
        Sql({"update dentista set ?='08:00',?='13:00',?=15,?=5", coluna("manini"), coluna("manfim"), coluna("manint"),
             coluna("mancad")});
    }
}

/// None of the days exists yet, beside a year of fifty colleagues.
void YearSheet(benchmark::State& estado) {
    Prepara();
    Sql("insert into ponto (usuario,data) select seq%50,'2023-01-01'+interval seq div 50 day from seq_0_to_18249");
    TFolhaPonto form("ANA");
    Preenche(ControleDe(form, "inicio"), "01012023");
    Preenche(ControleDe(form, "fim"), "31122023");
    for (auto _ : estado) {
        Sql("delete from ponto where usuario='ANA'");
        Tecla(form, Qt::ALT | Qt::Key_M);
        form.repaint();
    }
    if (ControleDe<TGrade>(form)->Dataset()->Total() != 365) estado.SkipWithError("the sheet is not a year long");
}

/// From the second turn on, it also deletes the year before.
void YearOfSlots(benchmark::State& estado) {
    Prepara();
    for (auto _ : estado) {
        if (GeraHorarios(1, {2025, 1, 1}, {2025, 12, 31}) != 36500) estado.SkipWithError("not 100 slots a day");
    }
}

BENCHMARK(YearSheet)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);
BENCHMARK(YearOfSlots)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);

}  // namespace
}  // namespace torvic
