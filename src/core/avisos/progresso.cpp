/*
 * Shows a progress window for long work and moves it on at each call. `MostraProgresso` creates
 * the window when none is open, and every call, that one included, goes through `Avanca`, so
 * opening already counts as a step. The maximum is taken only at creation; later values of it are
 * ignored.
 */
#include <QBoxLayout>

#include "core/avisos.h"
#include "core/avisos/pecas.h"
#include "core/janelas/telas.h"
#include "platform/widgets/form.h"
#include "platform/widgets/progresso/gauge.h"

namespace torvic {
namespace {

class TTorvicProgresso : public TForm {
public:
    TTorvicProgresso(const QString& titulo, int maximo)
        : TForm(titulo.isEmpty() ? "Torvic Progresso" : titulo, "TorvicProgresso"), temMaximo_(maximo > 0) {
        setWindowFlags(Qt::Dialog);
        // `MostraProgresso` keeps no pointer to the window, so closing it must also free it.
        setAttribute(Qt::WA_DeleteOnClose);
        setAttribute(Qt::WA_ShowWithoutActivating);
        texto_->setText(titulo);
        texto_->setWordWrap(true);
        texto_->setMinimumHeight(36);
        secundario_->setOrientation(Qt::Vertical);
        secundario_->setTextVisible(false);
        secundario_->hide();
        Corpo()->setContentsMargins(16, 12, 16, 18);
        Monta({Linha({Figura("relogio", 44), Coluna({texto_, principal_}), secundario_})});
        setFixedSize(483, 104);
        Centraliza(this);
        // The gauge is started before the window is first painted.
        principal_->Inicia(maximo);
        MostraJa(this);
    }

    void Avanca(const TPassoProgresso& passo) {
        if (!passo.Titulo.isEmpty()) setWindowTitle(passo.Titulo);
        if (!passo.Texto.isEmpty()) texto_->setText(passo.Texto);
        if (passo.Topo > 0) move(x(), passo.Topo);
        // The first positive value starts the gauge, so a countdown from 10 calls `Inicia(10)`.
        // Zero hides it, and the next positive value starts it afresh. This test must come before
        // `setVisible`, which ends the hidden state.
        if (passo.Secundario > 0 && secundario_->isHidden()) secundario_->Inicia(passo.Secundario);
        secundario_->setVisible(passo.Secundario > 0);
        secundario_->DefinePosicao(passo.Secundario);
        principal_->Avanca(temMaximo_ ? 1 : 0);
    }

private:
    QLabel* texto_ = Legenda();
    TGauge* principal_ = new TGauge;
    TGauge* secundario_ = new TGauge;
    const bool temMaximo_;
};

}  // namespace

void MostraProgresso(const TPassoProgresso& passo) {
    auto* janela = FormAberto<TTorvicProgresso>();
    (janela ? janela : new TTorvicProgresso(passo.Titulo, passo.Maximo))->Avanca(passo);
}

void FechaProgresso() {
    FechaFormsClasse<TTorvicProgresso>();
}

}  // namespace torvic
