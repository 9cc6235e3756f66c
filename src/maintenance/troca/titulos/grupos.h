#pragma once

#include "db/acesso/temporaria.h"

namespace torvic {

/// The titles of a transfer, a split or an apportionment are tied by a reference that each installation numbers on its
/// own, and a change to one of them reaches all that bear it. So a group that arrives takes the reference of its twins,
/// or else a new one when its own is in use here. Twins have one identity. Use it under the titles' lock.
class TGrupos {
public:
    TGrupos(const QString& origem, const TSql& entram);

    /// The `documentoauxiliar` that a source row is to have.
    TSql Referencia() const;

private:
    const TTabelaTemporaria trocas_;
};

}  // namespace torvic
