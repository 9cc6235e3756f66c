#pragma once

#include "db/conexoes.h"

namespace torvic {

/// The beginning of a statement that reads `nomes`: the names (`novo`) that were given since `desde`, or ever, to what
/// titles called `antigo` in that column, and when (`momento`).
TSql ComNomesSeguintes(const QString& coluna, const QString& antigo, TDataHora desde = {});

/// Remembers in `renome` what titles called `antigo` in the column `campo`, and call `novo` since that moment, or since
/// now. Under further values of `campo` the table keeps what its users say.
void AnotaRenome(const QString& campo, const TValor& antigo, const TValor& novo, TDataHora momento = {},
                 TConexao& conexao = TcDb->Rede);

}  // namespace torvic
