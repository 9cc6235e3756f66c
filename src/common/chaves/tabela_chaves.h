#pragma once

#include <optional>

#include "common/chaves/definicoes.h"
#include "platform/sql/conexao.h"

namespace torvic {

/// The rows that one set of definitions governs: a switch table, or one user's share of the rights table.
/// Failures throw `TErroSql`.
struct TTabelaChaves {
    TConexao& Conexao;
    QString Tabela;
    const TDefinicoes& Definicoes;
    TData DataDefinicao;
    /// Set for rights.
    std::optional<int> IdVendedor = {};
    /// Whether a changed mobile code is rewritten even when the labels are the same.
    bool SegueMobile = true;

    bool Vazia() const;
    /// Whether a row is undated or older than the definitions, or a defined key has no row.
    bool Pendente() const;

    /// Adds a row, with the line's status, for each of these keys that has none. Undated rows leave the table due.
    void Semeia(const std::vector<TDefinicao>& linhas, bool datadas) const;
    /// Adds, relabels and deletes rows until they match the definitions, and dates them last.
    void Sincroniza() const;
};

}  // namespace torvic
