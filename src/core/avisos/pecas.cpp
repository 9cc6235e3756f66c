#include "core/avisos/pecas.h"

#include <QDeadlineTimer>
#include <QLayout>
#include <QScreen>
#include <QThread>
#include <QWindow>

#include "platform/widgets/estilo.h"
#include "platform/widgets/guarda.h"

namespace torvic {

QTextEdit* TextoDeAviso(const QString& texto, const QColor& fundo, const QColor& cor, int pontos) {
    auto* memo = new QTextEdit;
    memo->setReadOnly(true);
    memo->setFrameShape(QFrame::NoFrame);
    memo->setFocusPolicy(Qt::NoFocus);
    DefineFonte(memo, false, pontos);
    DefineCor(memo, fundo, cor);
    memo->setPlainText(texto);
    return memo;
}

void SemMoldura(QWidget* janela) {
    janela->setWindowFlags(Qt::Dialog | Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint);
    auto* traco = new QFrame(janela);
    traco->setFrameShape(QFrame::Box);
    traco->setAttribute(Qt::WA_TransparentForMouseEvents);
    DefineCor(traco, {}, Cores::TextoSuave);
    traco->setGeometry(janela->rect());
    janela->layout()->setContentsMargins(1, 1, 1, 1);
    janela->setFixedSize(janela->size());
}

void MostraJa(QWidget* janela) {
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
