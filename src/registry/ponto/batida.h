#pragma once

#include <QStringList>

#include "platform/sql/resultado.h"
#include "platform/sql/sql.h"

/// Punching the time clock. A refusal is a `TRecusa` on `apelido` or `senha`, and records nothing.
namespace torvic {

/// The four punches of a row of `ponto`, in order. Each has a twin column with "correcao" in front, and the staff's
/// hours have the same names after the weekday's prefix.
inline const QStringList Batidas{"entradaturnoum", "saidaturnoum", "entradaturnodois", "saidaturnodois"};

/// The condition of a day that holds nothing but its expected times.
TSql DiaEmBranco();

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

/// Before the member's hours change: builds the days gone by that nobody has asked for yet, such as those of an
/// absence, so that the old hours go on counting there. For one who `comeca` to punch only now they are days without
/// hours, of which nothing is owed.
void MontaDiasPassados(const QString& apelido, bool comeca, TData hoje);

/// Has the days from today on, on which nothing was punched yet, built again with the member's new hours. What was
/// noted on them stays.
void EsqueceDiasPrevistos(const QString& apelido);

}  // namespace torvic
