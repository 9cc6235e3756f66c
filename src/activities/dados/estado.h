#pragma once

#include "activities/dados/alteracao.h"

namespace torvic {

/// Whether the responsible still has anything to do about that row of an activity table: to solve it, or to have it
/// paid.
bool TemPendencia(const TLinha& atividade);

/// Decides, after any command, what the activity now is and for whom it waits. `TAlteracaoDeAtividade::Confirma` runs
/// it, so no command does this by itself:
/// - A conclusion or a return to the client that lacks its solution or its payment is refused; one that has lost them
///   since then is taken back.
/// - While there is anything to do, the responsible has an open follow-up.
/// - One that was returned moves to the concluded tables once nobody who still works here has an open part in it.
void AssentaAtividade(const TAlteracaoDeAtividade& alteracao);

/// Archives the returned activities whose last open parts were those of people who have left since.
void ArquivaDeQuemSaiu();

}  // namespace torvic
