#pragma once

#include <QStringList>

/// Which prints and conversions each kind of stock movement offers, and the rules of the extra print templates.
namespace torvic {

/// Every entry, as "[Venda] Recibo".
const QStringList& TotalImpressao();
const QStringList& TotalConversao();

/// The lines of a column that holds one entry a line, without blank ones; and the way back.
QStringList LinhasDaColuna(const QString& texto);
QString ColunaDeLinhas(const QStringList& linhas);

/// The names that the entries give for that kind of movement; with no kind, for all.
QStringList NomesDoMovimento(const QStringList& entradas, const QString& movimento = {});

/// The enabled entries of a stored text, where an empty text means `total`.
QStringList EntradasAtivas(const QString& guardado, const QStringList& total);

/// `entradas` with these names, at the end, in place of those that the movement had.
QStringList TrocaNomesDoMovimento(QStringList entradas, const QString& movimento, const QStringList& nomes);

/// "Orcamento.rtf" gives "orcamento.fr3". Empty for a name that is not fit to be that of a file in the templates'
/// folder.
QString NomeDeFormulario(const QString& digitado);

}  // namespace torvic
