#pragma once

#include <QString>

#include "base/data.h"

/// Dates and times as users know them; bad text never fails. What nothing here calls is for the other editions.
namespace torvic {

/// What the readers give for a text that is neither blank nor a date.
inline const TData DataIlegivel{1, 1, 1};

/// From "dd/mm/yyyy", with a time behind it or not. A blank text or an empty mask is no date. A day beyond the month's
/// end is lowered by up to three (31/02 is the last of February), which due-date arithmetic relies on.
TData TextoParaData(const QString& texto);
/// `DataIlegivel` at 12:12 for a text that is no date and time.
TDataHora TextoParaDataHora(const QString& texto);
/// 00:00 for a text that is no time of day.
THora TextoParaHora(const QString& texto);

// The writers give the empty text for no date.
QString DataParaTexto(TData data);         ///< 05/03/2024
QString DataHoraTexto(TDataHora momento);  ///< 05/03/2024 09:05:00
QString HoraTexto(THora hora);             ///< 09:05:00
QString DataCurta(TData data);             ///< 05/03/24
QString DiaMesHora(TDataHora momento);     ///< 05/03 9:5
QString DataPorExtenso(TData data);        ///< 05 de Março de 2024

QString Dia(TData data);       ///< 05
QString Mes(TData data);       ///< 03
QString Ano(TData data);       ///< 2024
QString AnoCurto(TData data);  ///< 24
QString NomeDiaSemana(TData data);
QString NomeMes(TData data);

/// The month of the interest computations, whatever the calendar says.
inline constexpr int DiasNoMes = 31;

/// "15-03-2024" and "5.3.2024" get "/" between their parts.
QString NormalizaSeparadorData(const QString& texto);
/// What stands before the first blank, and the six characters after it.
QString ParteData(const QString& dataHora);
QString ParteHora(const QString& dataHora);
/// The date as `TextoParaData` reads it, followed by the time as it was.
QString NormalizaDataHora(const QString& dataHora);
/// A missing or zero time becomes 00:01.
QString CompletaHora(const QString& dataHora);
/// True for an empty time mask.
bool HoraVazia(const QString& hora);

/// "01:15" is 75 and "-01:15" is -75.
int HoraParaMinutos(const QString& hora);
QString MinutosParaHora(qint64 minutos);

QString DuracaoTexto(qint64 segundos);    ///< 01d 01h 02m 05s, without the leading units that are zero
QString DuracaoRelogio(qint64 segundos);  ///< 01.01:02:05, down to 00:05
/// `DuracaoRelogio` of the time since `inicio`, by this computer's clock.
QString TempoDecorrido(TDataHora inicio);
/// "04a 02m 15d ", with years of 365 days and months of 30; empty unless `fim` is the later one.
QString IdadeTexto(TData inicio, TData fim);
/// The months from one date's to the other's, both counted; 0 when `fim` is in an earlier month.
int MesesEntreDatas(TData inicio, TData fim);

}  // namespace torvic
