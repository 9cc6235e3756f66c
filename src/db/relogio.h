#pragma once

#include "base/evento.h"
#include "db/conexoes.h"

/// What the server says about itself. Its clock is the firm's, so that all workstations agree on the date.
namespace torvic {

/// The clock was read for the first time in another day. That may be amid any command, so handlers only take note.
inline TEvento<> MudouODia;

/// Reads the server's clock into `Variaveis.DataHoje` and `DataHoraHoje`. With no answer they keep their last values,
/// which are returned. Every connect of `Rede` and every log row does the same.
TData DataServidor(TConexao& conexao = TcDb->Rede);
TDataHora DataHoraServidor(TConexao& conexao = TcDb->Rede);

/// The same in one try, whose failure throws.
void LeRelogio(TConexao& conexao);

/// Empty when the server cannot be reached.
QString VersaoServidor(TConexao& conexao = TcDb->Rede);

}  // namespace torvic
