#pragma once

#include <QString>
#include <QStringList>

#include "base/data.h"
#include "platform/sql/sql.h"

/// Who may log in, and which companies they see.
namespace torvic {

/// The nickname capitalised, unless that would drop a quote from it and so name nobody.
QString NomeDeAcesso(const QString& apelido);

/// The condition on `vendedor` for those who have a password and are not dismissed.
TSql ComSenha();
/// The same for those who are not absent on the day `dia` either.
TSql PodemEntrar(const TSql& dia);

/// The nicknames of those who may log in today: capitalised and sorted. While no supervisor is there, absent ones may
/// too, or a firm would be locked out of its own data.
QStringList MontaUsuarios(TData hoje);

/// Reads which companies are kept from the user, who may have been given or denied some meanwhile, or renamed. What the
/// session calls a company follows one that was renamed. Within a transaction the limits hold at once, and the company
/// in use and those on offer change after the commit.
void AtualizaAlcance();

/// Fills `Variaveis.EmpresaVisivel`, `Variaveis.EmpresaGrupo` and the work table `tempempresav` for the logged-in user.
/// Run it again after the companies were edited.
void MontaEmpresasVisiveis();

/// Whether the logged-in user may see the rows of that company.
bool FiltrarEmpresa(const QString& empresa);

}  // namespace torvic
