#pragma once

#include <QString>
#include <optional>
#include <span>

#include "base/data.h"
#include "base/moeda.h"
#include "platform/sql/sql.h"

/// What the sale, account and registry windows ask about a client, who is named by the trade name (`fantasia`).
namespace torvic {

class TRegistro;

struct TSaldoDevedor {
    TMoeda Total;
    /// With the fine and the interest of the overdue titles.
    TMoeda TotalJuros;
    /// 0 for a client without a limit.
    TMoeda LimiteCredito;

    /// The limit less the debt; nothing for a client without a limit.
    std::optional<TMoeda> CreditoDisponivel() const;
    /// "[150](153)"
    QString Texto() const;
};

/// The open and lost receivables as of `hoje` of the client whom the titles of `empresa` name. Under a credit limit,
/// only those whose payment form debits it.
TSaldoDevedor SaldoDevedorCliente(const QString& cliente, const QString& empresa, TData hoje);

/// Of a new client, by the settings; null for none.
TValor LimiteInicialDeCredito();

/// The titles of that client alone, and not those of another company's client of the name.
TSql TitulosDoCliente(const QString& cliente, const QString& empresa);
/// Those of them that he owes: the open receivables, and the lost.
TSql DividaDoCliente(const QString& cliente, const QString& empresa);

/// The loyalty bonus not yet used. For the other editions.
TMoeda SaldoFidelidade(const QString& cliente);

struct TFormaPreco {
    QString FormaPagamentoCliente;
    QString TabelaPrecoCliente;
};

/// The client's default payment form and price table; empty for an unknown client. For the other editions.
TFormaPreco FormaPrecoCliente(const QString& cliente);

/// Whether the payment form that serves the company exists, is active and may be used for sales. A refusal is explained
/// to the user.
bool ValidaFormaPagamento(const QString& descricao, const QString& empresa);

/// A field of `cliente` that a switch makes compulsory.
struct TObrigatorio {
    const char* Campo;
    const char* Interruptor;
    const char* Rotulo;
    /// Also asked of a prospect who becomes a client.
    bool DoProspecto = false;
    bool SoComCnpj = false;
};

std::span<const TObrigatorio> ObrigatoriosDoCliente();

/// The message for such a field when it is blank.
QString AvisoDeObrigatorio(const QString& rotulo);

/// Makes a client of a row of `clipot`, hands it the contacts and deletes the prospect, in one transaction. False,
/// after one message for each reason, when a compulsory field is blank or the client exists already.
bool ConverteClientePotencial(const TRegistro& prospecto);

}  // namespace torvic
