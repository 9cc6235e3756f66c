#pragma once

#include "platform/sql/resultado.h"

/// Each company may have a client of one name. So activities and visits keep beside the name their client's
/// `id_cliente`, which counts while that one bears the name. Older workstations write the name alone, and then, as
/// where the id was not known, the client is the one whom a title of the activity's company names.
namespace torvic {

/// The id for a new row of that company or sector: whom the user, who may not see them all, means by the name. 0 when
/// nobody can tell, and for whoever is no client.
qint64 IdDoClienteChamado(const QString& nome, const QString& empresa);

/// The company that bills the activity: the one in which its client's name means him.
QString EmpresaDaAtividade(const TLinha& atividade);

}  // namespace torvic
