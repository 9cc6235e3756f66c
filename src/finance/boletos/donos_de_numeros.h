#pragma once

#include "common/titulos/tipo.h"
#include "finance/boletos/conta/conta_bancaria.h"

namespace torvic {

/// The condition of a title, of those that are `daConta`, that may hold one of its slip numbers. The rows of an
/// apportionment, a difference or a return's interest are not such: they merely copy the number of the title that the
/// payer owes.
TSql TituloDaConta(const TSql& daConta, std::initializer_list<TTipoTitulo> tipos);

/// The tables whose rows hold that account's slip numbers, each with its condition. `presentes` are the types that
/// count in `recpag`. The slip of a title that an agreement replaced is still with the payer.
std::vector<std::pair<const char*, TSql>> DonosDeNumeros(const TContasDoBanco& contas,
                                                         std::initializer_list<TTipoTitulo> presentes = {
                                                             TTipoTitulo::Receber, TTipoTitulo::Recebido,
                                                             TTipoTitulo::Perdido});

}  // namespace torvic
