#pragma once

class QMouseEvent;
class QWidget;

namespace torvic {

/// A click beside the open list of `controle` only closes it: on X11 Qt does not repeat it. This hands that click to
/// what lies under it in the control's window, or what is typed next would still choose something here.
void RepassaClique(const QWidget* controle, const QMouseEvent& clique);
/// For one on a notice that has come over the window in use, and is closed by it: it was for what lies there.
void RepassaClique(const QMouseEvent& clique);

}  // namespace torvic
