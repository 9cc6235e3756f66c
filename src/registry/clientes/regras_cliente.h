#pragma once

#include "common/clientes/clientes.h"
#include "registry/base/busca.h"
#include "registry/base/regras.h"

namespace torvic {

TRegrasCadastro RegrasDeCliente();

/// Refuses a fine or a daily interest that nobody charges.
void ConfereTaxas(const TDataset& ficha);

/// The clients that the logged-in user may see, by name, CPF, CNPJ or phone.
TBusca BuscaDeClientes();

/// Tells why the client, whom the titles of `empresa` name, gets more credit only with a release: a title later than
/// the client's days of tolerance (or else the firm's), or a debt above the limit. Empty when nothing stands in the
/// way.
QString AvisoDeBloqueio(const QString& cliente, const QString& empresa, TData hoje);

}  // namespace torvic
