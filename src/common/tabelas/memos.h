#pragma once

#include "platform/sql/sql.h"

/// Free texts kept in a column of any table. Each routine is false when no row was there to take the text.
namespace torvic {

/// Replaces the text in the rows that meet the condition.
bool GravaMemo(const QString& tabela, const QString& coluna, const TSql& condicao, const QString& texto);

/// Puts a note, dated and signed, before what the column holds. One made meanwhile at another workstation stays.
bool ComplementaMemo(const QString& tabela, const QString& coluna, qint64 recno, const QString& nota);

}  // namespace torvic
