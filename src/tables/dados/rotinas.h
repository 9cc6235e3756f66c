#pragma once

#include <QStringList>

#include <functional>

/// What single tables need beyond the catalogue's rules.
namespace torvic {

class TDataset;

/// Calls the routine that a `hook` line names, on the current row. Throws `TErro` for an unknown one.
void ExecutaGanchoDeTabela(const QString& nome, TDataset& linha);

/// The bare file name that ends a link. Throws `TErro` when there is none.
QString NomeDoDownload(const QString& link);

/// Adds the envelopes of the range that do not exist yet, and returns the numbers of those that did.
QStringList GeraNumerosDeEnvelope(qint64 inicial, qint64 final);

/// Adds the company's stock items that the price table lacks, at their present prices.
void ImportaEstoqueParaTabelaDePreco(const QString& empresa, qint64 tabelaCodigo);

}  // namespace torvic
