#pragma once

#include <QImage>

class QWidget;

namespace torvic {

/// A person's picture in a frame of that size.
QWidget* Retrato(const QImage& foto, QSize tamanho);

/// `controle` under a title strip.
QWidget* ComFaixa(const QString& nome, QWidget* controle);

}  // namespace torvic
