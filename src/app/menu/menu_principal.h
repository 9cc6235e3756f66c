#pragma once

#include <QPixmap>

#include "app/tempo.h"
#include "platform/widgets/form.h"

namespace torvic {

class TMesa;

/// The main window. It shows either the login or the menus. Closing it logs the user off; it really closes, and with
/// that the program ends, only by "Saída" on the login.
class TMenuPrincipal : public TForm {
public:
    TMenuPrincipal();

    /// Fills the screen, with nothing on it yet.
    void Apresenta();

    /// Logs off whoever is logged in and shows the login.
    void EntradaSenha();

    /// Shows the logo, the company and the shortcut buttons as the settings now have them.
    void RefazMenu();

    /// Each may ask about its unsaved work; one that stays open abandons the event.
    void FechaJanelasDeTrabalho();

protected:
    void Fechando() override;
    bool Teclou(const TTecla& tecla) override;
    void TeclouEsc() override;
    void paintEvent(QPaintEvent*) override;
    void changeEvent(QEvent* evento) override;

private:
    void MontaMenu();
    void SaidaClick();
    void Exibe(QWidget* conteudo, Qt::Alignment alinhamento = {});

    TTcTempo tcTempo_;
    QImage marcaDagua_;
    QPixmap fundoEspecial_;
    QPointer<QWidget> conteudo_;
    TMesa* mesa_ = nullptr;
    bool houveAcesso_ = false;
    bool saindo_ = false;
};

}  // namespace torvic
