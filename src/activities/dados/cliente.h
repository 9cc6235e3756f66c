#pragma once

#include "platform/sql/resultado.h"

/// Whom an activity or a visit is for, by their trade name. An activity may also be about any other subject.
namespace torvic {

/// The nickname and phone of the client or prospect of that name, for who may see them: the one of that `id` or,
/// without it, whom `empresa` means.
TResultado ContatoDe(const QString& tabela, const QString& fantasia, const QString& empresa, qint64 id = 0);
/// The same of a client, as an activity has it.
QString ContatoDoCliente(const QString& fantasia, const QString& empresa, qint64 id = 0);
/// The same whoever the user is: not to be shown, but to tell an activity's contact from one that somebody typed.
QString ContatoCadastrado(const QString& fantasia, const QString& empresa, qint64 id);

/// Whether a client, a prospect, a reseller or a supplier has that name.
bool ClienteCadastrado(const QString& nome);

/// Refuses, with `TRecusa` on `onde`, a name that was registered when a window took it and no longer is. What was
/// written under it would be missing from the client's, and could not be billed. With `id` it must be that client's
/// still, whoever else may bear it.
void ExigeClienteCadastrado(const QString& nome, const QString& onde, qint64 id = 0);

/// Refuses likewise, for new work, the name of somebody whose record is kept from the user, who could then bill them.
void ExigeClienteAoAlcance(const QString& nome, const QString& onde);

}  // namespace torvic
