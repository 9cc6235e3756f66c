#pragma once

#include <vector>

#include "maintenance/myisam/banco_provisorio.h"
#include "platform/system/arquivos/zip.h"

/// From live tables of any engine to MyISAM files.
namespace torvic {

struct TTabelaCopiada {
    QString Nome;
    /// Its three files, in the staging database's folder, under the lower-case names that archives give them.
    QList<TEntradaZip> Arquivos;
};

struct TInstantaneo {
    std::vector<TTabelaCopiada> Copiadas;
    std::vector<TFalhaDeTabela> Falhas;
};

/// Copies the real database's `tabelas` (in lower case) into MyISAM twins in `provisorio`, all as of one moment and
/// with their next keys. Others may read meanwhile; their writes wait only while the rows are copied.
/// A table that cannot be read is listed and the rest go on; any other failure throws `TErro`.
TInstantaneo TiraInstantaneo(TBancoProvisorio& provisorio, const QStringList& tabelas,
                             const TAndamentoTabela& andamento);

}  // namespace torvic
