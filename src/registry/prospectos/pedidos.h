#pragma once

#include <optional>

#include "registry/prospectos/regras_prospecto.h"

/// What the prospects' commands ask the user first. Giving up answers nothing.
namespace torvic {

std::optional<TProspeccao> PedeProspeccao(const QString& nome);
std::optional<QString> PedeMensagem(const QString& nome);

}  // namespace torvic
