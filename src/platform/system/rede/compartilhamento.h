#pragma once

#include <QString>

namespace torvic {

/// Connects the user's desktop session to a folder that a file server shares, through `gio`, and does not wait for
/// the outcome. `endereco` is `\\servidor\pasta`, with slashes of either kind and perhaps a drive letter before it,
/// which is ignored; `login` is `usuario` or `dominio\usuario`. An address that names no server does nothing.
void MontaCompartilhamento(const QString& endereco, const QString& login, const QString& senha);

/// Disconnects it, unless a file of it is in use: the next user of the computer may have no access to it.
void DesmontaCompartilhamento();

}  // namespace torvic
