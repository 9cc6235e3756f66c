#pragma once

#include <QMap>

#include "platform/sql/conexao.h"

// What the server says about the tables of the connection's database. Names are compared without case.

namespace torvic {

struct TColunaDaTabela {
    QString Nome;
    /// "varchar", "double", "int"
    QString Tipo;
    /// "varchar(40)", "double(16,2)"
    QString TipoCompleto;
    /// The characters of a text column, else 0.
    qint64 Tamanho = 0;
    bool AutoIncremento = false;
};

/// In lower case and in order.
QStringList ListaTabelas(TConexao& conexao, const QString& padraoLike = "%");
bool TabelaExiste(TConexao& conexao, const QString& tabela);
/// In the table's order; none for a table that does not exist.
std::vector<TColunaDaTabela> ColunasDaTabela(TConexao& conexao, const QString& tabela);
bool ColunaExiste(TConexao& conexao, const QString& tabela, const QString& coluna);
/// The columns of each index, all in lower case. The primary key is "primary".
QMap<QString, QStringList> IndicesDaTabela(TConexao& conexao, const QString& tabela);

}  // namespace torvic
