#pragma once

#include <QLabel>
#include <QTextEdit>

/// What the message and notice windows have in common.
namespace torvic {

/// Read-only wrapped text that can be selected with the mouse.
QTextEdit* TextoDeAviso(const QString& texto = {});

/// The look of every message: `conteudo` on white, beside `figura` and a stripe of the caller's colour.
QWidget* PainelDeAviso(QLabel* figura, const QColor& cor, QWidget* conteudo);
/// How much wider than its contents that panel is, with an icon of 48 pixels.
inline constexpr int BordasDoAviso = 102;

/// Takes the window's frame away and draws a thin line in its place.
void SemMoldura(QWidget* janela);

/// Shows and paints a window ahead of long work. The desktop takes a moment to put a new one on the screen, and until
/// then there is nothing to paint on.
void MostraJa(QWidget* janela);

/// Centres the window on its screen; a `topo` above 0 fixes its top edge.
void Centraliza(QWidget* janela, int topo = 0);

/// Closes the alert that would soon close by itself: it stays on top, and would hide the message that comes now.
void RetiraAlertaPassageiro();

}  // namespace torvic
