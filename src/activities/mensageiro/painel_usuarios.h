#pragma once

#include <QListWidget>

#include "db/periodicas.h"
#include "platform/widgets/form.h"

namespace torvic {

/// The messenger's panel, at the right edge of the screen: who is on line, and who has written. While it exists the
/// user counts as on line. The user can minimise it; only the program closes it, and the chats go with it.
class TRumbellUsuario : public TForm {
public:
    TRumbellUsuario();

    // One turn of each periodic task.
    void MontaX();
    void VerificaMensagem();

protected:
    void Mostrou() override;
    void Fechando() override;
    void TeclouEsc() override {}
    void closeEvent(QCloseEvent* evento) override;
    void changeEvent(QEvent* evento) override;

private:
    QWidget* MontaBotoes();
    void Posiciona();
    void CedeAoModal();
    QListWidgetItem* NoDe(const QString& apelido) const;
    void TreeDblClick();

    QListWidget* const Tree = new QListWidget;
    TTarefaPeriodica tmUsuario_, tmVerificaMensagem_, tempoMensagem_;
    /// It minimised itself, and comes back when the modal window is gone.
    bool cedeu_ = false;
};

/// At login: opens the panel, provided that this workstation uses the messenger and there is somebody to talk to.
void AbreRumbellUsuario();
/// At the user's request: opens the panel or brings it forward. False when this workstation does not use it.
bool MostraRumbellUsuario();

}  // namespace torvic
