#pragma once

#include "db/schema/tabela_catalogo.h"

/// Carries out one entry of the catalogue. Outside this folder, use db/schema/declaracao.h.
namespace torvic {

enum class TDesfecho {
    Declarada,
    /// The table is in form, but a seed or a repair failed.
    PassoFalhou,
    NaoCriada,
};

/// Any outcome but `Declarada` lists the table in `Variaveis.ArquivoNaoCriado`.
TDesfecho ExecutaEntrada(const TTabelaCatalogo& tabela, TConexao& conexao);

}  // namespace torvic
