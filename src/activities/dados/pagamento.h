#pragma once

#include "activities/dados/alteracao.h"

/// The titles of an activity are those of `DoDocumento`, whatever their client and company.
namespace torvic {

/// Those of `recpag` or, when it has none, those of `hstconta`, with the fees of its cards.
TSelecao TitulosDaAtividade(const QString& numero);

/// For whoever has given the activity that value: what was billed before has not changed with it, and one that is
/// archived, or was concluded by somebody who has left, waits for nobody to bill it.
void AvisaDoNovoValor(const QString& numero, TMoeda total);

/// For whoever has given the activity another client: its titles do not follow.
void AvisaDoNovoCliente(const QString& numero, const QString& anterior);

/// For whoever has deleted one of its titles: the others, and what was posted with them, are still there.
void AvisaDosOutrosTitulos(const QString& numero);

/// Runs the payment-terms form on the activity, as it is stored, and notes the payment in its description.
void LancaPagamento(const TChaveAtividade& chave);

}  // namespace torvic
