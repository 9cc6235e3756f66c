#pragma once

#include "activities/agenda/semana.h"
#include "activities/organizador/ficha.h"
#include "common/dialogs/calendario.h"

namespace torvic {

/// The two edits of a period of visits.
struct TEditsDePeriodo {
    explicit TEditsDePeriodo(TDias dias) { ContaDiasInteiros(Inicio, Fim, dias); }

    TEditData* const Inicio = new TEditData(TFormatoData::DataHora);
    TEditData* const Fim = new TEditData(TFormatoData::DataHora);

    QWidget* Monta() const { return Linha({{"Início", Inicio}, {"Fim", Fim}, Mola()}); }
    /// Refuses a mistyped end.
    TPeriodoDeVisitas Periodo() const { return {MomentoDigitado(Inicio), MomentoDigitado(Fim)}; }
};

}  // namespace torvic
