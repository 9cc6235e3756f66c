/*
 * Shows a tree of on and off switches, taken from the local or the network database as its
 * definition says, and stores a flip the moment it is made. `MontaTreeGlobal` fills the tree,
 * again for each search. A double click and the space bar both end in `Alterna`, which stores the
 * new state and then has the trees of the same scope in the window follow it through `Acompanha`.
 */
#include "config/global/paginas/arvore_chaves.h"

#include <QPainter>

#include "common/chaves/arvore.h"
#include "common/chaves/interruptores.h"
#include "config/global/dados/ajustes.h"
#include "core/estado/variaveis.h"
#include "db/conexoes.h"
#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/eventos.h"

namespace torvic {

TArvoreChaves::TArvoreChaves(TArvoreAjuste definicao) : definicao_(std::move(definicao)) {
    setHeaderHidden(true);
    setUniformRowHeights(true);
    Conecta(this, &QTreeWidget::itemDoubleClicked, [this](QTreeWidgetItem* item, int) { Alterna(item); });
    AoTeclarEspaco(this, [this](QTreeWidgetItem* item) { Alterna(item); });
}

int TArvoreChaves::MontaTreeGlobal(const QString& busca) {
    const TCursorEspera espera;
    const int marcadas = MontaArvoreConfig(this, definicao_.Local ? TcDb->Local : TcDb->Rede,
                                           definicao_.Local ? Variaveis.NomeCfGrlBlob() : "cfblob", definicao_.Condicao,
                                           {.Filtro = busca, .Expandir = !definicao_.Recolhida || !busca.isEmpty()});
    montada_ = true;
    // Only the first switch found is scrolled to; the others stay marked wherever they are.
    for (QTreeWidgetItemIterator item(this); *item; ++item) {
        if (const auto* folha = dynamic_cast<TFolhaConfig*>(*item); folha && folha->Encontrada()) {
            scrollToItem(folha);
            break;
        }
    }
    return marcadas;
}

void TArvoreChaves::Alterna(QTreeWidgetItem* item) {
    const auto* folha = dynamic_cast<TFolhaConfig*>(item);
    // Anything that is not a switch, such as a group heading, is not flipped.
    if (!folha) return;
    const bool ligada = !folha->Ligada();
    (definicao_.Local ? GravaConfigLocal : GravaConfigAtiva)(folha->Nome(), ligada);
    ConfiguracaoAlterada = true;
    // A switch of the mobile editions stands in two trees.
    for (QTreeWidget* outra : window()->findChildren<QTreeWidget*>()) {
        auto* arvore = dynamic_cast<TArvoreChaves*>(outra);
        // This tree is also among the children of the window, so its own mark is changed here.
        // Local and network switches are kept apart, even under equal names.
        if (arvore && arvore->definicao_.Local == definicao_.Local) arvore->Acompanha(folha->Nome(), ligada);
    }
}

void TArvoreChaves::Acompanha(const QString& nome, bool ligada) {
    for (QTreeWidgetItemIterator item(this); *item; ++item) {
        if (auto* folha = dynamic_cast<TFolhaConfig*>(*item); folha && folha->Nome() == nome) folha->Liga(ligada);
    }
}

void TArvoreChaves::paintEvent(QPaintEvent* evento) {
    QTreeWidget::paintEvent(evento);
    if (topLevelItemCount() > 0) return;
    QPainter pintor(viewport());
    pintor.setPen(Cores::TextoSuave);
    pintor.drawText(viewport()->rect(), Qt::AlignCenter, "Esta área não tem opções de ligar e desligar.");
}

}  // namespace torvic
