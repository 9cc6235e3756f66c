#pragma once

#include "db/acesso/traslado.h"
#include "maintenance/troca/banco_captura.h"
#include "maintenance/troca/regras.h"

namespace torvic {

/// Clients, suppliers and staff, whom other tables know by a number that each installation gives.
bool EhCadastroNumerado(const QString& tabela);

/// Merges one of these: those who meet `saem` give way to `novos`, but keep their numbers. Gives what somebody has to
/// look into.
QStringList FundeCadastro(const TBancoDeCaptura& captura, const TRegra& regra, const TEscopo& escopo,
                          const TTraslado& novos, const TSql& saem);

}  // namespace torvic
