#pragma once

#include <QString>

/// The password that opens every account's login, and nothing else. The firm has one, hashed, in its database.
namespace torvic {

/// Gives a database that has none yet the first value, that of `servicos.ini`, and takes it out of that file.
/// Only the computer that holds the data does so: a workstation's file has no say.
void IniciaSenhaMestra();

bool SenhaMestraLigada();
/// Whether it is still the one that every new installation starts with, or none was ever stored.
bool SenhaMestraDeFabrica();
/// Letter case does not count.
bool ConfereSenhaMestra(const QString& digitada);

/// Whether the logged-in user is a supervisor.
bool PodeDefinirSenhaMestra();
/// An empty one turns it off. It is logged; anyone who may not do it gets a `TErro`.
void DefineSenhaMestra(const QString& senha);

}  // namespace torvic
