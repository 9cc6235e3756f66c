#pragma once

// Rows of the database as the data of a report.

#include "platform/report/dados.h"
#include "platform/sql/resultado.h"

namespace torvic {

class TDataset;

TDado DadoDe(const TValor& valor);

/// The rows of a query, which it keeps alive. A secret column reads as empty, so no template can print a password.
std::shared_ptr<TDados> DadosDe(TResultado resultado);

/// The rows that the dataset lists, in its order, with its calculated fields and its fields' formats. Its current row
/// does not move. The dataset must last until the pages are prepared.
std::shared_ptr<TDados> DadosDe(const TDataset& dataset);

}  // namespace torvic
