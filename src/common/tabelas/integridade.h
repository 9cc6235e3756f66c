#pragma once

/// Repairs of derived data. Both are safe to repeat.
namespace torvic {

/// Gives the titles of service and production orders the client of their order. For the other editions.
void IntegridadeFinanceiro();

/// Recomputes `estoque.reservado` from the lines of reservations.
void RecalculaReserva();

}  // namespace torvic
