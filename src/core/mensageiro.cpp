#include "core/mensageiro.h"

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

void RestauraMensageiro() {
    if (TForm* painel = Painel()) MostraSemAtivar(*painel);
}

void RestauraFormAnterior() {
    if (TForm* painel = Painel(); painel && !painel->isMinimized()) painel->raise();
}

void MostraSemAtivar(QWidget& janela) {
    // The desktop activates a window that is restored, but not one that is shown anew.
    if (janela.isMinimized()) {
        janela.hide();
        janela.setWindowState(Qt::WindowNoState);
    }
    janela.show();
    janela.raise();
}

}  // namespace torvic
