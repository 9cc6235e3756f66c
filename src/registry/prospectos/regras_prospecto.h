#pragma once

#include "registry/base/busca.h"
#include "registry/base/regras.h"

namespace torvic {

TRegrasCadastro RegrasDeProspecto();

/// The prospects that the logged-in user may see, under the same limits as the clients.
TBusca BuscaDeProspectos();

/// The visits booked under that name, the latest first.
TSql VisitasDe(const TValor& nome);
/// Its open and concluded activities that the user may see, the latest first.
TSql AtividadesDe(const TValor& nome);

/// Makes the server's time the prospect's last contact. Throws when the row is gone.
void CarimbaContato(qint64 recno);

/// Copies the prospect to the stand-by list, in place of its earlier copy there. Throws when the row is gone.
void PoeEmEspera(qint64 recno);

struct TProspeccao {
    QString Atividade;
    QString Texto;
    TDataHora Prazo;
};

/// Opens the activity and stamps the contact, both or neither. Returns the activity's number.
QString Prospecta(qint64 recno, const TProspeccao& prospeccao);

}  // namespace torvic
