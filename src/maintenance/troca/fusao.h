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

/// Gives the branch's own clients that arrive under a former name the one that they got here, unless the other end gave
/// that one up and has the later record. Their documents in `captura` follow; their titles do so when they are merged.
void MantemNomesCorrigidosDepois(const TBancoDeCaptura& captura, const QString& filial);

/// A client may have got another name there to make room for a new one of his former name. Before the titles of that
/// one arrive, those of here go along with their client. `regra` is that of the clients.
void SegueQuemDeuLugar(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo);

/// Merges one kind of data of `captura` into the firm's tables, in one transaction.
TFundidos Funde(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                const std::function<void(qint64 feitas, qint64 total)>& andamento);

}  // namespace torvic
