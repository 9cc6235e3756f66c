#pragma once

#include "core/navegacao.h"

/// The ways into the table editor. Other areas call them through `Navegacao`.
namespace torvic {

/// Opens a new editor on an entry of the catalogue. Throws `TErro` for an unknown one; an unknown variant opens
/// nothing.
void EditarTabela(const TAberturaEntrada& pedido);

/// Opens the reference table or the registry of that name. A name that has none opens nothing.
void AbrirTabelaPorNome(const TAberturaTabela& pedido);

/// Opens the record, title or list of titles behind a link, or says that it is gone.
void AbrirDocumentoVinculado(const TAberturaDocumento& pedido);

}  // namespace torvic
