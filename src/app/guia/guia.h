#pragma once

#include <QString>

class QWidget;

namespace torvic {

/// Opens the user's guide at what explains the control of that name or, with none, the focused one; else at what
/// explains the window in use, and else at its beginning.
void MostraGuia(const QString& controle = {});

/// The heading at which the guide opens for a control of a window, which may be null. Empty for its beginning.
QString SecaoDoGuia(const QWidget* janela, const QWidget* controle);

}  // namespace torvic
