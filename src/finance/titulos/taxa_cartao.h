#pragma once

#include "finance/titulos/titulo.h"

namespace torvic {

struct TTaxaCartao {
    /// The `id_titulo` of the payment's title. The fee goes with it.
    qint64 Titulo = 0;
    QString Documento;
    QString Empresa;
    QString Cliente;
    QString FormaPagamento;
    TData Hoje;
    TData Vencimento;
    QString ClienteConta;
    TMoeda ValorTaxa;
    TMoeda ValorTotal;
    /// Leaves out the received title that makes up for the fee.
    bool SoTaxa = false;
};

/// Posts the fee of a card payment as a paid title; with the switch `vidaclientebaixacartaovalorcheio`, also the
/// payment's full value when the document has no other title yet, on a row that no total counts. All or nothing, and it
/// may be part of a larger transaction.
void LancaTaxaCartao(const TTaxaCartao& taxa);

/// Does that for what the card keeps of `bruto`, which the client pays for the title. Only a firm with a result centre
/// for the fee, which `CarregaFinanceiro` reads, gets a title of it.
void LancaTaxaRetida(const TTitulo& titulo, TMoeda bruto, TMoeda taxa, TData hoje);

}  // namespace torvic
