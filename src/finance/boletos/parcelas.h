#pragma once

#include <QHash>

#include "boleto/print/impressao_relatorio.h"
#include "finance/boletos/boletos.h"

namespace torvic {

/// What each slip prints as its "Parcela", by its number: that of an agreement's instalment, or else its place by due
/// date among the client's other slips. It reaches neither barcode nor remittance.
QHash<QString, boleto::TParcelaImpressa> ParcelasImpressas(std::vector<TBoleto> boletos);

}  // namespace torvic
