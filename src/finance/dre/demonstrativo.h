#pragma once

// The figures of the income statement: what came in and went out, by month and result centre.

#include <QMap>
#include <QStringList>
#include <optional>
#include <vector>

#include "base/data.h"
#include "base/moeda.h"
#include "platform/sql/sql.h"

namespace torvic {

struct TPedidoDre {
    /// Their months count whole. With `Fim` before `Inicio`, the first month alone.
    TData Inicio;
    TData Fim;
    /// With none, that side is empty.
    QStringList EmpresasReceita;
    QStringList EmpresasDespesa;
};

/// What one figure is made of. A share is empty when it has no title.
struct TComposicaoDre {
    std::optional<TMoeda> EmAberto;
    std::optional<TMoeda> Quitados;
    /// Settled, and moved to the history since.
    std::optional<TMoeda> Arquivados;
    /// The shares of a title are settled on its due date, which may lie ahead.
    TData UltimoPagamento{};
    /// Of the settled titles, and of the open ones, whether all are commissions.
    std::optional<bool> SoComissoes[2]{};
};

struct TLinhaDre {
    enum class TGenero { Receita, Despesa, SubTotal, Saldo };

    TGenero Genero = TGenero::Saldo;
    QString Rotulo = "  Saldo ";
    /// As the titles have it.
    QString Centro{};
    /// One for each month; empty where there is no title. Expenses are positive too.
    std::vector<std::optional<TMoeda>> Valores{};
    /// Of a centre, by month.
    QMap<TData, TComposicaoDre> Composicao{};

    bool EhCentro() const { return Genero == TGenero::Receita || Genero == TGenero::Despesa; }
    TMoeda Total() const;
};

struct TDemonstrativo {
    /// From the first day of a month to the last of one, as its heading says.
    TPedidoDre Pedido;
    /// The day on which it was worked out.
    TData Hoje{};
    /// The first day of each month that has a figure.
    std::vector<TData> Meses{};
    /// The receipts and their subtotal, the expenses and theirs, and the balance.
    std::vector<TLinhaDre> Linhas{TLinhaDre{}};
};

/// Settled titles, archived or not, count by their payment, and open ones by their due date and expected value. In the
/// month of `hoje`, those already overdue do not count. A card's fee is no expense when its title has the net value.
TDemonstrativo CalculaDre(TPedidoDre pedido, TData hoje);

/// The one statement that it runs, with that period.
TSql ConsultaDoDre(const TPedidoDre& pedido, TData hoje);

/// Of the titles in a figure's centre, companies and period that are no "DISTRIBUIDOR", those that it does not add.
TSql ForaDasCelulas(const QString& tabela, TData hoje);

/// "2024/03"
QString MesAno(TData mes);

}  // namespace torvic
