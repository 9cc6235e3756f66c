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

/// Whatever apostrophes either has: clients and suppliers are registered without theirs, and sought with them.
inline TSql NomeComo(const TSql& coluna, QString padrao) {
    if (!padrao.contains('\'')) return {"? like ?", coluna, padrao};
    return {"replace(?,'''','') like ?", coluna, padrao.remove('\'')};
}

}  // namespace torvic
