#pragma once

#include "maintenance/arquivamento/plano.h"

namespace torvic {

struct TArquivados {
    /// Titles, documents, appointments.
    qint64 Registros = 0;
    /// The lines that went with them.
    qint64 Itens = 0;
};

/// Sends the rows to the history or brings them back, with progress, and logs it. It is one transaction: a failure,
/// which throws, or a cancel moves nothing. A table that would lose a value is first given the column for it.
///
/// MyISAM tables cannot undo, so with them it cannot be cancelled, and the same request finishes one that failed.
TArquivados Arquiva(const TPedidoDeArquivo& pedido);

/// What the user is told afterwards.
QString TextoDeSucesso(const TPedidoDeArquivo& pedido);

}  // namespace torvic
