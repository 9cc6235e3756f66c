#pragma once

#include <QString>
#include <vector>

#include "platform/sql/sql.h"

namespace torvic {

class TConexao;
class TGauge;

/// Runs the statements in order, each of them once. One that creates what exists already is skipped. After any other
/// failure the user may try again from there; false when they give up. `tabela` names it in messages. For the other
/// editions.
bool ExecutarScript(TConexao& conexao, const std::vector<TSql>& comandos, const QString& tabela,
                    TGauge* grafico = nullptr);

}  // namespace torvic
