#pragma once

#include "tables/catalogo/ficha.h"
#include "tables/dados/contexto.h"

namespace torvic {

/// Writes the context's row, which is in an insert or an edit. An edit writes only the columns that it changed, and
/// carries a new name to the tables that hold the old one. Throws on any failure; the caller holds the transaction.
void EscreveLinha(const TFichaTabela& ficha, const TContextoTabela& contexto);

/// Refuses, with `TErro`, to delete or to deactivate ("excluir", "desativar") the only open row of a name that the
/// settings propose: what is posted by them would go on naming it.
void ExigeForaDasConfiguracoes(const TFichaTabela& ficha, const TDataset& dados, const QString& acao);

/// Deletes the current row or, for a table whose rows stand for groups that go as a whole, its group.
void ApagaLinha(const TFichaTabela& ficha, TDataset& dados);

}  // namespace torvic
