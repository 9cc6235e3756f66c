#pragma once

#include "maintenance/troca/banco_captura.h"

namespace torvic {

/// Of two corrections of a client's record the later one stays, with all that the other one had. So the clerk is told
/// what that one had otherwise: nobody would look for a credit limit that was typed at one end while the other one
/// corrected a phone number. `origem` has the records that arrive, and `filial` is the branch, at whichever end.
/// Nothing if no record was corrected at both.
QStringList AvisoDasFichasCorrigidas(const TBancoDeCaptura& captura, const QString& origem, const QString& filial);

}  // namespace torvic
