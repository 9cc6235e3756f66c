#pragma once

#include <QStringList>

#include "base/data.h"
#include "platform/sql/sql.h"

/// The days of the time clock, in `ponto`.
namespace torvic {

/// The four punches of a row of `ponto`, in order. Each has a twin column with "correcao" in front, and the staff's
/// hours have the same names after the weekday's prefix.
inline const QStringList Batidas{"entradaturnoum", "saidaturnoum", "entradaturnodois", "saidaturnodois"};

/// The condition of a day that holds nothing but its expected times.
TSql DiaEmBranco();

/// Before the member's hours change: builds the days gone by that nobody has asked for yet, such as those of an
/// absence, so that the old hours go on counting there. For one who `comeca` to punch only now they are days without
/// hours, of which nothing is owed.
void MontaDiasPassados(const QString& apelido, bool comeca, TData hoje);

/// Has the days from today on, on which nothing was punched yet, built again with the member's new hours. What was
/// noted on them stays.
void EsqueceDiasPrevistos(const QString& apelido);

}  // namespace torvic
