#pragma once

// The figures of the income statement: what came in and went out, by month and result centre.

#include <QStringList>
#include <optional>
#include <set>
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

struct TLinhaDre {
    enum class TGenero { Receita, Despesa, SubTotal, Saldo };

    TGenero Genero = TGenero::Saldo;
    QString Rotulo = "  Saldo ";
    /// As the titles have it.
    QString Centro{};
    /// One for each month; empty where there is no title. Expenses are positive too.
    std::vector<std::optional<TMoeda>> Valores{};
    /// The months whose figure holds a settled title.
    std::set<TData> ComQuitados{};

    bool EhCentro() const { return Genero == TGenero::Receita || Genero == TGenero::Despesa; }
    TMoeda Total() const;
};

struct TDemonstrativo {
    TPedidoDre Pedido;
    /// The first day of each month that has a figure.
    std::vector<TData> Meses{};
    /// The receipts and their subtotal, the expenses and theirs, and the balance.
    std::vector<TLinhaDre> Linhas{TLinhaDre{}};
};

/// Settled titles count by their payment, and open ones by their due date and expected value. In the month of `hoje`,
/// those already overdue do not count.
TDemonstrativo CalculaDre(const TPedidoDre& pedido, TData hoje);

/// The one statement that it runs.
TSql ConsultaDoDre(const TPedidoDre& pedido, TData hoje);

/// "2024/03"
QString MesAno(TData mes);

}  // namespace torvic
