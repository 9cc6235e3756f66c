#pragma once

#include "reports/modelos.h"

namespace torvic {

/// What a template of the accounts reads: `titulos`, then `parte` as a client, a supplier, a member of staff, a
/// reseller and a referrer, then the company.
TDbFrp TitulosComFichas(std::shared_ptr<TDados> titulos, const QString& parte, const QString& empresa);

}  // namespace torvic
