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

/// What a failure did to the user's work.
enum class TDesfechoSql {
    NadaGravado,
    SoLeitura,  ///< a query outside a transaction: no work was at stake
    SemSessao,  ///< the connection did not open, so nothing was sent
    Incerto,    ///< the connection was lost between a write or a commit and its answer
};

/// What the server or the client library refused. `what()` is for the user: one Portuguese sentence on what happened
/// and whether the work was kept, and then the server's words. No text holds a TSegredo.
class TErroSql : public TErro {
public:
    TErroSql(unsigned numero, const QString& retorno, QString comando, TDesfechoSql desfecho);
    /// A failure that the program itself detected, and words in Portuguese.
    TErroSql(unsigned numero, const QString& texto);

    unsigned Numero() const { return numero_; }
    TFalhaSql Falha() const;
    /// The server's words alone, for the log and for messages that give their own explanation.
    const QString& Retorno() const { return retorno_; }
    /// The Portuguese sentence alone.
    QString Explicacao() const { return QString::fromUtf8(what()).section('\n', 0, 0); }
    const QString& Comando() const { return comando_; }

private:
    unsigned numero_;
    QString retorno_;
    QString comando_;
};

/// The work may have been stored or not. It must not be sent again before the user has looked.
class TGravacaoIncerta : public TErroSql {
public:
    TGravacaoIncerta(unsigned numero, const QString& retorno, QString comando)
        : TErroSql(numero, retorno, std::move(comando), TDesfechoSql::Incerto) {}
};

TFalhaSql FalhaDoNumero(unsigned numero);

}  // namespace torvic
