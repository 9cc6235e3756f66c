#pragma once

#include <QIcon>
#include <QString>

namespace torvic {

/// The icon called `nome`: the picture of that name in the program's "bmp" folder when there is one, else the icon that
/// resources/icones.txt gives to the name, else the Breeze icon of that name, else a neutral one. Never null, except
/// for an empty name.
QIcon Icone(const QString& nome);

/// `icone` as a silhouette in one colour, for use on a coloured ground.
QIcon Tingido(const QIcon& icone, const QColor& cor);

}  // namespace torvic
