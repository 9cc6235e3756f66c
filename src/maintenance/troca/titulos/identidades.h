#pragma once

#include "maintenance/troca/titulos/chegada.h"
#include "maintenance/troca/titulos/sem_identidade.h"

namespace torvic {

/// Titles from before there were identities have one of their own at each end. They are the same by the rule's `Chave`,
/// and from now on by one identity. Returns what somebody has to look into.
QStringList ReconheceTitulos(const TTitulosQueChegam& chegam, const TTitulosSemIdentidade& antigos);

}  // namespace torvic
