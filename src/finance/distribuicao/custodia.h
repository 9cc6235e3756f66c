#pragma once

#include "finance/titulos/titulo.h"

/// Cheques and card sales that a bank credits ahead of their due dates, less interest.
namespace torvic {

struct TCustodia {
    TData Data;
    /// Per cent a month.
    TMoeda Taxa;
    QString Conta;
    QString Forma;
    /// The user agreed to replace the payments that the titles have.
    bool SubstituiPagamentos = false;

    /// What the bank credits, not rounded to centavos. It is above the expected value for a title already due.
    TMoeda ValorDe(const TTitulo& titulo) const;
    bool operator==(const TCustodia&) const = default;
};

/// Why the title cannot be handed to the bank, as the user is told; empty when it can.
QString ImpedimentoDaCustodia(const TTitulo& titulo, bool substituiPagamento);
/// The same, with what is wrong in these terms.
QString ImpedimentoDaCustodia(const TTitulo& titulo, const TCustodia& custodia);

/// Makes every title received on the custody date at its custody value, all or none, and logs each payment that it
/// replaces. `avanca` is called once per title.
void CustodiaTitulos(std::span<const TTitulo> titulos, const TCustodia& custodia,
                     const std::function<void()>& avanca = {});

}  // namespace torvic
