#pragma once

#include <QString>

/// What would stand still without the person.
namespace torvic {

/// How much waits for the person in the activities, and where to hand it on; empty when nothing does. Of somebody who
/// `saiu`, dismissed or without a password, only what they are responsible for: nobody waits for their other parts.
QString TrabalhoAberto(const QString& apelido, bool saiu);
/// The same for the visits from today on, which do not go along with an activity that is handed on: of somebody who did
/// not leave, those on days on which they are away.
QString VisitasMarcadas(const QString& nome, bool saiu);

}  // namespace torvic
