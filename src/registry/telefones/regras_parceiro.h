#pragma once

#include "platform/dataset/dataset.h"

/// The firm's partners, the rows of `amigos`. Every change takes `AlteraParceiros`, and is logged.
namespace torvic {

/// Whether the logged-in user may add, change and delete them.
bool AlteraParceiros();

/// From now on posting in `ficha` checks the row, and refuses with `TRecusa`.
void AplicaRegrasDeParceiro(TDataset& ficha);

/// Empty for one that is gone.
QString NomeDoParceiro(qint64 recno);

/// Does nothing for one that is gone.
void ExcluiParceiro(qint64 recno);

}  // namespace torvic
