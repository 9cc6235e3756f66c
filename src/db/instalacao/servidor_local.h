#pragma once

#include "db/instalacao/instalacao.h"
#include "platform/sql/servidor_privado.h"

/// The server that every computer runs in its program folder. All instances of the program in that folder share it.
namespace torvic {

TServidorPrivado ServidorLocal();

/// Makes the server what `instalacao` asks for: installed, running, with both databases and the account, and open to
/// the network or not, which may take a restart. From here on this process counts as one of its users. Throws `TErro`.
void PreparaServidorLocal(const TInstalacao& instalacao);

/// Starts the server again if this process uses it and it has died. Failures are silent.
void ReanimaServidorLocal();

/// Whether another process uses the server too, be it only at its login.
bool OutraCopiaAberta();

/// This process is done with the server. The last to leave stops it, unless it is the firm's server.
void SoltaServidorLocal() noexcept;

/// How the database `banco` is reached on this computer's server, and on the one that holds the firm's data.
TParametrosConexao ParametrosLocais(const TInstalacao& instalacao, const QString& banco);
TParametrosConexao ParametrosDaRede(const TInstalacao& instalacao, const QString& banco);

/// Sets this computer's server up for `nova`, proves that the firm's database opens with it, and only then writes the
/// location file and, if `contaNova`, the account file. After a failure, which throws, everything is as it was.
void MudaInstalacao(const TInstalacao& nova, bool contaNova);

}  // namespace torvic
