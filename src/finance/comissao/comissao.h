#pragma once

#include "finance/titulos/titulo.h"

/// A seller's commission on a title: a title of its own, which names that one.
namespace torvic {

/// A commission on `origem` with the firm's defaults, issued, due and paid on `hoje`. It lacks its seller and value.
TTitulo NovaComissao(const TTitulo& origem, TData hoje);

/// Refuses one that lacks something, or contradicts itself, with a `TRecusa` that names the column at fault. `base` is
/// the most that it may be.
void ConfereComissao(const TTitulo& comissao, TMoeda base, TData hoje);

/// Refuses, with `TRecusa`, a second commission of the same seller on the title that `comissao` names, archived or not,
/// or on the same money in another title: what remained to be paid, a split, an agreement. An older commission is known
/// by its document only.
void ExigeComissaoInedita(const TTitulo& comissao);

/// Whether the seller has one on the money of that title in another one, as above.
bool TemOutraComissao(const QString& vendedor, qint64 titulo);

/// Checks and stores the commission: paid in full when it has a payment date, otherwise to pay. Throws too when its
/// seller, or another of its names, was renamed or deleted meanwhile.
void LancaComissao(TTitulo comissao, TMoeda base, TData hoje);

}  // namespace torvic
