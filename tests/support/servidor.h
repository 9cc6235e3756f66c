#pragma once

#include <QTemporaryDir>

#include "platform/sql/servidor_privado.h"

namespace torvic {

/// A private server in a temporary folder, tuned for speed rather than durability. It is stopped and removed with this
/// object, or soon after the process dies without destroying it.
class TServidorDescartavel {
public:
    TServidorDescartavel();
    ~TServidorDescartavel();

    QString Socket() const { return servidor_.Socket(); }

private:
    QTemporaryDir pasta_;
    TServidorPrivado servidor_;
};

/// Root on the server of this test run: the one at $TORVIC_TEST_SOCKET, else one that this program starts for itself.
TParametrosConexao ServidorDeTeste();

/// An empty database, whose name is this process's own followed by `sufixo`. Asking again empties it. Every database
/// whose name begins that way is dropped when the program ends.
TParametrosConexao BancoDeTeste(const QString& sufixo = {});

}  // namespace torvic
