#pragma once

#include <QString>

class QWidget;

namespace torvic {

/// Pops up, at the mouse pointer, the menu of the documents that the reference names, and opens the one chosen.
void VerificarModulos(const QString& referencia, const QString& empresa, QWidget* chamador);

}  // namespace torvic
