#pragma once

#include <ostream>

#include "maintenance/myisam/banco_provisorio.h"

namespace torvic {

/// Lets GoogleTest name the tables that a backup or a restore refused, and why.
inline void PrintTo(const TFalhaDeTabela& falha, std::ostream* saida) {
    *saida << falha.Tabela.toStdString() << ": " << falha.Motivo.toStdString();
}

}  // namespace torvic
