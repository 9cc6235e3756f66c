#pragma once

#include <QStringList>

#include "common/estoque/saldos.h"
#include "platform/sql/sql.h"

/// What the full recount repairs before it sums. All of it is safe to repeat, and skips the tables that are missing.
namespace torvic {

/// Brings documents, reference lists, counters and activities into the shape that the balances and the numbering rely
/// on. Each step is a transaction; one that fails is logged and the next runs. Returns the names of those that failed.
[[nodiscard]] QStringList AjustarDados(const TEtapaDaContagem& etapa);

/// Deletes the heads that have no number and the item lines that have no head, and rebuilds the serial numbers in
/// stock. Each deleted line is logged. Returns how many there were.
qint64 ContagemEstoqueAntiga();

/// Recounts the fuel tanks, when there are fuel sales, and adds their contents to the balances just computed.
void ContagemSandomira(const TEtapaDaContagem& etapa);

/// Runs a statement that has nothing to do unless all those tables have rows.
void SeTiverLinhas(const QStringList& tabelas, const TSql& comando);

}  // namespace torvic
