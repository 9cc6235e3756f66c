#pragma once

#include "finance/contas/mesa.h"

namespace torvic {

/// Gives the fields of the titles the rules that run while the user types.
void LigaRegrasDosCampos(TMesaDeContas& mesa, TDataset& titulos);

/// A typed date. One that does not exist gets a message; it and an empty mask give no date.
TData DataValida(const QString& texto);

}  // namespace torvic
