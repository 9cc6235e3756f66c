#pragma once

#include <QString>

#include <optional>

#include "base/moeda.h"

namespace torvic {

/// An amount in cents as people type or paste it. A point before exactly three digits marks thousands and any other is
/// the decimal comma, so "1.500", "1.500.00" and "R$ 1.500,00" are the same. Nothing for what could be read in two
/// ways: "1,500", "1,500.00", "0.033".
std::optional<TMoeda> LeQuantia(const QString& texto);

/// A whole number as people type it: "1500", "1.500", "30,00". Nothing for "2,5".
std::optional<qint64> LeContagem(const QString& texto);

/// With a decimal comma in place of a point that cannot be one of thousands: "0.033", "12.5", not "1.500".
QString ComVirgula(QString numero);

/// What is said of a text that is no amount. It begins with a blank, where the user's name goes.
QString TextoDeValorIncorreto(const QString& rotulo);

}  // namespace torvic
