#pragma once

#include <QString>

#include "base/erro.h"

namespace torvic {

enum class TFalhaSql {
    Conexao,       ///< the server cannot be reached, or went away
    AcessoNegado,  ///< wrong account, or no right to the database
    SemBanco,
    SemTabela,
    SemColuna,
    Corrompida,
    JaExiste,  ///< database, table, column or index
    ChaveDuplicada,
    Bloqueio,  ///< deadlock, or a lock that did not come in time
    Outra,
};

/// What the server or the client library refused. Neither text holds a TSegredo.
class TErroSql : public TErro {
public:
    TErroSql(unsigned numero, const QString& mensagem, QString comando = {});

    unsigned Numero() const { return numero_; }
    TFalhaSql Falha() const;
    const QString& Comando() const { return comando_; }

private:
    unsigned numero_;
    QString comando_;
};

}  // namespace torvic
