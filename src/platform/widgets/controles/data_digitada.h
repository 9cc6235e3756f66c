#pragma once

#include <QString>

#include "base/data.h"

/// How the text of a date or a time is written and read. The masks are those of `TOpcoesEdit`, such as
/// "99/99/9999 99:99".
namespace torvic {

/// Whether the mask is one of dates and times, not of a CPF or a telephone.
bool DeDataOuHora(const QString& mascara);

/// Where the hour begins in a moment, else 0.
int InicioDaHora(const QString& mascara);

/// The moment written so that it fills the mask.
QString NaMascara(QString mascara, TDataHora momento);

/// What came into the mask, with any mark between its numbers as the mask's own. Qt would skip the points of "1.11.26"
/// and read 11/12/6. Empty for a key that writes nothing there.
QString ComSeparadores(QString texto, const QString& mascara, int cursor);

/// "05/12" means the day of that name that is nearest to today, or to that many days from now.
QString ComAno(const QString& texto, int adiante = 0);

/// "29/12 14:", written into a moment, with the year that it leaves out, and "14:" as that hour of `dia`, or of today
/// where that is empty. Nothing for any other text.
QString DiaEHora(const QString& escrito, const QString& dia);

/// The hour that is typed for a moment without its mark stands there as a year: "0501 0915" is the 5th of January of
/// the year 915, and "5/1 14" that of 2014. Fewer than four digits are an hour only behind a blank.
QString ComHoraDoAno(const QString& momento, bool brancoAposMes);

/// 14 typed for the hour alone is 14:00. Digits without marks, as in 1803241000, are no day of the year 2410.
QString ComMinutos(const QString& momento);

}  // namespace torvic
