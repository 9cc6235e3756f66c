#pragma once

#include "finance/contas/mesa.h"

namespace torvic {

/// What a title is worth to the firm: what its client pays, less what the operator of a card keeps by its form of
/// payment and its company. `valorprevisto` is without that fee, and `valorcomtaxa` with it.
class TTaxaDoTitulo {
public:
    /// The current title, as it stands while it is being saved.
    explicit TTaxaDoTitulo(TMesaDeContas& mesa) : mesa_(mesa), dados_(mesa.RecPag()), t_(mesa.TituloAtual()) {}

    /// Its expected value, by the form and the company that it has now.
    TMoeda Valor() const;

    // The paid or the expected value may have been typed from a paper that has what the client pays. These ask.
    bool PagoComTaxa() const;
    /// The expected value and what he pays, each as it is then.
    std::vector<std::pair<QString, TValor>> ComOQueOClientePaga() const;

    /// The fields that follow what was typed. Asks before it changes an amount.
    std::vector<std::pair<QString, TValor>> Correcoes() const;

private:
    bool MudaComAForma() const;
    bool ReabreSemCartao() const;
    bool EstavaPago() const;
    bool PagamentoFixo() const;
    bool EmCustodiaAntes(TMoeda pago) const;
    TMoeda SemTaxa(TMoeda doCliente) const;
    TMoeda Pago(TMoeda valor) const;
    bool Confirma(TMoeda valor, TMoeda pago) const;

    TMesaDeContas& mesa_;
    const TDataset& dados_;
    const TTitulo t_;
};

/// What the client pays of a title from whose value a card's fee was taken, after its value or its form was typed: it
/// follows the value, and one typed with another form is what he owes by that, with another card's fee off it at most.
/// None for any other title.
std::optional<TValor> ValorComTaxaDigitado(const TDataset& titulos, const TTitulo& titulo);

}  // namespace torvic
