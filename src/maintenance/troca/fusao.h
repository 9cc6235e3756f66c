#pragma once

#include "maintenance/troca/banco_captura.h"
#include "maintenance/troca/regras.h"

namespace torvic {

struct TFundidos {
    /// The codes of the products whose items came or went, when the rule has those recounted.
    QStringList Produtos;
    /// What somebody has to look into.
    QStringList Avisos;
    /// Titles that may be here twice now.
    QStringList Duvidas;
};

/// Merges one kind of data of `captura` into the firm's tables, in one transaction.
TFundidos Funde(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                const std::function<void(qint64 feitas, qint64 total)>& andamento);

}  // namespace torvic
