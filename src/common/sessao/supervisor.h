#pragma once

#include "core/conversao/textos.h"
#include "core/estado/variaveis.h"
#include "platform/texto.h"

namespace torvic {

/// Whether a stored nickname is that of the logged-in user.
inline bool EhOUsuario(const QString& apelido) {
    return MaiusculaSemAspas(apelido) == MaiusculaSemAspas(Variaveis.UsuarioAtivo);
}

/// Whether the logged-in user is a supervisor.
inline bool UsuarioSupervisor() {
    return Iguais(Variaveis.TipoUsuarioAtivo, "SUPERVISOR");
}

}  // namespace torvic
