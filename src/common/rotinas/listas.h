#pragma once

#include "platform/sql/sql.h"

class QListWidget;

namespace torvic {

class TConexao;

/// The position of `texto` in any letter case; -1 when the list ends, or an empty entry comes, before it.
int IndiceTexto(const QString& texto, const QStringList& lista);

/// Adds the distinct values of a column that the list lacks, and ticks or unticks the item of each value. Other items
/// stay as they are.
void PreencheChecklist(QListWidget* lista, TConexao& conexao, const QString& tabela, const QString& campo,
                       const TSql& condicao = {}, bool marcado = false);

}  // namespace torvic
