#pragma once

#include "common/titulos/tipo.h"
#include "platform/widgets/grade.h"

/// How the accounts form tells the state of a title at a glance, in the view of type `atual`.
namespace torvic {

/// The notice of the status bar; empty when there is nothing to say.
QString AvisoDoTitulo(const TRegistro& titulo, TTipoTitulo atual, TData hoje);

/// Colours one cell of the title's row.
void PintaTitulo(const TRegistro& titulo, TTipoTitulo atual, TData hoje, bool marcado, TCelula& celula);

}  // namespace torvic
