#pragma once

#include "maintenance/troca/titulos/chegada.h"

/// What each end added to a title, and the version that stays keeps from either: notes and a service order.
namespace torvic {

/// When the columns of the rows `t` of a package were noted, as "nf=2024-03-15 10:00:00,historico=...".
TSql MomentosDasAnotacoes(const TSql& fatos);

/// Gives the version that stays, by `versoes`, what was noted on the other one since its end last heard of this one's.
/// Of two notes in one column the later one stays.
void JuntaAnotacoes(const TTitulosQueChegam& chegam);

}  // namespace torvic
