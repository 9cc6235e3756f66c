/*
 * Lets the rows of a grid be marked by key and mouse, and draws the box that shows the mark. A
 * filter on the viewport sees a press before the grid does and notes whether it fell in the box.
 * The grid then goes to the pressed row and calls `AoClicarCelula`, which acts on that note, so
 * that the action finds the clicked row current.
 */
#include "platform/widgets/grade/marca.h"

#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/eventos.h"
#include "platform/widgets/grade.h"

namespace torvic {
namespace {

class TCliqueDeMarca : public QObject {
public:
    TCliqueDeMarca(TGrade* grade, TAcao alterna) : QObject(grade), grade_(grade), alterna_(std::move(alterna)) {
        grade->viewport()->installEventFilter(this);
        grade->AoClicarCelula = [this](TCampo&) {
            if (naCaixa_) alterna_();
        };
    }

    bool eventFilter(QObject*, QEvent* evento) override {
        const bool duplo = evento->type() == QEvent::MouseButtonDblClick;
        if (!duplo && evento->type() != QEvent::MouseButtonPress) return false;
        const auto* clique = static_cast<QMouseEvent*>(evento);
        const QModelIndex celula = grade_->indexAt(clique->pos());
        if (clique->button() != Qt::LeftButton || !celula.isValid()) return false;
        const QRect area = grade_->visualRect(celula);
        // The box counts as a square at the left of the cell: with a row 24 high that starts at 0,
        // an x from 0 to 24 is in it.
        naCaixa_ = celula.column() == 0 && clique->pos().x() <= area.left() + area.height();
        if (duplo && !naCaixa_) Protege(alterna_);
        // A press goes on to the grid, while a double click ends here and opens no cell.
        return duplo;
    }

private:
    TGrade* const grade_;
    const TAcao alterna_;
    bool naCaixa_ = false;
};

}  // namespace

void AoMarcar(TGrade* grade, TAcao alterna) {
    AoTeclar(grade, Qt::Key_Space, alterna);
    new TCliqueDeMarca(grade, std::move(alterna));
}

QIcon CaixaDeMarca(bool marcada) {
    const QString chave = marcada ? "caixa-marcada" : "caixa-vazia";
    QPixmap figura;
    if (!QPixmapCache::find(chave, &figura)) {
        figura = QPixmap(48, 48);
        figura.fill(Qt::transparent);
        QPainter pintor(&figura);
        pintor.setRenderHint(QPainter::Antialiasing);
        pintor.setPen(QPen(Cores::TextoSuave, 3));
        pintor.setBrush(Cores::Branco);
        pintor.drawRoundedRect(QRectF(4.5, 4.5, 39, 39), 5, 5);
        pintor.setPen(QPen(Cores::Verde, 7, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        if (marcada) pintor.drawPolyline(QPolygon({{13, 25}, {21, 34}, {36, 14}}));
        pintor.end();
        QPixmapCache::insert(chave, figura);
    }
    QIcon caixa(figura);
    // Without a picture for this mode, Qt would derive a tinted one for cells painted as selected.
    caixa.addPixmap(figura, QIcon::Selected);
    return caixa;
}

}  // namespace torvic
