#pragma once

#include <QStringList>

#include <functional>

#include "platform/system/rede/rede.h"

namespace torvic {

enum class TSegurancaSmtp { Nenhuma, Implicita, StartTls };

struct TContaSmtp {
    QString Servidor;
    QString Porta;
    /// No login is tried unless both are given.
    QString Usuario;
    QString Senha;
    /// With either kind of TLS the server's certificate is verified, and nothing is ever sent in the clear.
    TSegurancaSmtp Seguranca = TSegurancaSmtp::Nenhuma;
    /// A PEM file that is trusted in place of the system's authorities.
    QString Certificado;
};

struct TMensagemSmtp {
    QString NomeRemetente;
    QString Remetente;
    QString ResponderPara;
    /// Lists, as `SeparaEnderecos` reads them.
    QString Para;
    QString Copia;
    QString Assunto;
    QString Texto;
    /// Without it the message is plain text.
    QString Html;
    /// Paths. The HTML refers to these as "cid:IMAGE1", "cid:IMAGE2" and so on.
    QStringList Imagens;
    QStringList Anexos;
};

/// The server would not take one of the addresses.
class TDestinatarioRecusado : public TErro {
public:
    using TErro::TErro;
};

/// The bare addresses of a list separated by ";", "," or line breaks outside double quotes; "Ana <a@x.com>" gives
/// "a@x.com". Throws `TErro` naming the first that is no address.
QStringList SeparaEnderecos(const QString& lista);

/// Sends one message at a time, and waits.
class TInternetEnviarEmail {
public:
    explicit TInternetEnviarEmail(TContaSmtp conta) : conta_(std::move(conta)) {}

    /// Returns once the server has accepted the message. Anything else throws `TErro` with the cause in the user's
    /// words: `TErroSemConexao` and `TDestinatarioRecusado` where they apply.
    void Enviar(const TMensagemSmtp& mensagem) const;

    /// For the whole of a send.
    int LimiteSegundos = 60;
    /// Told the bytes sent and the total at least once a second. Throwing from it ends the send.
    std::function<void(qint64 feito, qint64 total)> Progresso;

private:
    TContaSmtp conta_;
};

}  // namespace torvic
