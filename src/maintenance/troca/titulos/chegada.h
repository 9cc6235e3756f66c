#pragma once

#include "maintenance/troca/banco_captura.h"
#include "maintenance/troca/regras.h"

namespace torvic {

/// The titles of a package, and what each end had heard of the other one before it.
struct TTitulosQueChegam {
    /// Gives the table the columns that older installations lack, where the rules go by them.
    TTitulosQueChegam(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo);

    /// Those of the columns that the table has: the package has brought them, or they were given to it.
    QStringList AsQueTem(const QStringList& colunas) const { return Captura.AsQueTem("recpag", colunas); }

    const TBancoDeCaptura& Captura;
    const TRegra& Regra;
    const TEscopo& Escopo;
    /// Where they are, as a name and for a statement.
    const QString Tabela;
    const TSql Origem;
    /// They come from an installation that gave them no identities.
    const bool SemIdentidades;
    /// Their sender counts the slips that each one has had.
    const bool BoletosContados;
    /// Their sender tells when somebody last gave a title another account.
    const bool ContasContadas;
    /// Until when this end had the titles of the other one,
    const TDataHora SabemosAte;
    /// and that one the titles of here.
    const TDataHora SabemAte;
    /// When the branch was opened in a copy of the head office's folder, until the first exchange.
    const TDataHora Aberta;
};

}  // namespace torvic
