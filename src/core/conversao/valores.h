#pragma once

#include <QString>

#include "base/moeda.h"

/// Cutting and rounding of amounts. The forms that take a `double` are for results of rates and powers; they work on
/// the number's 15-digit decimal text, so 0.29 stays 0,29 and 2.345 rounds up.
namespace torvic {

/// Cut to centavos, towards zero. 0 for a number that no amount can hold.
TMoeda TruncaValor(double valor);
inline TMoeda TruncaValor(TMoeda valor) {
    return valor.Truncada();
}

/// Rounded to centavos, halves away from zero.
TMoeda ArredondaValor(double valor);
inline TMoeda ArredondaValor(TMoeda valor) {
    return valor.Arredondada();
}

/// Rounded to 2, 3 or 4 decimals, halves (and what is within a hair of them) upwards: -2.345 gives -2,34.
/// 0 for any other number of decimals. For the other editions.
TMoeda ArredondaCasas(double valor, int casas);

/// What must be charged so that `valor` is left after a fee of `taxa` per cent. The amount itself unless the fee is
/// above 0 and below 100.
TMoeda ValorComTaxa(TMoeda valor, TMoeda taxa);

/// "R$ 1.000,05", with the firm's currency symbol.
QString EmMoeda(TMoeda valor);

/// "UM MIL REAIS E CINCO CENTAVOS", in the firm's currency. The sign is ignored, and so are trillions.
QString ValorPorExtenso(TMoeda valor);

/// 1 to 999 in words; empty for 0.
QString CentenaPorExtenso(int numero);

}  // namespace torvic
