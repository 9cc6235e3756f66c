#pragma once

#include <QString>

#include "base/data.h"
#include "base/moeda.h"

/// Opening an activity from a form other than the organizer. The rest of its life is in `activities/dados/`.
namespace torvic {

/// Issues the next "AT-" number, from the counter of `empresa` when companies number apart. Inside a transaction a
/// rollback gives it back. Never empty: a failure throws.
QString NovoNumeroDeAtividade(const QString& empresa = {});

struct TAtividadeGerada {
    /// Issued here when empty.
    QString Numero;
    /// The kind of activity, which is added to the catalogue when it is new and no responsible is given.
    QString Atividade;
    QString Prioridade = "NORMAL";
    QString Sistema;
    QString Versao;
    QString NomeCliente;
    /// When 0: of the client whom the user means by that name.
    qint64 IdCliente = 0;
    QString Contato;
    QString Problema;
    QString Objeto;
    TDataHora Prazo;
    /// When empty: the logged-in user, the catalogue's responsible and the company in use.
    QString Atendente;
    QString Responsavel;
    QString Empresa;
    TMoeda Total;
};

/// Who gets new work that is meant for that person: they, unless they have left or are switched off.
QString QuemRecebe(const QString& apelido);

/// Writes the activity with the rows of its responsible and of the catalogue's followers, and returns its number.
/// One transaction, or part of the caller's; a failure throws.
///
/// The work of somebody who left or is switched off, of a kind's responsible without a login, or of nobody, goes to
/// `configquilar.OstrelaResponsavelPadrao`, or while that names nobody who can take it to whoever opens the activity.
QString GeraAtividade(const TAtividadeGerada& pedido);

}  // namespace torvic
