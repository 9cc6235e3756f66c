#pragma once

#include <QString>

namespace torvic {

/// Opens what a visit's document names: an activity in the organizer, or else a sale or an order.
void AbreDocumentoDaVisita(const QString& documento);

}  // namespace torvic
