#pragma once

#include "maintenance/troca/banco_captura.h"
#include "maintenance/troca/regras.h"

/// Clients whom one end renamed, or gave to another company, and who have no identity in common with the other end yet.
namespace torvic {

/// Gives the branch's own clients that arrive under a former name the one that they got here, unless the other end gave
/// that one up and has the later record. Their documents in `captura` follow; their titles do so when they are merged.
void MantemNomesCorrigidosDepois(const TBancoDeCaptura& captura, const QString& filial);

/// Gives those of here the name and the company that they got there, with all that is filed under them. `regra` is that
/// of the clients, and `saem` the condition of those whom the list that arrives may replace. Call it inside a
/// transaction that holds the locks of titles and activities. Gives what somebody has to look into.
QStringList SegueClientes(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo, const TSql& saem);

/// A client may have got another name there to make room for a new one of his former name. Before the titles of that
/// one arrive, those of here go along with their client. `regra` is that of the clients. Gives the same.
QStringList SegueQuemDeuLugar(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo);

}  // namespace torvic
