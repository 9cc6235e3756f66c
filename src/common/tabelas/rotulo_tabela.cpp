#include "common/tabelas/rotulo_tabela.h"

#include "platform/widgets/eventos.h"
#include "platform/widgets/leiaute.h"

namespace torvic {

void LigaRotuloATabela(const QWidget* controle, const QString& nome, TAcao abre) {
    QLabel* rotulo = RotuloDe(controle);
    rotulo->setToolTip("Click aqui para Editar a Tabela de " + nome);
    rotulo->setCursor(Qt::PointingHandCursor);
    QFont fonte = rotulo->font();
    fonte.setUnderline(true);
    rotulo->setFont(fonte);
    AoClicar(rotulo, std::move(abre));
}

}  // namespace torvic
