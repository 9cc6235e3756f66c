#pragma once

#include "maintenance/troca/banco_captura.h"

namespace torvic {

/// Of two corrections of a client's record the later one stays, with all that the other one had. So the clerk is told
/// what that one had otherwise: nobody would look for a credit limit that was typed at one end while the other one
/// corrected a phone number. `origem` has the records that arrive, and `filial` is the branch, at whichever end.
/// Nothing if no record was corrected at both.
QStringList AvisoDasFichasCorrigidas(const TBancoDeCaptura& captura, const QString& origem, const QString& filial);

/// A short mark of each value that the head office's list has for a supplier or colleague, `la`. A branch keeps them in
/// `dalista`.
TSql MarcasDaLista(const TBancoDeCaptura& captura, const QString& tabela);
/// Whether that column of `aqui` was typed at the branch since the last list; null where none has come yet.
TSql MudouDesdeALista(const QString& tabela, const QString& coluna);

/// The head office's list has the say over suppliers and staff, so the clerk at the branch is told what else their
/// records had here, unless that is what the last list brought. `pares` joins those who arrive, `la`, with the same
/// ones of here, `aqui`.
QStringList AvisoDasFichasDaLista(const TBancoDeCaptura& captura, const QString& tabela, const QString& nome,
                                  const TSql& pares);

}  // namespace torvic
