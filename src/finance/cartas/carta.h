#pragma once

#include <array>

#include "finance/cobranca/devedores.h"
#include "reports/modelos.h"

/// Collection letters. A letter changes no title.
namespace torvic {

inline constexpr int TextosDeCarta = 5;

using TTextosDeCarta = std::array<QString, TextosDeCarta>;

TTextosDeCarta LeTextosDeCarta();
/// Stores one text, from 0. Takes the right to change the settings. `lido` is the text that was there when the edit
/// began: when another workstation has changed it since, this throws once, and `lido` becomes what is stored.
void GravaTextoDeCarta(int indice, const QString& texto, QString& lido);
/// A blank text falls back to the first.
QString TextoDaCarta(const TTextosDeCarta& textos, int indice);

/// The text, from 0, of the notice that follows the client's last one. One sent before any of these titles fell due was
/// about a debt that he has settled.
int ProximoAviso(const TDevedor& devedor);

struct TCartas {
    /// Each letter starts a page.
    TPedidoFast Pedido;
    /// Those who get one.
    std::vector<const TDivida*> Destinatarios;
    /// The trade names of those left out for want of an address, or of the right to see it.
    QStringList SemEndereco;
};

/// A letter for each client that owes something once its credits are deducted. The result points into `dividas`.
TCartas MontaCartas(std::span<const TDivida> dividas, const QString& texto, TData hoje);

/// Writes a concluded contact for each client, all or none. `indice` is that of the text sent.
void RegistraCartas(const TCartas& cartas, int indice);

}  // namespace torvic
