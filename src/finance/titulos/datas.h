#pragma once

#include <QString>

#include "base/data.h"
#include "base/moeda.h"

class QWidget;

namespace torvic {

/// Asks about a date typed for a title when it is of another year than `hoje`, which is mostly a slip of the finger: a
/// debt due in 2206 is never late. Around the turn of the year, the years before and after are none; but one that was
/// just typed is asked about if it would be near today a year later: 15/01/26 for the next month, in December 2026.
/// `qual` is "de vencimento" or the like. True when there is nothing to ask or the user insists.
bool ConfirmaAno(TData data, TData hoje, const QString& qual, bool digitada = true);

/// Whether a due date is so long past that it may have been meant for the next year: 15/07, typed in December without
/// its year, is last July's.
bool VenceuHaMeses(TData data, TData hoje);

/// The same as `ConfirmaAno` about a due date that was just typed for what is still owed, and also when it is so old.
bool ConfirmaVencimento(TData data, TData hoje);

/// The same about a payment, and also when its day is still to come: a due date typed one column further on would write
/// the debt off.
bool ConfirmaPagamento(TData data, TData hoje);

/// Only whether a payment's day may be still to come.
bool ConfirmaDiaFuturo(TData data, TData hoje);

/// The day near `hoje` as which a typed value reads, if any: 2912, typed one column beside the due date or the payment,
/// would make a debt of 700,00 one of 2.912,00.
TData DataQueParece(TMoeda valor, TData hoje);

/// As `ConfirmaAno`, and without a yes the focus goes to `controle` and the event is abandoned.
void ExigeAno(TData data, TData hoje, const QString& qual, QWidget* controle);

/// The same about a series of titles whose last one is due in more than five years: "120" for "12" is one key too many.
void ExigePrazo(TData ultimo, TData hoje, QWidget* controle);

/// The same about interest of more than 10% on each of them: "15" for "1,5".
void ExigeJuros(TMoeda percentual, QWidget* controle);

/// For the button of a window that may have been left open overnight. `hoje` is the day when it proposed its dates:
/// those in `area` that still are of that day become today's, as `hoje` does. The user is then told, and the event
/// abandoned.
void RenovaDatas(const QWidget& area, TData& hoje);

}  // namespace torvic
