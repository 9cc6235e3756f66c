#pragma once

#include <vector>

#include "maintenance/myisam/banco_provisorio.h"

namespace torvic {

struct TTabelaARestaurar {
    QString Tabela;
    /// The archive of the table and, rarely, a second one whose files replace the first's.
    QStringList Zips;
};

/// Throws when the program is open at another window of this computer. After a restore it would go on writing to the
/// records that had its numbers or, from its login, work with tables that no start has brought up to date.
void ExigeUmaSoCopia();

/// Replaces tables of this computer's database with those of the archives: all of them at once, or none. Afterwards
/// the next start brings them to this version's structure.
/// Returns the tables whose archives were refused; when there is one, nothing has changed. Other failures throw.
std::vector<TFalhaDeTabela> RestauraTabelas(const std::vector<TTabelaARestaurar>& tabelas,
                                            const TAndamentoTabela& andamento);

}  // namespace torvic
