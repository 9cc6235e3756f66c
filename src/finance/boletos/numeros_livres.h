#pragma once

#include <QSet>

#include "finance/boletos/conta/conta_bancaria.h"

namespace torvic {

/// The account's next numbers for new slips, one for each of these years of documents. No title or slip of the bank's
/// account has, or had, one of them, nor is it among `usados`.
QStringList NumerosLivres(const TContaBancaria& conta, const TContasDoBanco& numeracao, const std::vector<int>& anos,
                          const QSet<QString>& usados);

}  // namespace torvic
