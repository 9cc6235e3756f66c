#pragma once

#include <QString>

#include <vector>

/// What a registry prints: always all that its search selects.
namespace torvic {

class TListaBusca;

struct TCampoImpresso {
    QString Rotulo;
    QString Campo;
    /// In quarters of the page's width.
    int Lugares = 1;
};

/// The lines of one row's card.
using TFichaImpressa = std::vector<std::vector<TCampoImpresso>>;

/// The card of a client or supplier, with one narrow and one wide field that only that registry has.
TFichaImpressa FichaDeFirma(const TCampoImpresso& estreito, const TCampoImpresso& largo);

void ImprimeFichas(const QString& titulo, const TListaBusca& lista, const TFichaImpressa& ficha);

/// The address labels of clients or suppliers, on this workstation's sheet.
void ImprimeMalaDireta(const TListaBusca& lista);

/// The heading's line about the search; empty when nothing is typed.
QString DescricaoDaBusca(const TListaBusca& lista);

}  // namespace torvic
