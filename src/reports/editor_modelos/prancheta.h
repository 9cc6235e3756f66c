#pragma once

#include <QGraphicsView>

#include "base/evento.h"
#include "reports/editor_modelos/rascunho.h"

namespace torvic {

/// The page to scale, with its bands one under the other. It changes nothing: it tells what the user did.
class TPrancheta : public QGraphicsView {
public:
    TPrancheta();

    void Mostra(const TNoModelo& raiz, const TCaminhoNo& selecao);
    void Amplia(double fator);
    /// Makes the page as wide as the view.
    void Enquadra();
    /// Where a band or an element is drawn, in the viewport.
    QRect LugarDe(const TCaminhoNo& caminho) const;

    TEvento<const TCaminhoNo&> AoEscolher;
    /// The selected element was moved or sized: its band, and its box there.
    TEvento<const TCaminhoNo&, const QRectF&> AoColocar;
    /// The selected band was given another height.
    TEvento<double> AoEsticar;

protected:
    void mousePressEvent(QMouseEvent* evento) override;
    void mouseDoubleClickEvent(QMouseEvent*) override {}
    void mouseMoveEvent(QMouseEvent* evento) override;
    void mouseReleaseEvent(QMouseEvent* evento) override;
    void drawForeground(QPainter* pintor, const QRectF& area) override;

private:
    class TPeca;
    enum class TGesto { Nenhum, Mover, Dimensionar };

    TPeca* Peca(const TCaminhoNo& caminho) const;
    TPeca* PecaEm(QPoint ponto) const;
    /// What is dragged to size the selection, in the scene.
    QRectF Alca() const;
    void Solta();

    QGraphicsScene* cena_;
    std::vector<TPeca*> pecas_;
    TPeca* escolhida_ = nullptr;
    TGesto gesto_ = TGesto::Nenhum;
    QPoint inicio_;
    /// The selection's box, in millimetres of the page, as the drag has it.
    std::optional<QRectF> arrastada_;
};

}  // namespace torvic
