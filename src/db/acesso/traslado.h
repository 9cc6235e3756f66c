#pragma once

#include <QMap>
#include <functional>

#include "db/conexoes.h"

/// Taking rows from one table to another, by the named columns that both have. The rows keep their order and get a new
/// `recno`. Both routines are one transaction, or join the caller's, and throw when they fail.
///
/// A MyISAM table cannot undo, so it is locked instead, which commits what the caller had written. Nothing is deleted
/// that was not copied, but a move that fails half way stays half done, each row in one of the two tables.
namespace torvic {

struct TTraslado {
    /// Either may name its database: "captura.cliente".
    QString Origem;
    QString Destino;
    /// The rows of `Origem`; empty means all. It may read other tables.
    TSql Condicao;
    /// Columns of `Destino` that take an expression over the source row, in place of their twin or for lack of one.
    QMap<QString, TSql> Trocas;
    /// Called now and then. Throwing from it gives the work up.
    std::function<void(qint64 feitas, qint64 total)> Andamento;
    /// `Rede` when null.
    TConexao* Conexao = nullptr;
};

struct TTrasladados {
    qint64 Linhas = 0;
    /// That of the first row in `Destino`; 0 when there was none.
    qint64 Recno = 0;
};

/// Locks the rows, copies them, compares the counts and deletes exactly those. Titles move inside a
/// `TTransacaoDeTitulos`.
///
///     MoveRegistros({.Origem = "ocorreu", .Destino = "ocorreuhst", .Condicao = {"cliente=?", nome}});
TTrasladados MoveRegistros(const TTraslado& traslado);

/// Copies the rows in and takes out those that `Destino` had under the condition `antigos`: both or neither. An empty
/// condition takes out all. `Origem` is left as it is.
TTrasladados SubstituiRegistros(const TTraslado& novos, const TSql& antigos);

}  // namespace torvic
