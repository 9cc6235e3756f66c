#pragma once

#include "common/tabelas/referencias.h"

namespace torvic {

/// Where the name of a member of staff stands.
std::vector<TReferencia> ReferenciasAoVendedor(const QString& nome);

/// The settings that propose one of them.
std::vector<TReferencia> PadroesComVendedor();

/// What is kept under the nickname. Titles and workstations are here because rights depend on who their operator is.
std::vector<TReferencia> ReferenciasAoApelido();

/// Writes the new nickname of somebody wherever the old one stands. Call it inside the transaction that saves it.
void PropagaApelido(const QString& antigo, const QString& novo);

/// The followers of a kind of activity are one nickname a line. With no `novo` this one follows no more.
void RenomeiaSeguidor(const QString& antigo, const QString& novo);

/// What `renome` has in its first column where somebody of the staff was deleted: `antigo` is her `id_pessoa`, if she
/// had one, and `novo` her nickname. The head office's list may still have her.
inline const QString FuncionarioExcluido = "vendedorexcluido";
void AnotaFuncionarioExcluido(const TLinha& ficha);

}  // namespace torvic
