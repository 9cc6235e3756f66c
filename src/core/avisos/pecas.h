#pragma once

#include <QLabel>
#include <QTextEdit>

/// What the message and notice windows have in common.
namespace torvic {

/// Read-only wrapped text that can be selected with the mouse.
QTextEdit* TextoDeAviso(const QString& texto, const QColor& fundo, const QColor& cor, int pontos);

/// Takes the window's frame away and draws a thin line in its place.
void SemMoldura(QWidget* janela);

/// Shows and paints a window ahead of long work. The desktop takes a moment to put a new one on the screen, and until
/// then there is nothing to paint on.
void MostraJa(QWidget* janela);

/// Centres the window on its screen; a `topo` above 0 fixes its top edge.
void Centraliza(QWidget* janela, int topo = 0);

}  // namespace torvic
