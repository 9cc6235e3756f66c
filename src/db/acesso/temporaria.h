#pragma once

#include "db/conexoes.h"

namespace torvic {

/// A table that only this connection sees, for the length of a scope. Making and dropping it commits nothing, and it
/// can be read while other tables are locked. Use it inside a transaction: a reconnection would lose it.
///
///     const TTabelaTemporaria somas("somas", "select codigo,sum(qtde) qtde from vendadet group by codigo");
class TTabelaTemporaria {
public:
    /// `definicao` is what follows the name in a "create table".
    TTabelaTemporaria(const QString& nome, const TSql& definicao, TConexao& conexao = TcDb->Rede);
    TTabelaTemporaria(const TTabelaTemporaria&) = delete;
    TTabelaTemporaria& operator=(const TTabelaTemporaria&) = delete;
    ~TTabelaTemporaria();

private:
    TSql nome_;
    TConexao& conexao_;
};

}  // namespace torvic
