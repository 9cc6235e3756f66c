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

/// The highest rates, in percent, that a client can have.
inline constexpr int MaiorMulta = 100, MaiorJurosAoDia = 10;

/// A charge above a tenth of the debt, once or each month, is more often a slip of the hand than the firm's will.
bool EhUsual(TMoeda percentual);
TMoeda JurosAoMes(TMoeda aoDia);
/// These ask about such a charge, and tell whether it stands.
bool ConfirmaAcrescimo(TMoeda percentual);
bool ConfirmaJurosAoDia(TMoeda percentual);

}  // namespace torvic
