#pragma once

#include "db/acesso/traslado.h"
#include "maintenance/troca/banco_captura.h"

/// A form of payment is the same one at both ends by its identities (`IdentidadeDaForma`), whatever either calls it.
namespace torvic {

/// Has the rows that arrive name forms of payment in that column as these are called here. One that is not here gets
/// another name if something else has its own: gives what there is to tell. `sabemAte` is when the other end last heard
/// of what is renamed here, which tells those that it does not know by an identity yet.
QStringList TrazFormas(const QString& tabela, const QString& coluna, const TMudancasDeNome& deLa,
                       TDataHora sabemAte = {});

/// Merges the forms of payment, of which those that meet `saem` give way to `novos`. No form goes that titles or
/// clients have, as the table's own window would refuse to delete it. An account that is not registered here leaves a
/// form with the one that it has. Gives what there is to tell.
QStringList FundeFormas(const TBancoDeCaptura& captura, TTraslado novos, const TSql& saem);

}  // namespace torvic
