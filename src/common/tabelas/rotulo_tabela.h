#pragma once

#include "platform/widgets/guarda.h"

class QString;
class QWidget;

namespace torvic {

/// Makes the caption above a lookup control a link to the editor of the table `nome`, which `abre` opens.
void LigaRotuloATabela(const QWidget* controle, const QString& nome, TAcao abre);

}  // namespace torvic
