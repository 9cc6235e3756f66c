#pragma once

#include "db/acesso/registro.h"
#include "platform/dataset/dataset.h"

/// The query and record routines, for datasets.
namespace torvic {

/// Opens the dataset in the way of `LeSql`. A failure leaves it closed, so that the rows of another question never stay
/// as if they were these.
///
///     LeSql(bancos, {.Tabela = "banco", .Ordem = "descricao"});
void LeSql(TDataset& dados, const TSelecao& selecao, TConexao& conexao = TcDb->Rede);
void LeSql(TDataset& dados, const TSql& sql, TConexao& conexao = TcDb->Rede);
/// The same for rows that are kept in memory.
void LeEmMemoria(TDataset& dados, const TSql& sql, TConexao& conexao = TcDb->Rede);

/// The same with the reactions of `AbrirArquivo`. True when it is open.
bool AbrirArquivo(TDataset& dados, const TSql& sql, TConexao& conexao = TcDb->Rede);
/// `ExecutaSql` on the dataset's connection; when it ran, the dataset is read again and moved to that row.
[[nodiscard]] bool ExecutaSql(const TSql& sql, TDataset& dados, const TCampoValor& posicao);

/// Opens the dataset on the rows whose keys equal their values. True when there is one.
bool Localiza(TDataset& dados, const TPesquisa& pesquisa);

/// Writes the current row over the row `recno` of the table, on the dataset's connection, and logs the changes. In an
/// edit only the fields changed in it are written. False when that row is gone.
[[nodiscard]] bool AtualizaRegistro(const TDataset& dados, const QString& tabela, qint64 recno);

/// Inserts a copy of the current row and returns its `recno`.
qint64 InsereRegistro(const TDataset& dados, const QString& tabela, TConexao& conexao = TcDb->Rede);

/// The dataset's columns for a select, each qualified by `tabela` when that is given. For the other
/// editions.
TSql ListaCampos(const TDataset& dados, bool comRecno, const QString& tabela = {});

}  // namespace torvic
