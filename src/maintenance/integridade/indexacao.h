#pragma once

#include "db/schema/passagens.h"

/// The integrity check: brings the tables to this program's structure and stamps its version. `Rede` and `Local` also
/// stamp the declarations that they followed (db/schema/carimbo.h).
namespace torvic {

enum class TRotinaIndexa {
    /// Only the tables that lack their newest column. Stamps this workstation and the network database.
    Estrutura,
    /// Every table. Stamps this workstation and the network database.
    Rede,
    /// This workstation's tables, with the repairs of CEST codes and client ids. Stamps this workstation.
    Local,
    /// The work tables. Stamps nothing.
    Tmp,
};

struct TAndamentoIndexa {
    std::function<void(const QString& etapa)> Etapa;
    TAndamentoEstrutura Tabela;
};

/// Returns the tables that failed. When there is one, nothing is stamped, so that the next start tries again.
QStringList IndexarAgora(TRotinaIndexa rotina, const TAndamentoIndexa& andamento);

/// The file whose only line is the version last stamped on this workstation.
QString CaminhoMarcaVersao();

}  // namespace torvic
