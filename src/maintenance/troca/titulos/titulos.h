#pragma once

#include <functional>

#include "maintenance/troca/banco_captura.h"
#include "maintenance/troca/regras.h"

namespace torvic {

struct TTitulosFundidos {
    /// What somebody has to know or to check.
    QStringList Avisos;
    /// Titles of an older installation that may be here twice now.
    QStringList Duvidas;
};

/// Merges another installation's titles, in one transaction. Of each title both sides keep the same version: the one
/// that was paid or reopened last, then one that is settled over one that is open, then the one written last. What was
/// posted with a title comes and goes with it.
TTitulosFundidos FundeTitulos(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                              const std::function<void(qint64 feitas, qint64 total)>& andamento);

}  // namespace torvic
