#pragma once

#include <QImage>
#include <QWidget>

class QLabel;
class QPainter;

/// The program's own pictures. They are drawn rather than stored, so they are sharp at any size.
namespace torvic {

/// The emblem: the bars of a slip under the stroke of a T.
QImage MarcaTorvic(int lado);

/// The emblem and the product's name, for a dark ground.
QWidget* Assinatura(int lado);

/// The dark gradient with faint bars that stands behind the splash and the login.
void PintaFundoDaMarca(QPainter& pintor, const QRect& area, const QColor& clara);

}  // namespace torvic
