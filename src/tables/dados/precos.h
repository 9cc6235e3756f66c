#pragma once

#include <QString>

#include "base/moeda.h"

/// Changes to a whole price table. Each is one statement, so it happens whole or not at all, and returns how many rows
/// it reached. Prices keep four decimals.
namespace torvic {

/// Adds the company's stock items that the table lacks, at their present prices.
qint64 ImportaEstoqueParaTabelaDePreco(const QString& empresa, qint64 tabelaCodigo);

/// Whether a price may be changed by that much: it must stay above zero, and within its column.
bool PercentualDeAjusteValido(TMoeda percentual);

/// Raises every price by `percentual`, or lowers it when that is negative. Throws `TErro` when it is not valid.
qint64 ReajustaPrecos(qint64 tabelaCodigo, TMoeda percentual);

// These two leave alone a product that has no cost.
/// Each price becomes the product's cost plus `percentual`.
qint64 AjustaPrecosPeloCusto(qint64 tabelaCodigo, TMoeda percentual);
/// Each price that has a margin becomes the product's cost plus that margin.
qint64 AjustaPrecosPelaMargem(qint64 tabelaCodigo);

}  // namespace torvic
