#pragma once

#include <vector>

#include "db/acesso/temporaria.h"

namespace torvic {

/// Titles of some tables with their families: the rest of a split, and what was posted with a title. A package has all
/// of a family or nothing, whatever the dates of its rows. Use it inside a transaction.
class TFamilias {
public:
    struct TParte {
        /// "recpag", or a table with the same columns.
        QString Tabela;
        /// The titles that bring theirs along.
        TSql Condicao;
    };
    TFamilias(const std::vector<TParte>& partes, TConexao& conexao = TcDb->Rede);

    /// The condition of their rows, and of those of any table with the column `id_titulo`.
    static inline const TSql Tem = "id_titulo in (select id_titulo from familias)";

private:
    const TTabelaTemporaria familias_;
};

}  // namespace torvic
