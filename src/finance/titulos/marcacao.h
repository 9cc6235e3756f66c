#pragma once

#include "finance/titulos/titulo.h"

/// The titles that the user marked for a slip, a receipt or a split. A mark is a row of the workstation's marks table,
/// an entry of the process-wide list and "Z" in `recpag.anexado`; only these routines change them, always together.
namespace torvic {

/// Ends a message that asks for a double click.
inline constexpr char MarcarPeloTeclado[] = "\n\nPelo teclado, Ctrl+Espaço marca e desmarca.";

void MarcaTitulo(qint64 recno);
/// For a title that was edited here, by the person who marked it: the mark stays with another party, and goes without a
/// word once the title was settled or given up.
void AcompanhaMarca(const TTitulo& editado);
void DesmarcaTitulo(qint64 recno);
/// Also those left in the table by a run that did not end well.
void DesmarcaTitulos();
/// Unmarks those that were settled, reopened, given up, deleted or given to somebody else since they were marked. The
/// user has to be told: without marks, some commands take the whole list.
void DesmarcaOsQueMudaram();

bool TituloMarcado(qint64 recno);
bool SemMarcas();
qsizetype TotalDeMarcas();
/// The titles marked here. "Z" also marks those of other workstations.
TSql MarcadosAqui();
/// As they are stored now, by `recno`, without those that `DesmarcaOsQueMudaram` would unmark.
std::vector<TTitulo> TitulosMarcados();
/// False when the titles mix receivables, payables and commissions.
bool DaMesmaFamilia(std::span<const TTitulo> titulos);

}  // namespace torvic
