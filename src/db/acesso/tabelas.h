#pragma once

#include <QMap>
#include <QStringList>
#include <vector>

#include "db/conexoes.h"

/// Questions about whole tables. They ask as `LeSql` does, so no answer ever stands for a failure. Names are compared
/// without case.
namespace torvic {

bool TabelaExiste(TConexao& conexao, const QString& tabela);
bool ColunaExiste(TConexao& conexao, const QString& tabela, const QString& coluna);
/// False also for a table that does not exist, which it does not create.
bool TemLinhas(const QString& tabela, TConexao& conexao = TcDb->Rede);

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

/// In the table's order; none for a table that does not exist.
std::vector<TColunaDaTabela> ColunasDaTabela(TConexao& conexao, const QString& tabela);
/// The columns of each index, all in lower case. The primary key is "primary".
QMap<QString, QStringList> IndicesDaTabela(TConexao& conexao, const QString& tabela);
/// In lower case and in order.
QStringList ListaTabelas(TConexao& conexao, const QString& padraoLike = "%");

enum class TRecnoNaLista { Fora, Incluido, Nulo };
/// The table's columns, for an "insert ... select". With `Nulo` the copied rows get new numbers.
TSql ListaCamposTabela(const QString& tabela, TRecnoNaLista recno = TRecnoNaLista::Fora,
                       TConexao& conexao = TcDb->Rede);

// The established names of these questions, for callers that want an answer where the others throw. No decision may
// rest on one, and the program itself asks none.

/// False only when the server says that the table is not there.
bool ExisteArquivoMySql(TConexao& conexao, const QString& tabela);
/// False when the table or the column is missing, or the server cannot be reached. Any other failure is shown.
bool ExisteFieldMySql(TConexao& conexao, const QString& tabela, const QString& campo);

enum class TEstadoCampo { SemTabela, SemCampo, Presente };
/// `SemCampo` also stands for any failure.
TEstadoCampo TestaTabelaCampo(TConexao& conexao, const QString& tabela, const QString& campo);
/// True when the column exists with a type that begins with `tipo`, such as "varchar(4" or "double".
bool CampoTipoMySql(TConexao& conexao, const QString& tabela, const QString& campo, const QString& tipo);

/// True when the table exists and has no row.
bool TabelaVazia(const QString& tabela, TConexao& conexao = TcDb->Rede);
/// Despite its name: true when the table exists with that column **and has no row**.
bool CampoExiste(const QString& tabela, TConexao& conexao, const QString& campo = "recno");

}  // namespace torvic
