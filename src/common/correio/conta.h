#pragma once

#include <QStringList>

#include "platform/system/rede/smtp.h"

namespace torvic {

/// In the order of `TSegurancaSmtp`.
inline const QStringList ProtocolosSsl = {"Não usar", "Implicit (TLS Connection)", "Explicit (STARTTLS)"};

/// A mail account as the settings hold it.
struct TContaEmail {
    /// The login, and the sender's address.
    QString Conta;
    QString Senha;
    QString Servidor;
    QString Porta;
    /// One of `ProtocolosSsl`; any other text means no TLS.
    QString ProtocoloSsl;

    bool operator==(const TContaEmail&) const = default;
    bool Completa() const;
    TContaSmtp Smtp() const;
};

/// The firm's account, from `configgeral`.
TContaEmail LeContaEmail();
/// An empty password does not erase one that this workstation, for lack of the key, cannot read, unless the server is
/// another: no stored password is sent there.
void GravaContaEmail(const TContaEmail& conta);

/// The account through which the logged-in user sends: the firm's, with their own login and password where their
/// record has both. A port that was never set is set to 25.
TContaEmail AssimilaConfigEmail();

}  // namespace torvic
