#pragma once

#include <QTreeWidget>

#include "config/global/catalogo/catalogo.h"

namespace torvic {

/// The switches of one area. A double click or the space bar flips one, and stores it at once.
class TArvoreChaves : public QTreeWidget {
public:
    explicit TArvoreChaves(TArvoreAjuste definicao);

    bool Montada() const { return montada_; }
    /// Reads the switches and marks those whose text holds `busca`. Returns how many it marked.
    int MontaTreeGlobal(const QString& busca);

    QSize sizeHint() const override { return {320, 150}; }
    QSize minimumSizeHint() const override { return {160, 110}; }

protected:
    void paintEvent(QPaintEvent* evento) override;

private:
    void Alterna(QTreeWidgetItem* item);
    void Acompanha(const QString& nome, bool ligada);

    const TArvoreAjuste definicao_;
    bool montada_ = false;
};

}  // namespace torvic
