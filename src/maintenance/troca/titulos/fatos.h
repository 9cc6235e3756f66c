#pragma once

#include "common/titulos/transacao.h"
#include "maintenance/troca/titulos/chegada.h"

/// What ties a title to others and is remembered of it alone: the activity that it bills, the titles from whose split
/// an agreement took it, and its service order.
namespace torvic {

/// Those of the title `t`, each in a line as the other end is to have it. What came from there bills an activity of
/// there again if `daquelaPonta`, of a fact `f`, is "S".
TSql FatosQueVao(const TSql& fatos, const TSql& daquelaPonta);

/// Remembers those that the titles which come in bring along. To be called while the former versions are still here.
void GuardaFatos(const TTransacaoDeTitulos& transacao, const TTitulosQueChegam& chegam);

}  // namespace torvic
