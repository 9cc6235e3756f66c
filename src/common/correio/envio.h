#pragma once

#include "common/correio/conta.h"
#include "platform/widgets/progresso/trabalho_longo.h"

namespace torvic {

struct TPedidoEmail {
    /// Addresses, separated by ";" or ",".
    QString Para;
    QString Copia;
    QString Assunto;
    /// The lines of the HTML message. Without them it is a page titled `Titulo` that shows `Imagens`, and without
    /// those too it is the file "email.htm" of the program folder, if there is one.
    QStringList Corpo;
    QString Titulo;
    /// Paths.
    QStringList Imagens;
    QStringList Anexos;
    /// With no login in it, the firm's account.
    TContaEmail Conta;
    /// Two references, quoted by the activity that a refused address opens.
    QString Marca1;
    QString Marca2;
};

/// Sends one message in the logged-in user's name and keeps a copy in `email`. True when the server has accepted it;
/// a failure has been explained and logged. It is long work, shown on `mostrador` if one is given: cancelling
/// abandons the event.
bool EnviaEmail(const TPedidoEmail& pedido, const TMostrador& mostrador = {});

}  // namespace torvic
