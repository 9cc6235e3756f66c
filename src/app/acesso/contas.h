#pragma once

#include <QString>

/// The accounts with which people log in. Nicknames are compared without case.
namespace torvic {

/// True while nobody has a password.
bool PrimeiroAcesso();

/// Makes `apelido` a supervisor with every right and that password; a staff row of that name is promoted. Does nothing
/// once anybody has a password, so of two computers that try at once only one succeeds.
void CriaPrimeiroSupervisor(const QString& apelido, const QString& senha);

bool UsuarioBloqueado(const QString& apelido);

/// Whether the user was dismissed and somebody who was not has a password. With no such person, a firm would otherwise
/// be locked out of its own data.
bool BarradoPorDemissao(const QString& apelido);

enum class TConferencia { Confere, SemUsuario, SenhaErrada };

TConferencia ConfereUsuario(const QString& apelido, const QString& senha);

/// A failure throws.
void GravaSenha(const QString& apelido, const QString& senha);

/// The address to which replies to the user's mail go.
QString EmailDeRetorno(const QString& apelido);
void GravaEmailDeRetorno(const QString& apelido, const QString& email);

}  // namespace torvic
