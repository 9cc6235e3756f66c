#pragma once

#include "common/titulos/transacao.h"
#include "platform/sql/sql.h"

namespace torvic {

/// The values of `bordero.ocorrencia`.
namespace Bordero {
inline const QString Pendente = "Pendente";
inline const QString Liquidado = "Liquidado";
/// Another agreement took what was still owed of it: nobody paid that.
inline const QString Renegociado = "Renegociado";
/// All that is owed of it was given up.
inline const QString Perdido = "Perdido";
/// Its title was deleted while it was owed, and nothing else stands for it.
inline const QString Excluido = "Excluído";
}  // namespace Bordero

/// As `bordero.cliente` names a client: by both its names when they differ.
QString ClienteDoBordero(const QString& fantasia, const QString& nome);

/// Gives the instalments whose title `t` meets the condition the name of the client whom that title means.
void AcompanhaNomesNoBordero(const TSql& quais = "true");

/// For whoever wrote titles: one with the document and the client of an instalment that was deleted is that instalment
/// again, and whoever was given a title has its instalment from then on.
void AcompanhaParcelas(const TTransacaoDeTitulos& transacao, const TSql& identidades);

/// Makes the rows of `bordero` that meet the condition follow their titles: settled, archived, replaced by another
/// agreement, open again, given up or deleted. While a remainder or a part of a split is owed, so is the instalment,
/// which then falls due with it. It is worth what its own title is, whatever was paid for that. A row whose title is
/// nowhere, though nobody here deleted it, stays as it is.
/// `emaberto` is what is still owed of it, and `pagoemparte` what has been paid of one that is not settled.
void AtualizaBordero(const TSql& condicao = {});

/// The `recno` of the title by which the instalment of that identity is still owed, or else of its own; 0 when none is
/// in `recpag`.
qint64 TituloDaParcela(qint64 identidade);

/// The `recno` of all those in `recpag` that are, or took the place of, the instalments that meet the condition.
std::vector<qint64> TitulosDasParcelas(const TSql& condicao);

}  // namespace torvic
