#pragma once

#include "platform/dataset/dataset.h"
#include "platform/widgets/guarda.h"

class QLineEdit;
class QPushButton;
class QWidget;

/// What the common dialogs share.
namespace torvic {

/// The field that a control is bound to, or null.
TCampo* CampoDoControle(const QWidget* controle);

/// Puts the row in edit and assigns a value that was picked rather than typed, so no rule for typed text applies.
void AtribuiEscolha(TCampo& campo, const TValor& valor);

/// The "like" pattern of a search box: what begins with its text, in which "%" stands for anything.
QString PadraoDeBusca(const QLineEdit& caixa);

/// A key for a finger or the mouse, which grows with its place and leaves the focus where it is.
QPushButton* TeclaDeToque(const QString& rotulo, TAcao acao);

/// Places a window under the control, or above it when there is no room, and within the screen.
void PosicionaSob(QWidget& janela, const QWidget& controle);

}  // namespace torvic
