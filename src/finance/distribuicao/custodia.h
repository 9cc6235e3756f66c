#pragma once

#include "finance/titulos/titulo.h"
#include "platform/dataset/dataset.h"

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

/// Refuses, with `TRecusa`, a title that cannot be handed to the bank.
void ExigeCustodiavel(const TTitulo& titulo, bool substituiPagamento);
/// The same, or else terms that leave nothing of it.
void ExigeCustodiavel(const TTitulo& titulo, const TCustodia& custodia);

/// Makes every title received on the custody date at its custody value, all or none, and logs each payment that it
/// replaces. `avanca` is called once per title.
void CustodiaTitulos(std::span<const TTitulo> titulos, const TCustodia& custodia,
                     const std::function<void()>& avanca = {});

/// A title in custody with the account and the form of payment that it had before; any other as it is.
TTitulo ComoAntesDaCustodia(TTitulo titulo);

/// For whoever is about to store the edit of a title: one in custody stays there with another payment date or, by
/// `creditoDoBanco`, another paid value, and gets back the account and the form that it had before when its payment is
/// taken back.
void AcompanhaCustodia(const TTransacaoDeTitulos& transacao, const TTitulo& travado, TDataset& titulos,
                       bool creditoDoBanco);

}  // namespace torvic
