#pragma once

#include "registry/base/regras.h"

namespace torvic {

/// They need the fields of `AcrescentaCamposDeAcesso`.
TRegrasCadastro RegrasDeVendedor();

/// Whether the person would see the private activities, or the titles, of somebody who had that nickname and was
/// deleted.
bool HerdaApelido(const TDataset& ficha);

/// Adds the fields that no column holds: `senhanova` and `senharepetida`; `senhaatual`, which is asked of those who
/// change their own password without administering users; and `visiveis`, the companies that the user may see, one a
/// line, with none for all of them and null for no change; and `responsabilidades`, the `icatividade.recno` of
/// their routine activities, also one a line and null for no change. `visiveislidas` and `responsabilidadeslidas` are
/// those lists as they were read: a save refuses to replace one that another workstation has changed since then.
void AcrescentaCamposDeAcesso(TDataset& ficha);

/// The two lists as they are stored.
QStringList EmpresasVisiveisDe(const QString& apelido);
QStringList ResponsabilidadesDe(const TValor& idVendedor);

/// Whether the logged-in user may change that field of the row. What lets somebody in, or release an operation, is for
/// those who administer users; one's own passwords are the exception.
bool PodeAlterarCampo(const TDataset& ficha, const QString& campo);

}  // namespace torvic
