#pragma once

#include <QString>

/// The file that exists while somebody is logged in. Every instance of the program folder in which somebody is holds a
/// lock on it, so one that nobody holds was left by a run that did not end well.
namespace torvic {

QString MarcadorDoModulo();

/// Asked while nobody is logged in at this instance.
bool MarcadorAbandonado();

void PoeMarcador();
/// The file stays while another instance holds it.
void TiraMarcador();

}  // namespace torvic
