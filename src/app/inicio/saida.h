#pragma once

namespace torvic {

enum class TSaida {
    PeloUsuario,
    /// The system is ending the program, and nobody may be there to answer; or whoever is there never logged in, and is
    /// not to be offered a copy of the data.
    SemPerguntas,
};

/// What must happen before the process ends: the backup at exit, the advice to take one, and the log-off.
void RotinaSaida(TSaida saida);

}  // namespace torvic
