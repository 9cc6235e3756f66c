#include "core/janelas/mensageiro.h"

#include <QWindow>

#include "platform/widgets/form.h"

namespace torvic {
namespace {

TForm* Painel() {
    const std::vector<TForm*> forms = FormsAbertos();
    const auto achado = std::ranges::find(forms, NomeDoMensageiro, &TForm::objectName);
    return achado == forms.end() ? nullptr : *achado;
}

}  // namespace

void RecolheMensageiro() {
    if (TForm* painel = Painel()) painel->setWindowState(Qt::WindowMinimized);
}

void RecolheMensageiro(const QWidget& janela) {
    const TForm* painel = Painel();
    if (painel && !janela.isModal() && janela.frameGeometry().intersects(painel->frameGeometry())) RecolheMensageiro();
}

void RestauraFormAnterior() {
    if (TForm* painel = Painel(); painel && !painel->isMinimized()) painel->raise();
}

void MostraSemAtivar(QWidget& janela) {
    // The desktop activates a window that is restored, but not a new one.
    if (janela.isMinimized()) {
        janela.hide();
        janela.windowHandle()->destroy();
        janela.windowHandle()->setWindowStates(Qt::WindowNoState);  // or it would be made minimised, and restored
        janela.setWindowState(Qt::WindowNoState);
    }
    janela.show();
}

}  // namespace torvic
