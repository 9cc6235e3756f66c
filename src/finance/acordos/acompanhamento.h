#pragma once

#include "finance/cobranca/devedores.h"
#include "reports/modelos.h"

/// What became of the agreements, read from `bordero` and `hstcobra`.
namespace torvic {

/// The client's `bordero` rows in the user's companies, brought up to date; the latest agreement first. `falta` is what
/// is still owed of a pending one.
TResultado ParcelasDoCliente(const TFichaDevedor& cliente);

/// The condition of that agreement's rows in `bordero`.
TSql ParcelasDoAcordo(const QString& empresa, const QString& numero);

/// The rows of `hstcobra` that the client's agreement replaced, the oldest first. Another installation may have given
/// its number too.
TResultado TitulosSubstituidos(const QString& empresa, const QString& numero, const QString& fantasia);

/// The same for one of its instalments, by the identity of its title; none for any other title.
TResultado SubstituidosPelaParcela(qint64 identidade);

/// The other way round: the instalments that took the place of a title, by their identities.
std::vector<qint64> ParcelasNoLugarDe(qint64 identidade);

/// The agreement on one sheet, for both sides to sign.
TPedidoFast FolhaDoAcordo(const TFichaDevedor& lida, const QString& empresa, const QString& numero);

}  // namespace torvic
