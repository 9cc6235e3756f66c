#pragma once

#include "core/estado/variaveis.h"
#include "platform/texto.h"

namespace torvic {

/// Whether the logged-in user is a supervisor.
inline bool UsuarioSupervisor() {
    return Iguais(Variaveis.TipoUsuarioAtivo, "SUPERVISOR");
}

}  // namespace torvic
