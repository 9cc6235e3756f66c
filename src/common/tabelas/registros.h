#pragma once

#include <QMap>
#include <QStringList>
#include <functional>

#include "platform/sql/valor.h"

/// Sums over rows, and copies of rows from one table to another.
namespace torvic {

class TConexao;
class TDataset;
class TRegistro;

/// The sum of a field over the rows of an open dataset that pass `filtro`. The cursor does not move. For the other
/// editions.
TMoeda SomaCampoDataset(const TDataset& dados, const QString& campo,
                        const std::function<bool(const TRegistro&)>& filtro = {}, bool comProgresso = false);

/// Where `texto` stands, in any case; -1 when the list ends or has an empty entry before it. For the other editions.
int IndiceTexto(const QString& texto, const QStringList& lista);

/// The columns of the source that the target has too, without `recno`: in lower case and in the source's order. For the
/// other editions.
QStringList CamposComuns(const QString& tabelaDestino, const QString& tabelaOrigem, TConexao& conexaoDestino,
                         TConexao& conexaoOrigem);

enum class TModoCopia {
    /// The current row, without `recno` and `idc_perfil`.
    Atual,
    /// Every row, without them.
    Todos,
    /// Every row, with them.
    TodosComChaves,
    /// The current row's filled values, without `recno` and `logomarca`. A client gets a new id, today as its first
    /// day and a name that asks to be changed.
    Clone,
};

/// Inserts rows of `origem` into `tabela`, matching columns by name; `trocas` gives some columns another value. All or
/// nothing: a failure throws. Whoever is copied is somebody else, so `id_pessoa` goes only with the keys. Returns the
/// `recno` of the last row inserted, 0 when there was none.
qint64 DuplicaRegistro(const TDataset& origem, TConexao& conexao, const QString& tabela, TModoCopia modo,
                       const QMap<QString, TValor>& trocas = {});

}  // namespace torvic
