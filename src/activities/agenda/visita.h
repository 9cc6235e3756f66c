#pragma once

#include <QStringList>
#include <optional>

#include "base/erro.h"
#include "platform/sql/valor.h"

/// The commands on one visit. Each checks its right, and writes the visit and its activity in one transaction. `lida`
/// is the visit as the window shows it: one that was concluded since then is left alone, and so is one that is to be
/// confirmed or cancelled and now has another day, person or client.
namespace torvic {

/// The lines of its texts may end either way.
struct TVisita {
    qint64 Recno = 0;
    /// The trade name of a client or of a prospect.
    QString Cliente;
    /// Stored with it, since another company may have a client of that name.
    qint64 IdCliente = 0;
    /// The full name.
    QString Vendedor;
    TDataHora Inicio;
    /// A visit that has one is concluded.
    TDataHora Fim;
    /// The number of a sale, an order or an activity.
    QString Documento;
    TMoeda Valor;
    QString Contato, Local, Observacao, Conclusao, Atividade, Assunto;

    // Only shown: the activity opened for it, and "15/03 9:5 ANA".
    QString Atendimento, Marcou, Confirmou;
};

/// Throws when it was cancelled meanwhile.
TVisita LeVisita(qint64 recno);

/// Another workstation has stored something else in what the user changed. Nothing was written.
struct TConflitoDeVisita : TErro {
    explicit TConflitoDeVisita(TVisita guardada, const QString& outros);

    /// The visit as it is now, to which the user may still prefer theirs.
    TVisita Guardada;
};

/// The id of the visit's client: the stored one while it is still his name, and otherwise of the one whom the user
/// means in a visit by that person.
qint64 IdDoVisitado(const TVisita& visita);

/// The number of the activity that was opened for the visit; without one, its document.
QString AtividadeDa(const TVisita& visita);

/// Whether a visit that was made has a value that no activity, sale or order will bill. One without a `Recno` was
/// entered as made already, and left the activity that it names without its value.
bool NinguemCobra(const TVisita& visita);

// These refuse with `TRecusa`, naming the control, as the commands below do.
void DireitoAlterar();
/// Refuses a new visit that lacks what it takes, or whose slot is taken.
void ConfereNovaVisita(const TVisita& visita, TDataHora agora);
/// The advice to whoever tells how a visit went and already types when to come back, in place of the start that it had.
QString GraveAntes(TDataHora inicio);

/// A visit booked ahead also opens an activity, whose number is its document unless it has one. One with a
/// `Recno` repeats that visit, but does not share its activity. Returns the document that it was stored with.
QString IncluiVisita(TVisita visita);
/// Writes what differs from `lida`. Its activity follows, and the one that its document names is concluded with it;
/// false when that had to stay open, for want of its payment. `guardada` is what the user knows to be stored.
bool AlteraVisita(const TVisita& lida, TVisita visita, const TVisita& guardada);
inline bool AlteraVisita(const TVisita& lida, const TVisita& visita) {
    return AlteraVisita(lida, visita, lida);
}
void ConfirmaVisita(const TVisita& lida);
/// Also deletes the first open receivable of its activity, and answers with the numbers of its slips, which the client
/// may still pay; with nothing if there was none. The activity stays, and so does the receivable of a visit already
/// made, or of an activity that was concluded or that another visit names.
std::optional<QStringList> CancelaVisita(const TVisita& lida);

}  // namespace torvic
