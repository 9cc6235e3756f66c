/*
 * Rearranges window owners and stacking around a modal window: `SubordinaOsDeCima` picks the forms
 * that pass to it and `Subordina` links them, while `PoeAVista` brings a window forward.
 */
#include "platform/widgets/dependencia.h"

#include "platform/widgets/form.h"

namespace torvic {

void Subordina(QWindow& janela, QWindow& dona) {
    for (QWindow* elo = &dona; elo; elo = elo->transientParent()) {
        // If A belongs to B and B to `janela`, giving `janela` to A first hands B to the former
        // owner of `janela`, which avoids the ring.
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

void PoeAVista(QWidget& janela) {
    janela.raise();
    janela.activateWindow();
    if (!janela.isModal() || !FicaAcima(janela.windowFlags())) return;
    for (TForm* form : FormsAbertos())
        if (!form->isModal() && FicaAcima(form->windowFlags())) form->lower();
}

}  // namespace torvic
