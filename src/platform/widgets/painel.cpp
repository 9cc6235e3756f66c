/*
 * A panel that floats over its form, with a title bar to drag it by, a scrolling body and a footer
 * made on demand. `Monta` fills the body; `Mostra` remembers the focus, settles the layout,
 * centres the panel and moves the focus into it; `Esconde` gives the focus back. While it is open,
 * changes of its contents or of the form's size lead to a new size, and `Posiciona` keeps it
 * within the form.
 */
#include "platform/widgets/painel.h"

#include <QBoxLayout>
#include <QMouseEvent>

#include "platform/widgets/ajuste.h"
#include "platform/widgets/form.h"

namespace torvic {

TPainelFlutuante::TPainelFlutuante(TForm* form, const QString& titulo)
    : QFrame(form), titulo_(Faixa(titulo)), corpo_(new QVBoxLayout), rolagem_(new TRolagem(corpo_)) {
    // Hidden explicitly, or Qt would show it together with the form.
    hide();
    setAttribute(Qt::WA_NoMousePropagation);
    setBackgroundRole(QPalette::Highlight);  // shows as the border
    setAutoFillBackground(true);

    auto* fechar = new QToolButton;
    fechar->setIcon(Tingido(Icone("fechar"), Cores::Branco));
    fechar->setToolTip("Fechar ( Esc )");
    fechar->setAutoRaise(true);
    fechar->setFocusPolicy(Qt::NoFocus);
    DefineCor(fechar, Cores::Solida);
    AoClicar(fechar, [this] { Fecha(); });
    auto* cabecalho = new QHBoxLayout(titulo_);
    cabecalho->setContentsMargins({});
    cabecalho->addWidget(fechar, 0, Qt::AlignRight);
    titulo_->setContentsMargins(Margem, 3, 3, 3);
    titulo_->setCursor(Qt::SizeAllCursor);
    titulo_->installEventFilter(this);
    // Otherwise the button would inherit the title's move cursor.
    fechar->setCursor(Qt::ArrowCursor);

    rolagem_->setBackgroundRole(QPalette::Window);
    rolagem_->setAutoFillBackground(true);
    corpo_->setContentsMargins(Margem, Margem, Margem, Margem);
    corpo_->setSpacing(Espaco);

    auto* coluna = new QVBoxLayout(this);
    coluna->setContentsMargins(2, 0, 2, 2);
    coluna->setSpacing(0);
    coluna->addWidget(titulo_);
    coluna->addWidget(rolagem_, 1);
    form->installEventFilter(this);
}

void TPainelFlutuante::Monta(const TItens& itens) {
    corpo_->addWidget(Coluna(itens));
}

TRodape* TPainelFlutuante::Rodape() {
    if (!rodape_) {
        rodape_ = new TRodape;
        rodape_->setBackgroundRole(QPalette::Window);
        // Added below the scrolling body, so it stays in view while that scrolls.
        layout()->addWidget(rodape_);
    }
    return rodape_;
}

void TPainelFlutuante::Mostra(QWidget* foco) {
    // Calling this on an open panel must not replace the remembered field by one of the panel's
    // own.
    if (!Aberto()) focoAnterior_ = window()->focusWidget();
    setEnabled(true);
    show();
    raise();
    // Controls that were never shown settle their sizes in turns, which would make the panel jump once it is seen.
    for (int i = 0; i < 3; ++i) QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
    Centraliza();
    Foco(foco ? foco : VizinhoNoFoco(this, nullptr, true));
}

void TPainelFlutuante::Esconde() {
    if (!Aberto()) return;
    // What was left half typed in a panel that is going away is not checked.
    FormDe(this)->SemEventosDeFoco([this] {
        // The focus moves before the panel is hidden, or Qt would choose the next field itself. If
        // it is already outside the panel, it stays there.
        if (isAncestorOf(window()->focusWidget())) Foco(focoAnterior_);
        hide();
    });
}

void TPainelFlutuante::Fecha() {
    // `AoFechar` runs instead of `Esconde`, so the panel stays open unless that handler hides it.
    AoFechar ? AoFechar() : Esconde();
}

bool TPainelFlutuante::focusNextPrevChild(bool proximo) {
    if (!Aberto()) return QFrame::focusNextPrevChild(proximo);
    // Keeps Tab going round within the open panel instead of reaching the form's fields behind it.
    Foco(VizinhoNoFoco(this, window()->focusWidget(), proximo));
    return true;
}

bool TPainelFlutuante::event(QEvent* evento) {
    if (evento->type() == QEvent::LayoutRequest && Aberto()) {
        // The contents have changed their size: the panel follows, but keeps its corner where that
        // still fits.
        Dimensiona();
        Posiciona(pos());
    }
    return QFrame::event(evento);
}

bool TPainelFlutuante::eventFilter(QObject* alvo, QEvent* evento) {
    if (alvo != titulo_) {
        // The other object watched is the form. Its resizing centres the panel again, even if it
        // had been dragged.
        if (evento->type() == QEvent::Resize && Aberto()) Centraliza();
    } else if (evento->type() == QEvent::MouseButtonPress) {
        // The distance from the panel's corner to the pointer, kept for the whole drag. With the
        // corner at 100 and the press at 500 it is 400; a move to 520 puts the corner at 120.
        pega_ = static_cast<QMouseEvent*>(evento)->globalPosition().toPoint() - pos();
        raise();
        return true;
    } else if (evento->type() == QEvent::MouseMove && static_cast<QMouseEvent*>(evento)->buttons() & Qt::LeftButton) {
        Posiciona(static_cast<QMouseEvent*>(evento)->globalPosition().toPoint() - pega_);
    }
    return false;
}

void TPainelFlutuante::Posiciona(QPoint canto) {
    // Never below zero, as `std::clamp` needs ordered bounds. A panel larger than the form goes to
    // the top left corner.
    const QSize folga = (parentWidget()->size() - size()).expandedTo({0, 0});
    move(std::clamp(canto.x(), 0, folga.width()), std::clamp(canto.y(), 0, folga.height()));
}

/// A minimum size is only a wish: the form may be smaller.
void TPainelFlutuante::Dimensiona() {
    // The minimum is cleared next so that the panel can shrink below it. Later calls would then
    // read 0, hence the largest one asked for so far is kept here.
    minimoPedido_ = minimoPedido_.expandedTo(minimumSize());
    setMinimumSize(0, 0);
    resize(TamanhoQueCabe(*this, *rolagem_, sizeHint().expandedTo(minimoPedido_), parentWidget()->size()));
}

void TPainelFlutuante::Centraliza() {
    // The size comes first, since the centre is worked out from it.
    Dimensiona();
    Posiciona(parentWidget()->rect().center() - rect().center());
}

}  // namespace torvic
