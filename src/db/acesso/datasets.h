#pragma once

#include "db/acesso/registro.h"
#include "platform/dataset/dataset.h"

/// The query and record routines, for datasets.
namespace torvic {

/// Opens the dataset with the reactions of `AbrirArquivo`. When it gives false the dataset is as it was.
///
///     AbrirArquivo(bancos, {.Tabela = "banco", .Ordem = "descricao"});
bool AbrirArquivo(TDataset& dados, const TSelecao& selecao, TConexao& conexao = TcDb->Rede);
bool AbrirArquivo(TDataset& dados, const TSql& sql, TConexao& conexao = TcDb->Rede);
/// The same, but a missing table or column gives false instead of ending the program.
bool TentaAbrirArquivo(TDataset& dados, const TSelecao& selecao, TConexao& conexao = TcDb->Rede);

/// Opens the dataset on the rows whose keys equal their values. True when there is one.
bool Localiza(TDataset& dados, const TPesquisa& pesquisa);

/// `ExecutaSql` on the dataset's connection; when it ran, the dataset is read again and moved to that row.
[[nodiscard]] bool ExecutaSql(const TSql& sql, TDataset& dados, const TCampoValor& posicao);

/// Writes the current row over the row `recno` of the table, on the dataset's connection, and logs the changes. In an
/// edit only the fields changed in it are written.
[[nodiscard]] bool AtualizaRegistro(const TDataset& dados, const QString& tabela, qint64 recno);

/// Inserts a copy of the current row and returns its `recno`, or 0.
qint64 InsereRegistro(const TDataset& dados, const QString& tabela, TConexao& conexao = TcDb->Rede);

/// The dataset's columns for a select, each qualified by `tabela` when that is given.
TSql ListaCampos(const TDataset& dados, bool comRecno, const QString& tabela = {});

}  // namespace torvic
