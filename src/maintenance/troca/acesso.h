#pragma once

#include <memory>
#include <optional>

#include "db/acesso/temporaria.h"
#include "db/acesso/traslado.h"
#include "maintenance/troca/banco_captura.h"

/// What a list that arrives may not change: who enters here, with which password, and what only this installation's key
/// opens.
namespace torvic {

class TFuncionariosDaqui;

/// For those in `mesmos` whose hours another list changes: builds the days of the time clock that are gone by, as the
/// registry does, so that the former hours go on counting there. Gives their ids: the days to come have to be built
/// again once the list is here.
std::vector<qint64> GuardaHorariosAntigos(const TBancoDeCaptura& captura, const QString& origem);

/// Rights do not travel. With no administrator left nobody could give them, and with no password left the next person
/// at the login would become the supervisor. Throws `TErro` if a list for that company would leave none.
void ExigeQuemAdministre(const TFuncionariosDaqui& quemFica, const QString& empresa);

/// Whoever can write to the FTP folder can write a package. So those who have a password here, or may give rights, keep
/// their access as it is, whoever left here does not return, and nobody becomes a supervisor or brings rights in the
/// column where older versions kept them. The result holds the access until the rows are written.
std::unique_ptr<TTabelaTemporaria> MantemAcesso(const TBancoDeCaptura& captura, TTraslado& novos, const TSql& quemChega,
                                                QStringList& avisos);

/// Passwords and release formulas sealed with another installation's key could not be read here, so whoever is here
/// already keeps theirs. The result holds them until the rows are written.
std::optional<TTabelaTemporaria> MantemSegredos(const TBancoDeCaptura& captura, TTraslado& novos, const QString& id,
                                                const TSql& quemChega);

}  // namespace torvic
