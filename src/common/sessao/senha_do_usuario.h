#pragma once

#include "platform/sql/resultado.h"

/// The password by which a member of staff logs in, releases and punches the clock: `vendedor.direitosenha`, a hash.
/// Older installations left one of two codes without a key there, or the plain text. Those are accepted until their
/// owner next proves to know the password, and then its hash takes their place.
namespace torvic {

/// No new password begins or ends with a blank, which nobody sees. Some older ones do.
bool TemEspacoNasPontas(const QString& senha);
inline constexpr char AvisoDeEspacoNaSenha[] = ", a senha não pode começar nem terminar com espaço !!!";

/// Whether `digitada`, as it is or without its outer blanks, is the password behind the stored text, of any age.
bool SenhaDoUsuarioConfere(const QString& digitada, const QString& guardada);

/// The same for a row of `vendedor` with `recno` and `direitosenha`, which gets the hash if it had none.
bool ConfereERenovaSenha(const QString& digitada, const TLinha& pessoa);

/// Throws `TErro` while the column, of a database that is still to be upgraded, would cut the hash.
void GravaSenhaDoUsuario(qint64 recno, const QString& senha);

}  // namespace torvic
