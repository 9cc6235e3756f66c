#pragma once

#include <vector>

#include "db/acesso/pesquisa.h"

/// Writing one row from named values. Columns that the table lacks, and `recno`, are skipped; secret columns are
/// sealed; an empty number is written as 0. For the row of a dataset see db/acesso/datasets.h.
namespace torvic {

using TValoresRegistro = std::vector<TCampoValor>;

/// Writes the values that differ from the stored row and logs each change. False when the row is gone.
[[nodiscard]] bool AtualizaRegistro(const TValoresRegistro& valores, const QString& tabela, qint64 recno,
                                    TConexao& conexao = TcDb->Rede);

/// Returns the new row's `recno`; 0 when the table has none of the columns.
qint64 InsereRegistro(const TValoresRegistro& valores, const QString& tabela, TConexao& conexao = TcDb->Rede);

}  // namespace torvic
