#pragma once

#include <QIcon>
#include <QList>

class QListWidget;

namespace torvic {

/// The pictures that item groups and kits refer to by position: the built-in ones, then the firm's own. With `visao`
/// it also lists them there, each under its number.
QList<QIcon> MontaImagemGrupoFast(QListWidget* visao = nullptr);

}  // namespace torvic
