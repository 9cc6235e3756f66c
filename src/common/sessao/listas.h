#pragma once

#include <QString>
#include <QStringList>

#include "base/data.h"

/// Who may log in, and which companies they see.
namespace torvic {

/// The nickname capitalised, unless that would drop a quote from it and so name nobody.
QString NomeDeAcesso(const QString& apelido);

/// The nicknames of those who have a password and are neither dismissed nor absent today: capitalised and sorted.
QStringList MontaUsuarios(TData hoje);

/// Fills `Variaveis.EmpresaVisivel`, `Variaveis.EmpresaGrupo` and the work table `tempempresav` for the logged-in user.
/// Run it again after the companies were edited.
void MontaEmpresasVisiveis();

/// Whether the logged-in user may see the rows of that company.
bool FiltrarEmpresa(const QString& empresa);

}  // namespace torvic
