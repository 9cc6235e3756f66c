#pragma once

#include <QTreeWidget>

#include "activities/dados/filtro.h"
#include "platform/widgets/linhas_na_tela.h"

namespace torvic {

/// The listed activities by sector and responsible, with a branch of the overdue ones in each sector.
class TArvoreDeAtividades : public QTreeWidget {
public:
    TArvoreDeAtividades();

    /// Builds the tree anew, with nothing chosen and no signal, and returns how many activities it holds.
    int MontaTree(const TListaDeAtividades& lista, TDataHora agora);
    /// Moves to that activity's node, if there is one, without a signal.
    void Seleciona(const QString& numero);
    /// The number of the chosen node; empty for a node that is no activity.
    QString NumeroAtual() const;
    /// Those listed, newest first.
    const TResultado& Atividades() const { return atividades_; }

protected:
    void paintEvent(QPaintEvent* evento) override;
    void mousePressEvent(QMouseEvent* clique) override;
    /// Else the node under the pointer would be chosen after all, as the hand moves on.
    void mouseMoveEvent(QMouseEvent*) override {}

private:
    TResultado atividades_;
    TLinhasNaTela naTela_;
};

}  // namespace torvic
