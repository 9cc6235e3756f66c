/*
 * Makes a control's caption look and act like a link; the variant for tables only adds a tooltip
 * to it.
 */
#include "common/tabelas/rotulo_tabela.h"

#include "platform/widgets/eventos.h"
#include "platform/widgets/leiaute.h"

namespace torvic {

QLabel* LigaRotulo(const QWidget* controle, TAcao acao) {
    QLabel* rotulo = RotuloDe(controle);
    // A copy: the underline shows only once the font is set back.
    QFont fonte = rotulo->font();
    fonte.setUnderline(true);
    rotulo->setFont(fonte);
    rotulo->setCursor(Qt::PointingHandCursor);
    AoClicar(rotulo, std::move(acao));
    return rotulo;
}

void LigaRotuloATabela(const QWidget* controle, const QString& nome, TAcao abre) {
    LigaRotulo(controle, std::move(abre))->setToolTip("Click aqui para Editar a Tabela de " + nome);
}

}  // namespace torvic
