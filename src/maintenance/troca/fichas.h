#pragma once

#include "maintenance/troca/banco_captura.h"

namespace torvic {

/// Of two corrections of a client's record the later one stays, with all that the other one had. So the clerk is told
/// what that one had otherwise: nobody would look for a credit limit that was typed at one end while the other one
/// corrected a phone number. `origem` has the records that arrive, and `filial` is the branch, at whichever end.
/// Nothing if no record was corrected at both.
QStringList AvisoDasFichasCorrigidas(const TBancoDeCaptura& captura, const QString& origem, const QString& filial);

/// What the head office's list says of a supplier or colleague, in short. A branch keeps it in `dalista`, and so tells
/// what has been typed there since.
TSql ResumoDaFicha(const TBancoDeCaptura& captura, const QString& tabela, const QString& ficha);

/// The head office's list has the say over suppliers and staff, so the clerk at the branch is told what else their
/// records had here, of those who are not as the last list had them. `pares` joins those who arrive, `la`, with the
/// same ones of here, `aqui`.
QStringList AvisoDasFichasDaLista(const TBancoDeCaptura& captura, const QString& tabela, const QString& nome,
                                  const TSql& pares);

}  // namespace torvic
