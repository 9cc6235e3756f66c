#pragma once

#include "platform/sql/resultado.h"

/// Changing what users may do. Every change takes `AdministraUsuarios`, is logged, and is refused when it would leave
/// nobody who can log in and change rights. It reaches the user at the next login.
namespace torvic {

/// Whether the logged-in user may change rights, and other people's passwords.
bool AdministraUsuarios();

/// Whether that person is a supervisor or may change rights.
bool EhAdministrador(const TValor& idVendedor);

void AlteraDireitos(int idVendedor, const QStringList& chaves, bool concedidos);
void AlteraTodosOsDireitos(int idVendedor, bool concedidos);
/// Replaces the rights of `destino` by those of `origem`.
void CopiaDireitos(int origem, int destino);

/// To be called in the transaction that changed or deleted the row `antes` of `vendedor`, with its rights still stored.
/// Throws `TErro` when that took away the last supervisor, or the last user who may change rights, be it for the days
/// of an absence.
void ExigeQueResteAcesso(const TLinha& antes);

}  // namespace torvic
