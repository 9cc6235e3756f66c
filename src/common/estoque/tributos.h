#pragma once

#include <QString>
#include <optional>

#include "platform/sql/valor.h"

/// The taxes of a document's item, computed exactly once its row exists. A rule of the company comes before one of any
/// other. A missing product, rule, head, client or state leaves the columns as they are; a failure throws.
/// `tabela` is a head or an item table: `venda`, `os`, `moviment`, or their items. Any other is left alone.
namespace torvic {

struct TRegraIcms {
    TMoeda Reducao;
    TMoeda Icms;
};

/// The rule of a tax situation code.
std::optional<TRegraIcms> ReducaoIcms(const QString& empresa, const QString& sitTrib);

/// The `modbcst` of that code; null when no rule gives one.
TValor ModalidadeDaBaseSt(const QString& empresa, const QString& sitTrib);

/// Writes the item's tax type, sharing, PIS and COFINS and, for a service, the retentions of its document. An item that
/// has a PIS code keeps its PIS and COFINS unless `recalcula`.
void CalculaPisCofinsItem(const QString& tabela, qint64 item, bool recalcula);

/// Shares the ICMS of a sale to a non-contributor of another state between the two states, on the item and in the
/// totals of its head. Without `cabeca`, that is found by the item's number.
void CalculaPartilhaIcms(const QString& tabela, qint64 item, qint64 cabeca = 0);

}  // namespace torvic
