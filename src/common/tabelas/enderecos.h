#pragma once

#include <QString>

namespace torvic {

/// The column with the street to which a column of somebody's address belongs, itself included; empty for any other.
/// Whatever fills in what a record leaves blank goes by it: another street does not have the old number or CEP.
QString RuaDe(const QString& coluna);

}  // namespace torvic
