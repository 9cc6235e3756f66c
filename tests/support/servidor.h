#pragma once

#include <QTemporaryDir>

#include "platform/sql/servidor_privado.h"

namespace torvic {

/// A temporary folder for a private server. The server is stopped and the folder removed with this object, or soon
/// after the process dies without destroying it.
class TPastaDeServidor {
    QTemporaryDir pasta_;

public:
    /// Inside `onde`; with none, in memory when there is room, since the tests create thousands of tables.
    explicit TPastaDeServidor(const QString& onde = {});
    ~TPastaDeServidor();

    QString Caminho() const { return pasta_.path(); }

    TServidorPrivado Servidor;
};

/// A server running in such a folder, tuned for speed rather than durability.
class TServidorDescartavel {
public:
    TServidorDescartavel();

    QString Socket() const { return pasta_.Servidor.Socket(); }

private:
    TPastaDeServidor pasta_;
};

/// Hangs the server that wrote this file of its process, for as long as this object lives.
class TServidorPendurado {
public:
    explicit TServidorPendurado(const QString& arquivoDoProcesso);
    ~TServidorPendurado();
    TServidorPendurado(const TServidorPendurado&) = delete;
    TServidorPendurado& operator=(const TServidorPendurado&) = delete;

private:
    const int processo_;
};

/// A TCP port for a server that may stop and start again. The system gives it to nobody by itself, unlike those that it
/// chooses for whoever asks for any.
QString PortaLivre();

/// Root on the server of this test run: the one at $TORVIC_TEST_SOCKET, else one that this program starts for itself.
TParametrosConexao ServidorDeTeste();

/// An empty database, whose name is this process's own followed by `sufixo`. Asking again empties it. Every database
/// whose name begins that way is dropped when the program ends.
TParametrosConexao BancoDeTeste(const QString& sufixo = {});

}  // namespace torvic
