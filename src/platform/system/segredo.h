#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

namespace torvic {

/// The form in which a user's password is stored: a salted Argon2id hash of at most 128 characters. Two calls never
/// give the same text, so compare only through `ConfereSenha`.
QString CodificaSenha(const QString& senha);

/// True when `digitada` is the password behind `guardada`. An empty or malformed stored text matches nothing.
bool ConfereSenha(const QString& digitada, const QString& guardada);

/// The installation's key, under the program folder. Every workstation needs a copy of the same file.
inline constexpr char ArquivoChave[] = "torvic.key";

/// Seals a password that must be read back (mail, FTP, certificate), creating the key file at the first use. Up to 140
/// bytes give at most 255 characters. The empty text, and a text that is sealed already, come back unchanged.
QString SelaSegredo(const QString& segredo);

/// The password behind a stored text. A text without the seal's prefix reads as it is. Nothing when the seal cannot be
/// opened, as with another installation's key.
std::optional<QString> AbreSegredo(const QString& guardado);

bool SegredoSelado(const QString& guardado);

/// True when `assinatura` (64 bytes) is the Ed25519 signature of `conteudo` by the public key given in base 64.
bool AssinaturaConfere(const QByteArray& conteudo, const QByteArray& assinatura, const QString& chavePublica);

}  // namespace torvic
