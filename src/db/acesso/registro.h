#pragma once

#include <vector>

#include "db/acesso/pesquisa.h"

/// Writing one row from named values. Columns that the table lacks, and `recno`, are skipped; secret columns are
/// sealed; an empty number is written as 0. For the row of a dataset see db/acesso/datasets.h.
namespace torvic {

using TValoresRegistro = std::vector<TCampoValor>;

/// Writes the values that differ from the stored row and logs each change. True when there was nothing to write, too;
/// false when the row is gone or the update failed, which is logged but not shown.
[[nodiscard]] bool AtualizaRegistro(const TValoresRegistro& valores, const QString& tabela, qint64 recno,
                                    TConexao& conexao = TcDb->Rede);

/// Returns the new row's `recno`; 0 when nothing was inserted, after a message if that was a failure.
qint64 InsereRegistro(const TValoresRegistro& valores, const QString& tabela, TConexao& conexao = TcDb->Rede);

}  // namespace torvic
