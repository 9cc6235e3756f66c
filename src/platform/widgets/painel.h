#pragma once

#include <QFrame>
#include <QPointer>

#include "platform/widgets/botoes.h"
#include "platform/widgets/leiaute.h"

namespace torvic {

class TForm;
class TRolagem;

/// A titled panel that floats over a form (filter, print choice) and is dragged by its title. Hidden until `Mostra`.
/// Tab and Enter circle inside it, its Alt letters come before the form's, and Esc closes it.
class TPainelFlutuante : public QFrame {
public:
    TPainelFlutuante(TForm* form, const QString& titulo);

    /// Appends rows to the body.
    void Monta(const TItens& itens);
    TRodape* Rodape();
    QLabel* Titulo() const { return titulo_; }

    /// Centres the panel on the form and focuses `foco`, or else its first control.
    void Mostra(QWidget* foco = nullptr);
    /// Hides the panel and gives the focus back to where it was.
    void Esconde();
    bool Aberto() const { return !isHidden(); }

    /// What Esc and the close button do in place of `Esconde`.
    TAcao AoFechar;
    /// While open, the form's own Alt letters do nothing.
    bool Exclusivo = false;

    void Fecha();

protected:
    bool focusNextPrevChild(bool proximo) override;
    bool eventFilter(QObject* alvo, QEvent* evento) override;
    bool event(QEvent* evento) override;

private:
    void Posiciona(QPoint canto);
    void Dimensiona();
    void Centraliza();

    QLabel* titulo_;
    QBoxLayout* corpo_;
    TRolagem* rolagem_;
    QSize minimoPedido_{0, 0};
    TRodape* rodape_ = nullptr;
    QPointer<QWidget> focoAnterior_;
    QPoint pega_;
};

}  // namespace torvic
