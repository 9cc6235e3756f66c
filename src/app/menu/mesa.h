#pragma once

#include <QPointer>
#include <QWidget>

#include "app/menu/menus.h"

class QBoxLayout;
class QLabel;
class QListWidget;

namespace torvic {

/// What the main window shows to a logged-in user: the module list, the chosen menu and the shortcut bar.
class TMesa : public QWidget {
public:
    TMesa();

    QListWidget* MenuErp() const { return menuErp_; }

    /// Shows again who is working, for which company, and on what day.
    void AtualizaCabecalho();
    /// Makes the buttons of the chosen menu anew.
    void RefazMenu();

private:
    QWidget* Lateral();
    QWidget* Cabecalho();
    void MenuErpChange(int indice);

    const std::vector<TMenu> menus_ = Menus();
    QListWidget* menuErp_;
    QLabel* titulo_;
    QLabel* usuario_;
    QLabel* local_;
    QBoxLayout* centro_;
    QWidget* barra_;
    QPointer<QWidget> frame_;
};

}  // namespace torvic
