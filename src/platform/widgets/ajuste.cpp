/*
 * Fits windows to screens too small for them. TLeiauteFila breaks a row into lines, and takes both
 * its height and its placing from Quebra, so that the two agree. TRolagem puts a layout in a
 * scroll area and tells what size would need no scrolling; TamanhoQueCabe uses that to size the
 * whole window. RolaAte brings one control into view.
 */
#include "platform/widgets/ajuste.h"

#include <QKeyEvent>
#include <QScreen>
#include <QScrollBar>

namespace torvic {
namespace {

constexpr QSize BarraDeTitulo(0, 36);
/// What a body leaves of the screen for the bars around it.
constexpr QSize Barras(0, 240);

int AlturaMinima(const QLayout& leiaute, int largura) {
    return leiaute.hasHeightForWidth() ? leiaute.totalMinimumHeightForWidth(largura)
                                       : leiaute.totalMinimumSize().height();
}

/// A scroll area asks this of wrapped contents, and would scroll rather than go below what they prefer.
class TConteudo : public QWidget {
public:
    int heightForWidth(int largura) const override { return AlturaMinima(*layout(), largura); }
};

/// Controls that stretch give way before the line breaks.
int LarguraMinima(const QLayoutItem& item) {
    return item.minimumSize().width();
}

}  // namespace

QSize TamanhoMaximo(const QWidget* janela) {
    return janela->screen()->availableSize() - BarraDeTitulo;
}

// Only the widest item has to fit, as the others can go to further lines: items of 80, 120 and 60
// with side margins of 10 ask for 140.
QSize TLeiauteFila::minimumSize() const {
    int largura = 0;
    for (int i = 0; i < count(); ++i) largura = std::max(largura, LarguraMinima(*itemAt(i)));
    const QMargins margens = contentsMargins();
    return {largura + margens.left() + margens.right(), QHBoxLayout::minimumSize().height()};
}

std::vector<std::vector<int>> TLeiauteFila::Quebra(int largura) const {
    std::vector<std::vector<int>> linhas(1);
    const int util = largura - contentsMargins().left() - contentsMargins().right();
    // `usado` counts a spacing after each visible item. With 200 to use and a spacing of 6, three
    // items of 90 give 96, then 192, and 192 + 90 opens a new line. Hidden items and spacers add
    // no width but keep their place.
    for (int i = 0, usado = 0; i < count(); ++i) {
        if (!itemAt(i)->isEmpty()) {
            if (usado > 0 && usado + LarguraMinima(*itemAt(i)) > util) {
                linhas.emplace_back();
                usado = 0;
            }
            usado += LarguraMinima(*itemAt(i)) + spacing();
        }
        linhas.back().push_back(i);
    }
    return linhas;
}

int TLeiauteFila::Altura(const std::vector<int>& linha) const {
    int altura = 0;
    for (const int i : linha) altura = std::max(altura, itemAt(i)->sizeHint().height());
    return altura;
}

int TLeiauteFila::heightForWidth(int largura) const {
    // Each line adds a spacing, one too many: two lines of 30 spaced by 6 give -6 + 36 + 36 = 66,
    // plus margins.
    int altura = contentsMargins().top() + contentsMargins().bottom() - spacing();
    for (const auto& linha : Quebra(largura)) altura += Altura(linha) + spacing();
    return altura;
}

void TLeiauteFila::setGeometry(const QRect& area) {
    const auto linhas = Quebra(area.width());
    if (linhas.size() == 1) return QHBoxLayout::setGeometry(area);

    // Only stores the rectangle; the box layout's own version would place everything in one row
    // again.
    QLayout::setGeometry(area);
    const QRect util = area.marginsRemoved(contentsMargins());
    int y = util.top();
    bool aDireita = false;  // what follows the stretch keeps to the right end, in whatever line
    for (const auto& linha : linhas) {
        // The width left over, with the last spacing given back: 206 - 96 - 96 = 14 for two items
        // of 90 in 200. Items share it by weight; it is negative when an item is wider than the
        // line, and then nothing is shared.
        int sobra = util.width() + spacing(), pesos = 0;
        const auto peso = [this](int i) { return itemAt(i)->spacerItem() ? 1 : itemAt(i)->isEmpty() ? 0 : stretch(i); };
        for (const int i : linha) {
            if (!itemAt(i)->isEmpty()) sobra -= LarguraMinima(*itemAt(i)) + spacing();
            pesos += peso(i);
        }
        const int altura = Altura(linha);
        for (int x = util.left() + (aDireita && pesos == 0 ? std::max(sobra, 0) : 0); const int i : linha) {
            if (itemAt(i)->spacerItem()) aDireita = true;
            const int largura = LarguraMinima(*itemAt(i)) + (pesos > 0 ? std::max(sobra, 0) * peso(i) / pesos : 0);
            itemAt(i)->setGeometry({x, y, largura, altura});
            x += largura + (itemAt(i)->isEmpty() ? 0 : spacing());
        }
        y += altura + spacing();
    }
}

TRolagem::TRolagem(QLayout* conteudo) {
    auto* miolo = new TConteudo;
    miolo->setLayout(conteudo);
    setWidget(miolo);
    setWidgetResizable(true);
    setFrameShape(NoFrame);
    setFocusPolicy(Qt::NoFocus);
    // setWidget turns this filling on, so turning it off must come after.
    miolo->setAutoFillBackground(false);
    viewport()->setAutoFillBackground(false);
}

QSize TRolagem::SemRolar(int largura) const {
    largura = std::max(largura, widget()->minimumSizeHint().width());
    return {largura, AlturaMinima(*widget()->layout(), largura)};
}

QSize TRolagem::sizeHint() const {
    return widget()->sizeHint();
}

QSize TRolagem::minimumSizeHint() const {
    // Each dimension is capped by itself: a free screen of 1366 x 728 allows at most 1358 x 452.
    return widget()->minimumSizeHint().boundedTo(TamanhoMaximo(this) - Barras - QSize(8, 0));
}

bool TRolagem::event(QEvent* evento) {
    // The hints come from the contents, so the layout outside must ask again when these change.
    if (evento->type() == QEvent::LayoutRequest) updateGeometry();
    return QScrollArea::event(evento);
}

void TRolagem::keyPressEvent(QKeyEvent* evento) {
    evento->ignore();  // the arrows that a control had no use for are the form's
}

QSize TamanhoQueCabe(const QWidget& moldura, const TRolagem& rolagem, QSize desejado, QSize limite) {
    const QLayout& leiaute = *moldura.layout();
    const int bordas = leiaute.contentsMargins().left() + leiaute.contentsMargins().right();
    int largura = std::min(rolagem.SemRolar(desejado.width() - bordas).width() + bordas, limite.width());
    const QSize corpo = rolagem.SemRolar(largura - bordas);
    // Swaps the area's minimum for the full body: a frame of 300 that counts 200 for the area,
    // with a body of 500, needs 600.
    int altura = AlturaMinima(leiaute, largura) - rolagem.minimumSizeHint().height() + corpo.height();

    // One scroll bar must not call for the other.
    const int barra = rolagem.verticalScrollBar()->sizeHint().width();
    // The width is tested first, because the room for a horizontal bar may itself push the height
    // over the limit.
    if (corpo.width() + bordas > largura) altura += barra;
    if (altura > limite.height()) largura += barra;
    return QSize(largura, std::max(altura, desejado.height())).boundedTo(limite);
}

void RolaAte(QWidget* controle) {
    // Goes on past the first area found: the inner ones scroll first, and the outer ones then map
    // the control's new position.
    for (QWidget* pai = controle->parentWidget(); pai; pai = pai->parentWidget()) {
        auto* rolagem = qobject_cast<QScrollArea*>(pai);
        if (!rolagem) continue;
        // Its top left corner comes last, and so wins when the control is larger than the view.
        const QRect area(controle->mapTo(rolagem->widget(), QPoint()), controle->size());
        for (const QPoint canto : {area.bottomRight(), area.topLeft()})
            rolagem->ensureVisible(canto.x(), canto.y(), 8, 22);
    }
}

}  // namespace torvic
