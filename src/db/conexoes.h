#pragma once

#include <QString>
#include <chrono>
#include <functional>

#include "db/local_tabela.h"
#include "platform/sql/conexao.h"

namespace torvic {

/// The program's connections, one per role. Each opens at its first use.
/// On the computer that holds the data, `Local` and `Rede` are two sessions on one database, as are `Tmp` and
/// `RedeTmp`. A transaction covers only the connection that it was opened on.
class TTcDb {
public:
    TTcDb();

    /// The firm's data.
    TConexao Rede;
    /// Work tables on the firm's server.
    TConexao RedeTmp;
    /// This workstation's settings.
    TConexao Local;
    /// This workstation's work tables.
    TConexao Tmp;
    /// The database "captura" of this computer's server, from which data is imported.
    TConexao ArqCaptura;

    TConexao& Conexao(TLocalTabela local);
    void Desconecta();

    /// How long `Conecta` waits for a server that does not answer.
    std::chrono::milliseconds EsperaPeloServidor = std::chrono::seconds(9);
};

extern TTcDb* const TcDb;

/// Gives a connection of the caller's own the settings of `Rede`.
void CopiaConexaoRede(TConexao& conexao);

/// Opens the connection, trying again for some seconds while the server does not answer. Shows nothing.
/// Returns the last error; empty when the connection is open.
QString Conecta(TConexao& conexao);

/// Makes sure that the connection is open, asking the user whether to keep trying while it is not. False when they gave
/// up. `marca` goes into the question's title and `sintaxe` into its text. Inside a transaction or a turn of a
/// periodic task it throws instead. A request to quit counts as giving up.
bool RetomaConexao(TConexao& conexao, const char* marca, const TSql& sintaxe = {});

/// `RetomaConexao`, with one more chance after the user gave up.
bool GaranteConexao(TConexao& conexao, const char* marca, const TSql& sintaxe = {});

/// As `RetomaConexao`, but giving up ends the program.
void Reconecta(TConexao& conexao);

}  // namespace torvic
