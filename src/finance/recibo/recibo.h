#pragma once

#include "finance/titulos/encargos.h"
#include "finance/titulos/titulo.h"

namespace torvic {

/// A fine and an interest as amounts, in whole centavos.
struct TAcrescimos {
    TMoeda Multa;
    TMoeda Juros;

    bool operator==(const TAcrescimos&) const = default;
};

/// What `valor` bears when it is paid on `hoje`: nothing up to the due date.
TAcrescimos AcrescimosDoAtraso(TMoeda valor, TData vencimento, TData hoje, const TEncargos& taxas);

struct TItemDoRecibo {
    TTitulo Titulo;
    /// What it stands for before the fee that its payment form takes.
    TMoeda Base;
};

/// The titles of one receipt, and whom it is made out to.
struct TRecibo {
    /// Never empty. The last one gives the receipt its document and history.
    std::vector<TItemDoRecibo> Itens;
    /// Theirs; blank for titles of several, whose receipt bears the firm's heading.
    QString Empresa;
    /// The firm gives it to a client; otherwise a supplier or a member of staff signs it for the firm.
    bool ParaCliente = true;
    /// As it is printed.
    QString Nome;
    /// "CPF:..." or "CNPJ:...".
    QString Documento;
    TData Hoje;
    /// Of the cheque with which the last title is paid; empty for one with the number of a slip or a card.
    QString Cheque;

    const TTitulo& Ultimo() const { return Itens.back().Titulo; }
    bool VariosTitulos() const { return Itens.size() > 1; }
    /// The charges of several titles, or of a settled one, cannot be changed.
    bool AcrescimosFixos() const { return VariosTitulos() || Ultimo().ValorReal > 0; }
    /// A cheque number may be typed: only to be printed for several titles, and also stored for an open one.
    bool AceitaCheque() const;

    TMoeda Principal() const;
    /// Of the open titles that are overdue.
    TAcrescimos Acrescimos(const TEncargos& taxas) const;
    /// What rates typed for a single title come to. One that is not overdue bears the fine and one day of interest.
    TAcrescimos AcrescimosDigitados(const TEncargos& taxas) const;
    /// "Recebemos de ..." or "Eu, ...".
    QString Declaracao(TMoeda total) const;
};

/// The receipt of those titles on `hoje`. Refuses, with a message, titles of different sides or parties and a party
/// that is not registered. Clients that all have the legal name `razaoSocial` count as one party, of that name. The
/// shares of a title that is among them are left out. One that reads as paid while its money is still owed, under
/// another title, is refused too.
TRecibo MontaRecibo(std::span<const TTitulo> titulos, TData hoje, const QString& razaoSocial = {});

/// The address and phones of the receipt's client, after an empty line.
QStringList DadosDoCliente(const TRecibo& recibo, bool telefoneJuntoAoNome);

struct TQuitacao {
    /// Settles the open receivables today.
    bool Baixar = false;
    TEncargos Taxas;
    /// As the receipt shows them.
    TAcrescimos Acrescimos;
    QString Cheque;
    /// Nothing is stored yet: whatever would refuse it does so before the receipt is on paper.
    bool SoConfere = false;
};

/// Stores what issuing the receipt changes in its titles, all or nothing, and returns the payment date to print.
/// A title is settled at its expected value with the charges on that value, or with those typed in their place.
/// Throws TTituloMudou when a title is no longer what the receipt says.
TData EfetivaRecibo(const TRecibo& recibo, const TQuitacao& quitacao);

}  // namespace torvic
