#pragma once

#include "tables/dados/tabela.h"

class QWidget;

/// The editor's side pages that show pictures. Each change is saved at once; one that is refused or given up leaves
/// the row as it was.
namespace torvic {

/// The table's own picture, stored in its column or named there by its path.
QWidget* PaginaDeImagem(TTabela& tabela);

/// The choice of the row's fast-food picture, by number, in `imfast`. `objeto` is what a question calls the row.
QWidget* PaginaFastFood(TTabela& tabela, const QString& objeto, bool podeTrocar);

/// The picture `imgtablet` and its code.
QWidget* PaginaTablet(TTabela& tabela);

void LimpaImagem(TTabela& tabela, const QString& coluna);

}  // namespace torvic
