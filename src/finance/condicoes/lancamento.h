#pragma once

#include "finance/condicoes/documento.h"
#include "finance/condicoes/parcela.h"
#include "finance/titulos/nomes.h"

namespace torvic {

struct TCondicoesDePagamento {
    /// The page that made the rows. A card's need not add up to the total; of a running account's, the first alone
    /// counts.
    TCondicao Condicao = TCondicao::APrazo;
    TData Emissao;
    /// At least one, each as `ConfereParcela` left it.
    TParcelasAPagar Parcelas;
    /// What the rows named as they were made.
    TNomesVistos NomesVistos{};
};

/// Checks the credit limit, the total and the parties, and then writes the titles with their cash rows and card fees,
/// all or none. A document that has titles is refused; what goes to a running account leaves none that names it. Throws
/// TRecusa, and aborts when a release is refused.
void LancaCondicoes(const TDocumentoAPagar& documento, TCondicoesDePagamento condicoes, TData hoje);

/// What is open on the client's running account.
TMoeda SaldoDaContaCliente(const QString& cliente, const QString& empresa);

}  // namespace torvic
