#pragma once

#include <QStringList>

namespace torvic {

/// Issues the next number of the document series `serie` ("DC", "RTA", "AT" ...), such as "DC-00000123/a0". `tabela`
/// is where such documents are stored; a number that is already there is skipped.
///
/// The counters are those of `contador`, or of the company's row when the switch `numeracaomultiempresa` is on and
/// `empresa` is given. No two workstations get the same number. Inside a transaction on the network connection the
/// counter is part of it: it stays locked until the end, and a rollback gives the number back.
///
/// When the counter's row is missing, the user is told and the result is empty; inside a transaction, where no window
/// may open, `TErro` is thrown instead. An unknown series gives an empty result.
QString ProximoNumero(const QString& empresa, const QString& serie, const QString& tabela);

/// That many numbers as `ProximoNumero` would issue them, with one write of the counter. Failures throw `TErro`.
QStringList ProximosNumeros(const QString& empresa, const QString& serie, const QString& tabela, qsizetype quantos);

/// The number that `ProximoNumero` would try next. No counter moves and used numbers are not skipped. For the other
/// editions.
QString EspiaProximoNumero(const QString& empresa, const QString& serie, const QString& tabela);

}  // namespace torvic
