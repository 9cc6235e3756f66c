#pragma once

#include "finance/titulos/titulo.h"
#include "platform/dataset/dataset.h"

/// The rows in which the user types the parts of a split or an apportionment.
namespace torvic {

/// Gives an in-memory dataset its fields, with the rules of what is typed into them. `comPagamento` shows the dates,
/// the paid value and the payment form.
void DefineCamposDasPartes(TDataset& partes, bool comPagamento);

/// Fills a new row from the title.
void PropoeParte(TDataset& partes, const TTitulo& modelo);

/// Refuses the current row, with `TRecusa`, for the first thing wrong with it by the rules of the view `visao`. A party
/// of one of the titles being divided needs no other registry: money may be owed back to a client.
void ConfereParte(const TDataset& partes, TTipoTitulo visao, std::span<const TTitulo> origens);

TTitulo ParteDe(const TRegistro& linha);

}  // namespace torvic
