#pragma once

// The rows that only repeat the money of another title, as `Repetido` (common/titulos/familia.h) finds them in a table,
// among titles in memory.

#include <QSet>

#include "finance/titulos/titulo.h"

namespace torvic {

/// Show it all the titles, then ask. "NORMAL" ones may be left out.
class TRepetidos {
public:
    void Ve(const TTitulo& titulo);
    bool Repete(const TTitulo& titulo) const;

private:
    QSet<qint64> titulos_;
    QSet<QString> distribuicoes_;
};

std::vector<TTitulo> SemRepetidos(std::vector<TTitulo> titulos);

}  // namespace torvic
