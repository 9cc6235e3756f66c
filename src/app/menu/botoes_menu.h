#pragma once

#include "app/menu/menus.h"

class QWidget;

/// The buttons of the main window. One that the user may not press, or that has no action, is grey but never hidden.
namespace torvic {

/// One menu, as a grid of cards with icon, caption and hint.
QWidget* FrameMenu(const TMenu& menu);

/// The shortcut bar.
QWidget* FrameSubMenu(const std::vector<TItemMenu>& itens);

}  // namespace torvic
