#pragma once

#include <QString>
#include <initializer_list>
#include <utility>

class QWidget;

/// The ways from a control to the help.
namespace torvic {

/// Makes F1 open the help in every form. Once, at start-up.
void InstalaAjuda();

/// Makes the right mouse button on the control offer the help on it and the whole of `arquivo`.
void AjudaPopup(QWidget* controle, const QString& arquivo);

/// Makes the right mouse button on the control open the help at the topic named like the control.
void SocorroTorvic(QWidget* controle);

/// Names the controls and gives each `SocorroTorvic`. A name is also the topic of F1.
void NomeiaTopicos(std::initializer_list<std::pair<QWidget*, const char*>> controles);

}  // namespace torvic
