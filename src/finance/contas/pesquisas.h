#pragma once

#include <optional>

#include "common/titulos/tipo.h"
#include "platform/dataset/dataset.h"
#include "platform/widgets/guarda.h"

/// The lookups of a grid of titles. Each puts the row in edit and writes the choice into it. They answer whether there
/// was one, which may be what the cell held already.
namespace torvic {

bool PesquisaEmpresa(TCampo& campo);
/// The accounts that have a file layout.
bool PesquisaLote(TCampo& campo);

/// The lookup that F3 to F6 open on the party column of that family. Choosing a client, a supplier or a member of
/// staff also brings the party's company, after a question when the title has another. Nothing when the key has none.
/// `recarrega` reads the list again after the client desk.
std::optional<bool> PesquisaParte(TDataset& titulos, TFamiliaTitulo familia, int tecla, const TAcao& recarrega);
/// The same question for a client or a supplier whose name was typed.
void OfereceEmpresaDaParte(TDataset& titulos, TFamiliaTitulo familia);
/// The lookup for a row of a split or an apportionment, which may go to a party of any company and keeps its own.
void PesquisaParteDistribuida(TCampo& campo, TFamiliaTitulo familia, int tecla);

}  // namespace torvic
