#pragma once

#include <QStringList>

#include "activities/dados/alteracao.h"

/// What users do to the follow-ups of an activity. Each command is one transaction and throws when it is refused.
/// Texts come as typed, and a follow-up is named by its `recno`.
namespace torvic {

/// What everybody wrote in the activity, in the order in which they entered it.
QString AcompanhamentoCompleto(const TChaveAtividade& chave);

/// Stamps the user's own follow-up as seen. False, with nothing written, when it is somebody else's or already seen.
bool MarcaVisto(const TVisaoAtividades& visao, qint64 andamento);

struct TEncaminhamento {
    /// The new responsible; empty for a mere follow-up.
    QString Responsavel;
    QStringList Destinatarios;
    QString Texto;
    /// The deadline of the rows written; with none they keep theirs.
    TDataHora Prazo;
};

/// Hands it over inside another command: the new responsible has news, and the former one's part ends. Returns whether
/// the new one had a follow-up already.
bool PassaResponsabilidade(const TAlteracaoDeAtividade& alteracao, const TEncaminhamento& pedido);

/// Gives the activity a new deadline inside another command. What it had is that of its follow-ups too, unless they
/// were given another.
void LevaPrazo(const TAlteracaoDeAtividade& alteracao, TDataHora prazo);

/// Gives each person a follow-up, or reopens the one that they have, and hands the responsibility over.
void EncaminhaAtividade(const TChaveAtividade& chave, const TEncaminhamento& pedido);

/// Adds the comment to that follow-up, which its owner then sees as new, and to the user's own.
void ComentaAndamento(const TChaveAtividade& chave, qint64 andamento, const QString& texto, TDataHora novoPrazo = {});

/// Refuses, with `TRecusa`, to let the user add to the description of such an activity.
void ExigeComplementavel(const TLinha& atividade);
/// Adds to the description and to every follow-up, all of which become unseen. The open ones take the deadline.
void ComplementaAtividade(const TChaveAtividade& chave, const QString& texto, TDataHora novoPrazo = {});

/// Refuses, with `TRecusa`, to let the user take such an activity over.
void ExigeCapturavel(const TLinha& atividade);
/// Makes the user the responsible, and tells the former one through their follow-up.
void CapturaAtividade(const TChaveAtividade& chave);

/// Refuses an alert that may not be set for then, with `TRecusa` on `alerta`. `prazoDoAndamento`, when there is one,
/// replaces the activity's deadline, and a deadline already past limits nothing.
void ConfereAlerta(TDataHora alerta, TDataHora prazoDoAndamento, TDataHora prazoDaAtividade, TDataHora agora);
/// The latest alert that a deadline allows: one at midnight is read as 00:01.
TDataHora UltimoAlertaDoPrazo(TDataHora prazo);
/// The first alert also acknowledges the follow-up.
void DefineAlerta(const TChaveAtividade& chave, qint64 andamento, TDataHora alerta);

bool PodeExcluirAndamento(const TLinha& atividade, TDataHora fimDoAndamento);
void ExcluiAndamento(const TChaveAtividade& chave, qint64 andamento);

}  // namespace torvic
