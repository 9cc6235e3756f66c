#pragma once

#include <QHash>

#include "platform/sql/sql.h"
#include "tables/catalogo/ficha.h"

namespace torvic {

/// The text of each filter field, by name: "S" for a ticked box or the chosen option, nothing for one left empty.
using TRespostasFiltro = QHash<QString, QString>;

struct TFiltroMontado {
    /// Empty when no field was filled in.
    TSql Condicao;
    /// Empty unless the filter has an order of its own.
    QString Ordem;
    /// For the subtitle of a listing.
    QString Descricao;
    /// For a listing's texts: "Filtro.Ativo", and after "Filtro." the name of each field and of what it keeps.
    QHash<QString, QString> Variaveis;
};

/// Typed text matches as it is: quotes and "%" stand for themselves. A date field that holds no date is left out.
TFiltroMontado MontaFiltro(const TFiltroFicha& filtro, const TRespostasFiltro& respostas);

}  // namespace torvic
