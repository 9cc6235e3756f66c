#pragma once

#include <QString>
#include <QStringList>

#include <functional>
#include <vector>

#include "db/local_tabela.h"

/// There is no schema version: a table is declared again whenever it must be brought up to date.
namespace torvic {

class TConexao;
struct TMensagem;

struct TColunaTabela {
    QString Nome;
    /// varchar, char, int, integer, smallint, tinyint, bigint, boolean, double, date, datetime, time, text, blob or
    /// longblob.
    QString Tipo;
    /// "60" for char and varchar, "16,4" for double. Other types ignore it.
    QString Tamanho = {};
};

struct TIndiceTabela {
    /// "primary" is the primary key.
    QString Nome;
    QStringList Colunas;
};

struct TDefinicaoTabela {
    QString Nome;
    /// A column named `recno` is the auto-increment primary key.
    std::vector<TColunaTabela> Colunas;
    std::vector<TIndiceTabela> Indices = {};
    /// For a row too wide for InnoDB. Any other table gets `Variaveis.MotorTabela`.
    bool MyIsam = false;
    /// Holds nothing that a transaction must be able to undo, so it keeps the engine that it has.
    bool DeTrabalho = false;
    /// Columns whose whole type is kept as declared. Of the others, only the width of texts and the type of long texts
    /// are compared.
    QStringList Exatas = {};
};

/// What a declaration did. True when nothing failed.
struct TDeclaracao {
    bool Ok = true;
    bool Criada = false;
    /// The columns added to a table that existed, in lower case.
    QStringList ColunasNovas = {};

    explicit operator bool() const { return Ok; }
};

/// Creates the table, or adds its missing columns and indexes and changes those that differ, in one statement; a table
/// in order gets none. An index that was declared with further columns since is made again. A MyISAM table from an
/// older installation gets the engine of new ones. No data are ever dropped or cut: a smaller declared width narrows
/// the column only when every stored text fits.
///
/// A failure is shown, or handed to `avisa`, and the table is listed in `Variaveis.ArquivoNaoCriado`. An index that
/// cannot be made is left out silently. Throws `TErro` inside a transaction, and for a name, type or size that is not
/// well formed.
TDeclaracao CriaArquivoSql(TConexao& conexao, const TDefinicaoTabela& tabela,
                           const std::function<void(const TMensagem&)>& avisa = {});
TDeclaracao CriaArquivoSql(TLocalTabela local, const TDefinicaoTabela& tabela);

/// Makes one index when the table lacks it, or some of its last columns. Failures are silent.
void Indexa(TConexao& conexao, const QString& tabela, const TIndiceTabela& indice);

}  // namespace torvic
