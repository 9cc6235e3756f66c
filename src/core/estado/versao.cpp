/*
 * Splits at "-" before the dots, so that "1.2.3-4" gives 1, 2, 3 and 4; an absent section is empty
 * and converts to 0.
 */
#include "core/estado/versao.h"

namespace torvic {

std::array<qint64, 4> VersaoParaNumero(const QString& versao) {
    const QString numeros = versao.section('-', 0, 0);
    const auto parte = [&](int i) { return numeros.section('.', i, i).toLongLong(); };
    return {parte(0), parte(1), parte(2), versao.section('-', 1).toLongLong()};
}

}  // namespace torvic
