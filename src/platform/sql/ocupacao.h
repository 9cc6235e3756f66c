#pragma once

#include <QString>

namespace torvic {

class TConexao;

/// Says who is busy with what, for the message about a lock that did not come in time. `sessao` is the server's number
/// for the session that holds it, or 0 when it has just been freed.
extern QString (*Ocupacao)(TConexao& conexao, const QString& trava, qint64 sessao);

}  // namespace torvic
