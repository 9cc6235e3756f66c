#pragma once

#include <QString>
#include <QStringList>

/// The keys of the records that a window has marked for another to print or post.
namespace torvic {

/// In the order of marking, in upper case.
const QStringList& Marcas();

/// The position of the key, in any case; -1 when it is not marked.
int IndiceMarca(const QString& chave);
/// Appends the key even when it is there already.
void AdicionaMarca(const QString& chave);
/// Removes the key's first entry, if there is one.
void RemoveMarca(const QString& chave);
void LimpaMarcas();

}  // namespace torvic
