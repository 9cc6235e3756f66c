#pragma once

#include "platform/dataset/dataset.h"

/// When a staff member works: the week's hours, and the periods of absence.
namespace torvic {

/// Refuses, with `TRecusa`, a changed shift or period that has a single end, and a period that runs backwards.
void ConfereJornada(const TDataset& ficha);

/// Whether this edit changed what the time clock expects of the member.
bool MudouHorario(const TDataset& ficha);

}  // namespace torvic
