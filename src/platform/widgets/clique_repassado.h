#pragma once

class QMouseEvent;
class QWidget;
class QWindow;

namespace torvic {

/// A click beside the open list of `controle` only closes it: on X11 Qt does not repeat it. This hands that click to
/// what lies under it in the control's window, or what is typed next would still choose something here.
void RepassaClique(const QWidget* controle, const QMouseEvent& clique);
/// To whatever lies there in that window.
void RepassaClique(QWindow* janela, const QMouseEvent& clique);

}  // namespace torvic
