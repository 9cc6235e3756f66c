#pragma once

#include <functional>

#include "maintenance/importacao/importacoes.h"

/// Fixed-width text files brought into the registries.
namespace torvic {

/// Which clients of the file have a fine or interest about which the registry asks, for a question before the import:
/// other systems have the interest of a month, which all of them would be charged each day. Empty if none has. A
/// missing layout or file throws as in `ImportaTxt`.
QString TaxasIncomuns(const TImportacao& importacao);

/// Imports the file "txt/NAME.txt" by its stored layout, all of it or nothing: the row that a line means, by its CPF or
/// CNPJ or else by its key, is overwritten with what the line says, and any other is added. Returns the lines read,
/// discarded ones included. A missing layout or file, a layout that does not fit the table and a line that does not fit
/// its row throw `TErro`.
qint64 ImportaTxt(const TImportacao& importacao, const std::function<void(qint64 feito, qint64 total)>& progresso = {});

}  // namespace torvic
