#pragma once

#include "finance/titulos/tipo.h"
#include "platform/widgets/grade.h"

namespace torvic {

/// F3, F4 or F5 on the grid of parts: looks up a value for the selected column and goes on to the next.
/// `partes` tells whose names the party column holds.
void PesquisaNaParte(TGrade& grade, TFamiliaTitulo partes, Qt::Key tecla);

}  // namespace torvic
