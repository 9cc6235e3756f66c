#pragma once

#include "config/global/dados/ajustes.h"

/// The rules of saving the settings.
namespace torvic {

struct TRecusaDeAjuste {
    QString Texto;
    /// Where the user mends it: names of the catalogue.
    QString Pagina;
    QString Controle;
};

/// Why the changes cannot be saved, if there is a reason. A cash desk's sales person who is refused is also erased.
std::optional<TRecusaDeAjuste> ConfereAjustes(TAjustes& ajustes);

/// Fills in what follows from the changes, and writes everything.
void GravaAjustes(TAjustes& ajustes);

}  // namespace torvic
