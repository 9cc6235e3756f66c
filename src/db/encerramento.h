#pragma once

#include <atomic>

namespace torvic {

/// The system has asked the program to end: from here on nothing waits for the server or asks whether to go on trying.
/// A signal handler may set it.
inline std::atomic<bool> SaidaPedida = false;

/// Closes the connections and lets go of the private server, which stops when this was its last user and it is not
/// the firm's server. Every way out of the program passes here. Safe to repeat.
void LiberaBanco();

/// Ends the process now, without the normal shutdown: stops the timers, then `LiberaBanco`.
[[noreturn]] void EncerraPrograma(int codigo = 1);

/// `EncerraPrograma` for an end that the user has been told about. It also removes the marker of a running module, so
/// that the next start does not report an abnormal end.
[[noreturn]] void FecharModulo(int codigo = 1);

}  // namespace torvic
