#pragma once

#include <QImage>

class QWidget;

namespace torvic {

/// A person's picture in a frame of that size.
QWidget* Retrato(const QImage& foto, QSize tamanho);

/// `controle` beside a strip on which `nome` is written from top to bottom.
QWidget* ComNomeAoLado(const QString& nome, QWidget* controle);

}  // namespace torvic
