#pragma once

#include "db/schema/catalogo.h"

/// Carries out one entry of the catalogue. Outside this folder, use db/schema/declaracao.h.
namespace torvic {

class TErro;

enum class TDesfecho {
    Declarada,
    /// The table is in form, but a seed or a repair failed.
    PassoFalhou,
    NaoCriada,
};

/// Any outcome but `Declarada` lists the table in `Variaveis.ArquivoNaoCriado`.
TDesfecho ExecutaEntrada(const TTabelaCatalogo& tabela, TConexao& conexao);

/// Writes the failure to the activity log.
void RegistraFalhaDeEstrutura(const QString& tabela, const TErro& erro);

}  // namespace torvic
