#pragma once

#include <QColor>
#include <QString>

#include "base/moeda.h"
#include "platform/widgets/aparencia/estilo.h"

namespace torvic {

struct TLiberacao {
    /// The operation's name, for the caption, the messages and the log.
    QString Titulo;
    /// The right that entitles a releaser, or "Supervisor".
    QString Chave = "Supervisor";
    /// What is being released.
    QString TextoLog;
    bool PedirMotivo = false;
    /// The discount asked for, in per cent, which the releaser's limit must cover.
    TMoeda Desconto;
    /// With a note, the logged-in user only acknowledges it, and the right is not tested.
    QString Nota;
    QColor CorNota = Cores::Vinho;
    /// Receives the reason typed.
    QString* Motivo = nullptr;
    /// Receives the nickname of whoever authorised it.
    QString* Liberador = nullptr;
};

/// True when an entitled user authorised the operation. The logged-in user, when entitled and asked for no reason,
/// does so without seeing anything. Every outcome goes to the activity log.
bool SolicitaLiberacao(const TLiberacao& pedido);

}  // namespace torvic
