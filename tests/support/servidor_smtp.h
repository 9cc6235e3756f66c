#pragma once

#include <QProcess>
#include <QTemporaryDir>

#include "common/correio/conta.h"

namespace torvic {

/// A real SMTP server on loopback, with a certificate of its own, for as long as this object lives. It takes any
/// login with the password "s3nha", and refuses addresses that begin with "ninguem".
class TServidorSmtp {
public:
    /// `manias` may hold "so-login" (refuses PLAIN) and "quit-falha".
    explicit TServidorSmtp(TSegurancaSmtp seguranca, const QStringList& manias = {});
    ~TServidorSmtp();

    TContaEmail Conta() const;
    /// Makes the program trust the certificate, until this object dies.
    void Confia() const;

    /// The verbs received so far, without QUIT: "EHLO STARTTLS EHLO AUTH MAIL RCPT DATA".
    QString Comandos() const;
    /// The last message as a mail reader decodes it: "login", "rcpt", the headers by name, "html", and "partes" with
    /// the type, id or file name, and content of each file.
    QString Recebido(const QString& chave) const;

private:
    QTemporaryDir pasta_;
    QProcess processo_;
    TSegurancaSmtp seguranca_;
    QString porta_;
};

}  // namespace torvic
