#pragma once

#include <QStringList>
#include <vector>

#include "base/data.h"

/// The logged-in user's messages. They wait in `conversa` until their addressee has seen them, and are then filed in
/// `conversahst`. People are named by nickname, in any case. Every failure throws.
namespace torvic {

struct TRecado {
    qint64 Recno = 0;
    QString Remetente;
    TDataHora Enviado;
    QString Texto;
};

/// Sends the text, as typed, to all of them or to none. Refuses a blank text, and one for nobody.
TRecado EnviaRecado(const QString& texto, const QStringList& destinatarios);

/// Oldest first.
std::vector<TRecado> RecadosNaoLidos(const QString& remetente);
/// Stamps these as received and files them.
void ArquivaRecados(const std::vector<qint64>& recnos);

/// Who sent the message that has waited longest, apart from those on show; empty when none waits.
QString RemetenteEmEspera(const std::vector<qint64>& exibidos = {});

}  // namespace torvic
