/*
 * Builds the parts that message windows share and puts windows on the screen. The text view goes
 * into the panel as its content. The other functions work on a whole window, whose size must be
 * settled before it is centred or gets its thin line.
 */
#include "core/avisos/pecas.h"

#include <QBoxLayout>
#include <QDeadlineTimer>
#include <QScreen>
#include <QThread>
#include <QWindow>

#include "platform/widgets/aparencia/estilo.h"
#include "platform/widgets/guarda.h"

namespace torvic {

QTextEdit* TextoDeAviso(const QString& texto) {
    auto* memo = new QTextEdit;
    memo->setReadOnly(true);
    memo->setFrameShape(QFrame::NoFrame);
    memo->setFocusPolicy(Qt::NoFocus);
    DefineFonte(memo, false, 11);
    DefineCor(memo, Cores::Branco, Cores::Texto);
    memo->setPlainText(texto);
    return memo;
}

QWidget* PainelDeAviso(QLabel* figura, const QColor& cor, QWidget* conteudo) {
    auto* faixa = new QWidget;
    faixa->setFixedWidth(8);
    // A white stripe would not show on the white panel.
    DefineCor(faixa, cor == Cores::Branco ? Cores::Solida : cor);
    auto* miolo = new QHBoxLayout;
    // Stripe, margins, icon and spacing add up to 8 + 16 + 48 + 14 + 16 = 102, which
    // `BordasDoAviso` must match.
    miolo->setContentsMargins(16, 16, 16, 16);
    miolo->setSpacing(14);
    miolo->addWidget(figura);
    miolo->addWidget(conteudo, 1);

    auto* painel = new QWidget;
    DefineCor(painel, Cores::Branco, Cores::Texto);
    auto* linha = new QHBoxLayout(painel);
    linha->setContentsMargins({});
    linha->setSpacing(0);
    linha->addWidget(faixa);
    linha->addLayout(miolo, 1);
    return painel;
}

void SemMoldura(QWidget* janela) {
    janela->setWindowFlags(Qt::Dialog | Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint);
    auto* traco = new QFrame(janela);
    traco->setFrameShape(QFrame::Box);
    traco->setAttribute(Qt::WA_TransparentForMouseEvents);
    DefineCor(traco, {}, Cores::TextoSuave);
    // The line takes the window's present size and no layout stretches it, hence the fixed size
    // below.
    traco->setGeometry(janela->rect());
    janela->layout()->setContentsMargins(1, 1, 1, 1);
    janela->setFixedSize(janela->size());
}

void MostraJa(QWidget* janela) {
    // A window already visible gets one `AtualizaTela` and no wait; a new one is polled until it
    // is exposed, for about 250 ms at most.
    const QDeadlineTimer limite(janela->isVisible() ? 0 : 250);
    janela->show();
    for (AtualizaTela(); !janela->windowHandle()->isExposed() && !limite.hasExpired(); AtualizaTela()) {
        QThread::msleep(2);
    }
}

void Centraliza(QWidget* janela, int topo) {
    const QPoint canto = janela->screen()->availableGeometry().center() - janela->rect().center();
    janela->move(canto.x(), topo > 0 ? topo : canto.y());
}

}  // namespace torvic
