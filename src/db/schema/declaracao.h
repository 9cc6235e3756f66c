#pragma once

#include <QString>

#include "db/conexoes.h"

/// Brings single tables to the form that the catalogue declares. Never call these inside a transaction.
namespace torvic {

/// Creates or alters the table, then seeds and repairs it; a scratch table is dropped and comes back empty. `nome` is
/// the catalogue's ("marca"), the stored one ("marcaa0") or the method ("CriaTmpMarca"); any other throws `TErro`.
/// With `conexao` the table goes there instead of to its own place.
/// False when something failed; the table is then listed in `Variaveis.ArquivoNaoCriado`.
bool DeclaraTabela(const QString& nome, TConexao* conexao = nullptr);

/// Declares the table only when it is missing or lacks `coluna`, so that the rows of a scratch table survive.
bool GaranteTabela(const QString& nome, const QString& coluna = "recno");

/// For `Navegacao.DeclaraTabelaAusente`: creates the table stored as `nome`, when the catalogue has it, in its own
/// place. True when `conexao` then finds it.
bool DeclaraTabelaAusente(const QString& nome, TConexao& conexao);

/// Whether the firm's database has the table, which is created now if it only waits for its first use.
[[nodiscard]] bool TemNaRede(const QString& tabela);

/// Deletes every row of a work table, or creates the table when it is missing. A catalogued table that is not on
/// `conexao` is sought in its own place.
void LimpaTabela(const QString& tabela, TConexao& conexao = TcDb->Tmp);

/// The connection of the place where the catalogue keeps the table.
TConexao& ConexaoDaTabela(const QString& nome);

}  // namespace torvic
