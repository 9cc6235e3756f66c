#pragma once

class QWidget;

/// What other windows do about the messenger's panel, which stays above them. With no panel, nothing happens.
namespace torvic {

inline constexpr char NomeDoMensageiro[] = "RumbellUsuario";

/// Minimises the panel, to make room for a window that fills the screen. To a modal one it yields by itself.
void RecolheMensageiro();
/// The same for a smaller window, if the panel would hide part of it. It is called once the window is shown.
void RecolheMensageiro(const QWidget& janela);
/// Brings the panel to the front, unless it is minimised.
void RestauraFormAnterior();

/// Shows or restores a window that has `WA_ShowWithoutActivating`, and leaves the keyboard where it is. On some
/// desktops a window that is raised takes it: the rest of an amount would go to the colleague whose message has come.
void MostraSemAtivar(QWidget& janela);

}  // namespace torvic
