#pragma once

#include <QHash>
#include <QSet>

#include "platform/sql/resultado.h"
#include "platform/sql/sql.h"

namespace torvic {

/// What a registry says of the parties of a printout, of those that the user may see, read in one query.
class TFichasDasPartes {
public:
    TFichasDasPartes() = default;
    /// `chave` is the column that holds the name. Of rows with the same name, the oldest counts.
    TFichasDasPartes(const QString& tabela, const QString& chave, const TSql& colunas, const QSet<QString>& nomes);

    bool Tem(const QString& nome) const;
    /// All null for a name that the registry lacks. Branches may each have somebody of that name.
    TLinha De(const QString& nome, const QString& empresa = {}) const;

private:
    TResultado fichas_;
    QHash<QString, int> porNome_;
    /// By company and name.
    QHash<std::pair<QString, QString>, int> daEmpresa_;
};

}  // namespace torvic
