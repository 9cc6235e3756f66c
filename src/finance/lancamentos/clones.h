#pragma once

#include <optional>

#include "finance/titulos/titulo.h"

namespace torvic {

/// The longest document after which "-C01" still fits.
inline constexpr int MaiorDocumentoClonavel = 16;

struct TSerieDeClones {
    int Quantidade = 0;
    /// Per cent, compounded from the first clone on and cut to centavos at each step.
    std::optional<TMoeda> Juros;
    /// Between two clones; without it, a month.
    std::optional<int> Dias;
    bool IncrementaEmissao = false;
    /// Numbers the clones from the title's cheque or slip number on.
    bool IncrementaDocumento = false;
    /// Puts "001/012" into the history.
    bool Numera = false;
    /// The last line of each history.
    QString Historico;
};

bool EhClone(const TTitulo& titulo);

/// Open titles that repeat `titulo`, one period apart. They belong to none of its groups.
std::vector<TTitulo> ClonesDe(const TTitulo& titulo, const TSerieDeClones& serie);

/// The latest due date among those that were made before; no date if none was. They are born months ahead, where the
/// list seldom shows them, and whoever misses them there makes them again.
TData UltimoCloneRepetido(const std::vector<TTitulo>& clones);

/// Inserts them, all or none. A receivable on an account that numbers its slips does not pass its own number on, or the
/// bank's return could settle the wrong title.
void ClonaTitulo(const TTitulo& visto, TSerieDeClones serie);

}  // namespace torvic
