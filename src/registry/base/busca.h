#pragma once

#include <QStringList>

#include "platform/sql/sql.h"

namespace torvic {

/// How a registry is searched. A large table needs an index that begins with `Chave` and holds every column named here.
/// Rows that the user may not see are not found.
struct TBusca {
    QString Tabela;
    QString Chave;
    /// What the list shows besides `recno` and the key. A true column `inativo` greys the row.
    TSql Colunas;
    /// Searched, like the key, for each word typed.
    QStringList Nomes;
    /// Documents and phones, searched whatever their punctuation.
    QStringList Numeros;
    /// Of several who bear one name, the one whom a row of this company names comes first.
    QString Empresa{};

    /// The keys that begin with `texto`, then the other matches, each in order; at most `limite` rows.
    TSql Sql(const QString& texto, int limite) const;
    /// Those columns of all the rows that match, in the order of the key.
    TSql Todos(const QString& texto, const TSql& colunas) const;
};

}  // namespace torvic
