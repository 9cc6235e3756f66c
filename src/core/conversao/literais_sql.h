#pragma once

#include "platform/sql/sql.h"

/// SQL values from typed texts, for the other editions. Here values have their types and go straight into a `TSql`.
namespace torvic {

/// Quoted and escaped.
TSql AspasSql(const QString& texto);

/// Up to 15 significant digits.
TSql RealParaTextoSql(double valor);

/// Read by `TextoParaData`; null when the day is blank or zero.
TSql DataSql(const QString& data);

/// The date as in `DataSql`. A missing or impossible time is midnight.
TSql DataHoraSql(const QString& dataHora);

/// Hours and minutes; null for a blank text or an empty mask.
TSql HoraSql(const QString& hora);

}  // namespace torvic
