#include "platform/widgets/dependencia.h"

#include <QApplication>

#include "platform/widgets/form.h"

namespace torvic {

void Subordina(QWindow& janela, QWindow& dona) {
    for (QWindow* elo = &dona; elo; elo = elo->transientParent()) {
        if (elo->transientParent() == &janela) elo->setTransientParent(janela.transientParent());
    }
    janela.setTransientParent(&dona);
}

void SubordinaOsDeCima(const QWidget& modal) {
    for (const TForm* form : FormsAbertos()) {
        QWindow& janela = *form->windowHandle();
        const QWindow* dona = janela.transientParent();
        const bool donaFechou = dona && !dona->isVisible();
        const bool bloqueada = FicaAcima(form->windowFlags()) && !EhOuDepende(&janela, *modal.windowHandle());
        if (!form->isModal() && (donaFechou || bloqueada)) Subordina(janela, *modal.windowHandle());
    }
}

void PoeSobreOsDeCima() {
    for (TForm* form : FormsAbertos())
        if (!form->isModal() && FicaAcima(form->windowFlags())) form->lower();
}

void TrazQuemBloqueia(WId janela) {
    const QWidget* escolhida = QWidget::find(janela);
    QWidget* modal = QApplication::activeModalWidget();
    if (escolhida && modal && !EhOuDepende(escolhida->windowHandle(), *modal->windowHandle())) modal->raise();
}

}  // namespace torvic
