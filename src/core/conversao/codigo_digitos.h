#pragma once

#include <QString>

/// The code in which `torsql.ini` holds the database account: three digits for each Windows-1252 character. It keeps
/// the text from a glance, no more. Users' passwords go through platform/system/segredo.h.
namespace torvic {

QString CodificaDigitos(const QString& texto);
QString DecodificaDigitos(const QString& digitos);

}  // namespace torvic
