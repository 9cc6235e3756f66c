#pragma once

#include "platform/sql/conexao.h"

/// Repairs that complete reference data from what was typed elsewhere. All are safe to repeat.
namespace torvic {

/// Cleans the clients' city names and adds the new ones to `cidade`.
void AtualizaCidades();

/// The same for `bairro`, from the postcodes of the firm's city and from the clients' business and billing addresses.
void AtualizaBairros();

/// Pads CEST codes to seven digits, fills the items' missing ones from `tabcest` by NCM and clears the malformed rest.
void PreencheCest();

/// Renumbers clients and suppliers that share an id, then refreshes the ids that sales, service orders and activities
/// carry.
void CorrigeIdCliente();

/// Gives the contacts, activities and visits that know their client by name only, or by the id of somebody of another
/// name, the id of the one who has that name: the only one, or the only one of the row's company. The others stay as
/// they are. Call it before adding clients whose names those of other companies may have.
void IdentificaClientesDasAtividades();

/// Gives `coluna` of the rows that meet `condicao` the numbers after `ultimo`, in the order of their keys.
void NumeraLinhas(TConexao& conexao, const QString& tabela, const QString& coluna, const TSql& condicao, qint64 ultimo);

}  // namespace torvic
