#pragma once

#include <QString>

/// Who keeps whom waiting. Each workstation's session holds a lock that bears its user's id and serves only to name
/// her.
namespace torvic {

class TConexao;

/// Names `Variaveis.IdUsuario` as the user of the firm's connection. For the login, and for each new session.
void IdentificaSessao();

/// For `Ocupacao` of platform/sql: "MARIA está gravando títulos".
QString OcupacaoDaTrava(TConexao& conexao, const QString& nome, qint64 sessao);

}  // namespace torvic
