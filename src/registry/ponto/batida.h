#pragma once

#include "common/pessoal/ponto.h"
#include "platform/sql/resultado.h"

/// Punching the time clock. A refusal is a `TRecusa` on `apelido` or `senha`, and records nothing.
namespace torvic {

/// False when the settings list the computers that take punches, and this is none of them.
bool MicroBatePonto();

/// The row of `vendedor` of that nickname, provided that the password is its own and they still work here.
TLinha IdentificaFuncionario(const QString& apelido, const QString& senha, TData hoje);

struct TBatida {
    TDataHora Momento;
    /// The punches so far of the day whose shift it belongs to, this one included; null for one still to come.
    std::vector<TValor> DoDia;
};

/// Puts the server's time into the next punch of the shift that it belongs to by the member's own hours: one after
/// midnight may close, or even begin, a shift of the day before, and one before midnight begin one of the next.
TBatida BatePonto(const QString& apelido, const QString& senha);

/// For the deletion of a staff member: throws `TErro` when something was recorded under the nickname, and else drops
/// its blank days.
void ExcluiPonto(const QString& apelido);

}  // namespace torvic
