#pragma once

#include "base/moeda.h"
#include "platform/sql/resultado.h"

namespace torvic {

/// A client's fine, daily interest and days of grace, as registered. A rate of 0 stands for the firm's, and a negative
/// one exempts the client.
struct TTaxasDoCliente {
    TMoeda Multa;
    TMoeda Juros;
    qint64 DiasJuros = 0;

    /// The row must have `multa`, `juros` and `diasjuros`.
    static TTaxasDoCliente De(const TLinha& cliente);

    /// What the desks ask for a title that many days overdue, not rounded to centavos.
    TMoeda Corrigido(TMoeda valor, int atraso) const;
};

}  // namespace torvic
