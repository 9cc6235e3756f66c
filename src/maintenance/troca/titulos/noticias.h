#pragma once

#include "common/titulos/transacao.h"
#include "maintenance/troca/titulos/chegada.h"

/// What somebody wrote of a title at one end, and the other end has not heard of.
namespace torvic {

/// From these moments on what the other end wrote may be news here, and what this one wrote there.
struct TNoticias {
    TDataHora DeLa, Daqui;
};
/// Before each end has a package of the other one, both know what they had in common.
TNoticias NoticiasDesde(const TTitulosQueChegam& chegam);

/// Each slip, remittance, note or new name makes the last write of a title a second later.
inline const TSql SemCorrecao = "interval 10 second";

/// Remembers the versions that come in by this exchange and that the other end does not know to be here. One that gives
/// way to a later one of that end is no correction of here.
void AnotaRecebidos(const TTransacaoDeTitulos& transacao, const TTitulosQueChegam& chegam);

/// The branch by whose exchange the version that a table has of the title came in; null when it was corrected here, or
/// when the other end has heard of it since.
TSql VersaoVeioPor(const QString& titulo, const TSql& fatos);

}  // namespace torvic
