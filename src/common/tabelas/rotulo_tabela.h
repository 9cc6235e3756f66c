#pragma once

#include "platform/widgets/guarda.h"

class QLabel;
class QString;
class QWidget;

namespace torvic {

/// Makes the caption above a control a link, and returns it.
QLabel* LigaRotulo(const QWidget* controle, TAcao acao);

/// Makes the caption above a lookup control a link to the editor of the table `nome`, which `abre` opens.
void LigaRotuloATabela(const QWidget* controle, const QString& nome, TAcao abre);

}  // namespace torvic
