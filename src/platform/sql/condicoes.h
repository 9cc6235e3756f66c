#pragma once

#include "platform/sql/sql.h"

namespace torvic {

/// Conditions on a date column ("fim", "andamat.lido"), in which null and the zero date are both "no date".
inline TSql SemData(const QString& coluna) {
    return {"(? is null or ?=0)", Identificador(coluna), Identificador(coluna)};
}

inline TSql ComData(const QString& coluna) {
    return {"(?>0)", Identificador(coluna)};
}

/// Names like `padrao`, whatever apostrophes either has. No index serves it.
inline TSql NomeSemApostrofoComo(const TSql& coluna, QString padrao) {
    return {"replace(?,'''','') like ?", coluna, padrao.remove('\'')};
}

/// What every search by name asks: clients, suppliers and staff are registered without their apostrophes, and sought
/// with them. It is as quick as "like" where `padrao` has none, and then misses a name that is stored with its own.
inline TSql NomeComo(const TSql& coluna, const QString& padrao) {
    return padrao.contains('\'') ? NomeSemApostrofoComo(coluna, padrao) : TSql{"? like ?", coluna, padrao};
}

}  // namespace torvic
