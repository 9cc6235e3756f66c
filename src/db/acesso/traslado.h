#pragma once

#include <QMap>
#include <functional>

#include "db/conexoes.h"

/// Taking rows from one table to another, by the named columns that both have. The rows keep their order and get a new
/// `recno`, but for `Identidade`. Both routines are one transaction, or join the caller's, and throw when they fail.
///
/// A MyISAM table cannot undo, so it is locked instead, which commits what the caller had written. Nothing is deleted
/// that was not copied, but a move that fails or is cancelled half way stays half done, each row in one of the two
/// tables.
namespace torvic {

struct TTraslado {
    /// Either may name its database: "captura.cliente".
    QString Origem;
    QString Destino;
    /// The rows of `Origem`; empty means all. It may read other tables.
    TSql Condicao;
    /// Columns of `Destino` that take an expression over the source row, in place of their twin or for lack of one.
    QMap<QString, TSql> Trocas;
    /// For `SubstituiRegistros`: a column that tells who a row is. Whoever replaces one of those rows gets its `recno`
    /// too, by which open windows and other tables may know it. In a table that can undo, who arrives just as he is
    /// there already keeps his row.
    QString Identidade;
    /// Called now and then. Throwing from it gives the work up.
    std::function<void(qint64 feitas, qint64 total)> Andamento;
    /// `Rede` when null.
    TConexao* Conexao = nullptr;
    /// A move never cuts a text or a number to fit. With this, neither does it drop a time of day, nor a value for
    /// which `Destino` has no column.
    bool SemPerdas = false;
};

struct TTrasladados {
    qint64 Linhas = 0;
    /// That of the first row in `Destino`; 0 when there was none.
    qint64 Recno = 0;
};

/// Locks the rows, copies them, compares the counts and deletes exactly those. Titles move inside a
/// `TTransacaoDeTitulos`. Throws, with nothing moved, when there are `ColunasCortadas`.
///
///     MoveRegistros({.Origem = "ocorreu", .Destino = "ocorreuhst", .Condicao = {"cliente=?", nome}});
TTrasladados MoveRegistros(const TTraslado& traslado);

/// The columns of `Origem`, in lower case, in which some of those rows have a value that `Destino` cannot hold.
QStringList ColunasCortadas(const TTraslado& traslado);

/// Whether a rollback takes back what was written to the table.
bool SabeDesfazer(const QString& tabela, TConexao& conexao = TcDb->Rede);

/// Copies the rows in and takes out those that `Destino` had under the condition `antigos`: both or neither. An empty
/// condition takes out all. `Origem` is left as it is.
TTrasladados SubstituiRegistros(const TTraslado& novos, const TSql& antigos);

}  // namespace torvic
