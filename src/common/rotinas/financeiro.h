#pragma once

#include <QString>

#include "base/data.h"
#include "base/moeda.h"

namespace torvic {

class TTransacao;

/// The `id_recpag` for a new title, as `ProximoId` gives it, but above the archived titles too.
qint64 ProximoIdTitulo(TTransacao& transacao);

struct TTaxaCartao {
    QString Documento;
    QString Empresa;
    QString Cliente;
    QString FormaPagamento;
    TData Vencimento;
    QString ClienteConta;
    TMoeda ValorTaxa;
    TMoeda ValorTotal;
    /// Leaves out the received title that makes up for the fee.
    bool SoTaxa = false;
};

/// Posts the fee of a card payment as a paid title; with the switch `vidaclientebaixacartaovalorcheio`, also the
/// payment's full value when the document has no title yet. All or nothing, and it may be part of a larger transaction.
void LancaTaxaCartao(const TTaxaCartao& taxa);

/// The dollar rate of a day. It is 1 with the switch `converterdolar`, and when the day has no rate, which `avisar`
/// tells the user.
TMoeda CotacaoDolar(TData data, bool avisar = false);

/// The amount in dollars, at the latest rate up to `data`; 0 when there is none.
TMoeda ConverteDolar(TData data, TMoeda valor);

/// What `valor`, of the title `recno`, is worth before the administration fee of its payment form. That is the title's
/// `valororiginal`, unless it has none or was paid with a difference. Without a fee it is `valor` itself.
TMoeda ValorComTaxaAdministracao(const QString& formaPagamento, qint64 recno, TMoeda valor,
                                 const QString& tabela = "recpag");

}  // namespace torvic
